// Reads and writes whole XML files.
#pragma once
#include <string>
#include <pugixml.hpp>

// An empty document with the declaration that the phone's files begin with.
pugi::xml_document NewXmlFile();

// The document as it is written, indented by tabs. What XML cannot hold, such as invalid UTF-8, is replaced by U+FFFD.
std::string XmlTextOf(const pugi::xml_document& document);

// Replaces the file as a whole: readers get the old or the new one, even if the writer is killed. False if that fails.
bool SaveXmlFile(const pugi::xml_document& document, const std::string& file);

// Reads a file from elsewhere: a download, an import, one of the phone's resources. The result is false when it is
// missing or no valid XML; then the document is empty. What the phone itself has stored is read by LoadList
// (StoredList.h).
pugi::xml_parse_result ReadXmlFile(pugi::xml_document& document, const std::string& file);
std::string ReadXmlText(const std::string& file);       // in UTF-8, whatever its declaration says; "" without a file
