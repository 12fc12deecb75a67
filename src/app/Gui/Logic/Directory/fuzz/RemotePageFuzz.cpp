// Whatever a remote phonebook sends, its page has only items with a name, menus and contacts first.
#include <cstdint>
#include <cstdlib>
#include <utility>
#include "Remote/RemoteParsers.h"

using namespace NS_DIRECTORY;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    pugi::xml_document document;
    document.load_buffer(data, size);
    ContactRemotePage page;
    if (!MyLoadData(document, &page))
        return 0;
    bool isKey = false;
    for (const auto& item : page.items) {
        const bool wasKey = std::exchange(isKey, item->GetType() == REMOTE_HOTKEY || item->GetType() == REMOTE_NONE);
        if ((wasKey && !isKey) || (item->name.empty() && !page.isBook))
            abort();
    }
    return 0;
}
