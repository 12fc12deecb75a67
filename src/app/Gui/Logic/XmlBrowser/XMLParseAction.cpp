/*
 * Turns an XML file into a browser object: the first top-level element with a known name selects
 * the parser. The object and an error code stay in the action until its receiver fetches them.
 */
#include <filesystem>
#include "Kinds/ElementKinds.h"
#include "LoadActions.h"
#include "XmlFile.h"

CXMLParseAction::CXMLParseAction(const char* fileName) : CXMLBrowserAction(LOAD_OPT_PARSE), m_fileName(fileName) {}

bool CXMLParseAction::Exec()
{
    const auto fail = [this](XML_PARSE_ERROR error) {
        m_error = error;
        return false;
    };
    m_error = XML_PARSE_OK;
    std::error_code missing;
    // Checked before reading, so an oversized file is not loaded into memory.
    const uintmax_t size = std::filesystem::file_size(m_fileName, missing);
    if (missing)
        return fail(XML_PARSE_NO_FILE);
    if (size > kLargestObject)
        return fail(XML_PARSE_TOO_LONG);
    pugi::xml_document document;
    if (!ReadXmlFile(document, m_fileName))
        return fail(XML_PARSE_NOT_XML);
    // Unknown elements are skipped: "<other/><XTextMenu>" yields the menu.
    for (const pugi::xml_node& node : document)
        if (const XML_ELEMENT_TYPE kind = GetTypeByName(node.name()))
            return ParseData(kind, node);
    return fail(XML_PARSE_NO_OBJECT);
}

bool CXMLParseAction::ParseData(XML_ELEMENT_TYPE kind, const pugi::xml_node& object)
{
    // Stands if the parser fails without naming a reason.
    XML_PARSE_ERROR error = XML_PARSE_OTHER;
    m_object.data = findElementKind(kind)->parse(object, error);
    m_object.kind = m_object.data ? kind : XML_NO_ELEMENT;
    m_error = m_object.data ? XML_PARSE_OK : error;
    return m_object.data != nullptr;
}
