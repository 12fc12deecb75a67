// Addresses may have a login in them: "http://bob:secret@server/book.xml".
#pragma once
#include <string>

// A text with such addresses, in which each password gives way to another text.
std::string WithUrlPasswords(std::string text, const std::string& instead);
