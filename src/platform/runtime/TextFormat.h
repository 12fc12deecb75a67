// Texts with numbers in them.
#pragma once
#include <cstdarg>
#include <string>

// printf into a string of any length.
std::string FormatText(const char* format, va_list args);

// The text on one line: line ends at its end are cut, others become blanks.
std::string OnOneLine(std::string text);
