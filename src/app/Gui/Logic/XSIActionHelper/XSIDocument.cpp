/*
 * Builds, saves, loads and reads the XML documents exchanged with the XSI server, on top of the
 * general XML file functions.
 */
#include "XSIDocument.h"

#include <cstring>
#include "XmlFile.h"
#include "trace.h"

pugi::xml_node NewXSIDocument(pugi::xml_document& document, const std::string& root, const std::string& charset)
{
    document = NewXmlFile();
    // NewXmlFile has to supply the declaration with its encoding attribute as first child, since
    // pugixml silently ignores an assignment to a missing attribute.
    document.first_child().attribute("encoding") = charset.c_str();
    pugi::xml_node node = document.append_child(root.c_str());
    node.append_attribute("xmlns") = XSI_NAMESPACE;
    return node;
}

void AddXSIText(pugi::xml_node parent, const char* name, const std::string& text)
{
    parent.append_child(name).text() = text.c_str();
}

void AddXSIFlag(pugi::xml_node parent, const char* name, bool on) { AddXSIText(parent, name, on ? "true" : "false"); }

void AddXSINil(pugi::xml_node parent, const char* name)
{
    pugi::xml_node node = parent.append_child(name);
    node.append_attribute("xs:nil") = "true";
    node.append_attribute("xmlns:xs") = "http://www.w3.org/2001/XMLSchema-instance";
}

bool SaveXSIDocument(const pugi::xml_document& document, const std::string& path)
{
    return SaveXmlFile(document, path);
}

bool LoadXSIDocument(pugi::xml_document& document, const std::string& path)
{
    const pugi::xml_parse_result result = ReadXmlFile(document, path);
    if (!result)
        app_log(MODULE_XSI, 4, "the XSI server sends no XML: %s\n", result.description());
    return result;
}

// A missing child reads as empty text and so counts as off, as does any spelling other than
// "true".
bool IsXSIFlag(pugi::xml_node parent, const char* name) { return strcmp(parent.child_value(name), "true") == 0; }
