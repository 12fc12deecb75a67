// Texts as editors, spreadsheet programs and other phones write them, made one kind.
#pragma once
#include <string>

// In UTF-8, with "\n" at the end of each line and no byte order mark. charset: what the text says of itself. Bytes that
// are no UTF-8 count as Windows-1252 when it says nothing.
std::string PlainText(std::string bytes, const std::string& charset = "");
