#include "UrlPassword.h"
#include <algorithm>
#include <cctype>

// The characters that end the login in a URL. A text that begins with a URL contains nothing else, so its password may
// have any other character. Elsewhere blanks, tags and the opening quote end the login, too.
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
