// URLs may contain a login: "http://bob:secret@server/book.xml".
#pragma once
#include <string>

// Replaces the password of each URL in the text by `instead`.
std::string WithUrlPasswords(std::string text, const std::string& instead);
