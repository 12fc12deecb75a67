// Whatever a remote phonebook sends, all items of its page have names. Those of a book begin with a menu, and may have
// none.
#include <cstdint>
#include <cstdlib>
#include "Remote/RemoteParsers.h"

using namespace NS_DIRECTORY;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    pugi::xml_document document;
    document.load_buffer(data, size);
    ContactRemotePage page;
    if (!MyLoadData(document, &page) || page.items.empty())
        return 0;
    if (page.isBook && page.items.front()->GetType() != REMOTE_MENU)
        abort();
    for (const auto& item : page.items)
        if (item->name.empty() && !page.isBook)
            abort();
    return 0;
}
