// Whatever the XSI server sends, no page has contacts of two kinds, and no custom directory is without a name.
#include <cstdint>
#include <cstdlib>
#include "BroadSoft/XsiPage.h"

using namespace NS_DIRECTORY;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    pugi::xml_document document;
    document.load_buffer(data, size);
    XsiPage page;
    if (MyLoadData(document, &page))
        for (const auto& contact : page.contacts)
            if (contact->type == BROADSOFT_NONE || contact->type != page.contacts.front()->type)
                abort();
    XsiCustomList list;
    if (MyLoadData(document, &list))
        for (const std::string& name : list.names)
            if (name.empty())
                abort();
    return 0;
}
