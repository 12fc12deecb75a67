#pragma once
#include <string>
#include <pugixml.hpp>

// An empty document with the declaration that the phone's files begin with.
pugi::xml_document NewXmlFile();

// Writes the document, indented by tabs and with U+FFFD for all that is no character, in place of the file: whoever reads it, or is killed on the way, has the old
// file or the new one. False when it cannot be written.
bool SaveXmlFile(const pugi::xml_document& document, const std::string& file);
