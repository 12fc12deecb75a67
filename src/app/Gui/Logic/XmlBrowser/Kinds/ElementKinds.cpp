#include "ElementKinds.h"
#include "CommonAPI.h"
#include "trace.h"

constexpr char kPrefix[] = "VantoroIPPhone";

// The first one whose name matches is used: "FormattedTextScreen" ends in "TextScreen", too.
static const ElementKind* const kKinds[] = {
    &kTextMenuKind, &kFormattedTextKind, &kTextScreenKind,    &kInputScreenKind, &kDirectoryKind,
    &kExecuteKind,  &kStatusKind,        &kConfigurationKind, &kImageMenuKind,   &kImageScreenKind};

const ElementKind* findElementKind(XML_ELEMENT_TYPE type)
{
    for (const ElementKind* kind : kKinds)
        if (kind->type == type)
            return kind;
    return nullptr;
}

XML_ELEMENT_TYPE GetTypeByName(const std::string& rootName)
{
    if (rootName.rfind(kPrefix, 0) != 0)
        app_log(MODULE_XML_BROWSER, 4, "Warning! Receive other provider object [%s]!\n", rootName.c_str());
    for (const ElementKind* kind : kKinds)
        if (CommonAPI_EndsWith(rootName, kind->name))
            return kind->type;
    return XML_NO_ELEMENT;
}
