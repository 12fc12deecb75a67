#include "UrlPassword.h"
#include <algorithm>
#include <cctype>

// An apostrophe may stand in a password. It ends an address that began behind one.
static const char* EndsOf(const std::string& text, size_t colon)
{
    size_t begin = colon;
    while (begin > 0 && isalpha(static_cast<unsigned char>(text[begin - 1])))
        --begin;
    return begin > 0 && text[begin - 1] == '\'' ? "/?#'<> \t\r\n" : "/?#\"<> \t\r\n";
}

std::string WithUrlPasswords(std::string text, const std::string& instead)
{
    for (size_t at = text.find("://"); at != std::string::npos; at = text.find("://", at)) {
        const char* const ends = EndsOf(text, at);
        at += 3;
        const size_t end = std::min(text.find_first_of(ends, at), text.size());
        const size_t colon = text.find(':', at), sign = text.rfind('@', end);
        if (sign != std::string::npos && colon < sign)
            text.replace(colon + 1, sign - colon - 1, instead);
    }
    return text;
}
