#include "absent.h"

#include "LoadActions.h"

CXMLParseAction::CXMLParseAction(const char* fileName) : CXMLBrowserAction(LOAD_OPT_TYPE{}), m_fileName()
{
    Absent(__func__);
}

bool CXMLParseAction::Exec()
{
    Absent(__func__);
    return {};
}

bool CXMLParseAction::ParseData(XML_ELEMENT_TYPE kind, const pugi::xml_node& object)
{
    Absent(__func__);
    return {};
}
