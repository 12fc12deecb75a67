// Converts texts written by editors, spreadsheet programs and other phones to one format.
#pragma once
#include <string>

// Returns UTF-8 with "\n" as line end and without a byte order mark. charset: the encoding that the text declares, if
// any. Bytes that are not valid UTF-8 are read as Windows-1252.
std::string PlainText(std::string bytes, const std::string& charset = "");
