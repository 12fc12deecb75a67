#include "regExp.h"

#include <cstring>
#include <regex>
#include <string>

// "$1" to "$9" stand for a group each, whatever digit follows: "$10" is group 1 and a 0.
static std::string WithGroups(const char* replacement, const std::cmatch& match)
{
    std::string text;
    for (const char* p = replacement; *p; ++p) {
        if (p[0] == '$' && p[1] >= '1' && p[1] <= '9')
            text += match[*++p - '0'].str();
        else
            text += *p;
    }
    return text;
}

// std::regex recurses for each character, so a long text would overflow the stack.
static bool IsTooLong(const char* text) { return strlen(text) > 4096; }

int regExp_IsMatchedExact(const char* pattern, const char* text)
try {
    return !IsTooLong(text) && std::regex_match(text, std::regex(pattern)) ? 0 : 1;
} catch (const std::regex_error&) {
    return 1;
}

int regExp_Replace(const char* pattern, const char* text, const char* replacement, char* buffer, int size)
try {
    if (IsTooLong(text))
        return 1;
    std::string result = text;
    std::cmatch match;
    if (std::regex_search(text, match, std::regex(pattern)))
        result = match.prefix().str() + WithGroups(replacement, match) + match.suffix().str();
    if (static_cast<int>(result.size()) >= size)
        return 1;
    memcpy(buffer, result.c_str(), result.size() + 1);
    return 0;
} catch (const std::regex_error&) {
    return 1;
}
