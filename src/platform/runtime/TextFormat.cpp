/*
 * Formats in two passes, one to measure and one to write, and joins lines.
 */
#include "TextFormat.h"

#include <algorithm>
#include <cstdio>

std::string FormatText(const char* format, va_list args)
{
    // vsnprintf uses up its argument list, so measuring needs a copy.
    va_list measured;
    va_copy(measured, args);
    const int length = vsnprintf(nullptr, 0, format, measured);
    va_end(measured);
    if (length < 0)
        return {};
    std::string text(length, '\0');
    vsnprintf(text.data(), text.size() + 1, format, args);
    return text;
}

std::string OnOneLine(std::string text)
{
    // For nothing but line ends, npos + 1 is 0 and the text becomes empty.
    text.erase(text.find_last_not_of("\r\n") + 1);
    std::replace_if(text.begin(), text.end(), [](char c) { return c == '\r' || c == '\n'; }, ' ');
    return text;
}
