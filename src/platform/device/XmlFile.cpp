#include "XmlFile.h"

#include <sstream>
#include "ProcessLock.h"
#include "WholeFile.h"

pugi::xml_document NewXmlFile()
{
    pugi::xml_document document;
    pugi::xml_node declaration = document.append_child(pugi::node_declaration);
    declaration.append_attribute("version") = "1.0";
    declaration.append_attribute("encoding") = "utf-8";
    return document;
}

// The web pages write some of the phone's files too, so the lock is one of all processes.
bool SaveXmlFile(const pugi::xml_document& document, const std::string& file)
{
    std::ostringstream text;
    document.save(text, "\t");
    const ProcessLock lock("XmlFile");
    return ReplaceFile(file, text.str());
}
