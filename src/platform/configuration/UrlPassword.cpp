#include "UrlPassword.h"
#include <algorithm>
#include <cctype>

// What ends the login of an address. A text that begins with one is nothing else, and any character may stand in its
// password. Elsewhere blanks and tags end it, too, and the quote that it began behind.
static std::string FindUrlDelimiters(const std::string& text, size_t colon)
{
    size_t begin = colon;
    while (begin > 0 && isalpha(static_cast<unsigned char>(text[begin - 1])))
        --begin;
    if (begin == 0)
        return "/?#";
    const bool isQuoted = text[begin - 1] == '\'' || text[begin - 1] == '"';
    return "/?#<> \t\r\n" + text.substr(begin - 1, isQuoted ? 1 : 0);
}

std::string WithUrlPasswords(std::string text, const std::string& instead)
{
    for (size_t at = text.find("://"); at != std::string::npos; at = text.find("://", at)) {
        const std::string ends = FindUrlDelimiters(text, at);
        at += 3;
        const size_t end = std::min(text.find_first_of(ends, at), text.size());
        const size_t colon = text.find(':', at), sign = text.rfind('@', end);
        if (sign != std::string::npos && colon < sign)
            text.replace(colon + 1, sign - colon - 1, instead);
    }
    return text;
}
