#include <pugixml.hpp>
#include "Kinds/ElementKinds.h"

// The first byte chooses the kind, so that its parser is reached whatever the root is called.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const ElementKind* kind = findElementKind(static_cast<XML_ELEMENT_TYPE>(size ? 1 + *data % 10 : 0));
    pugi::xml_document document;
    if (!kind || !document.load_buffer(data + 1, size - 1))
        return 0;
    XML_PARSE_ERROR error = XML_PARSE_OTHER;
    kind->parse(document.first_child(), error);
    return 0;
}
