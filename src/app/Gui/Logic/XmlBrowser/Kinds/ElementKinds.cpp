#include "absent.h"

#include "ElementKinds.h"

const ElementKind* findElementKind(XML_ELEMENT_TYPE type)
{
    Absent(__func__);
    return {};
}

XML_ELEMENT_TYPE GetTypeByName(const std::string& rootName)
{
    Absent(__func__);
    return {};
}
