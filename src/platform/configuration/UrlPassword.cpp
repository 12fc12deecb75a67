#include "UrlPassword.h"
#include <algorithm>

std::string WithUrlPasswords(std::string text, const std::string& instead)
{
    for (size_t at = text.find("://"); at != std::string::npos; at = text.find("://", at)) {
        at += 3;
        const size_t end = std::min(text.find_first_of("/?#\"'<> \t\r\n", at), text.size());
        const size_t colon = text.find(':', at), sign = text.rfind('@', end);
        if (sign != std::string::npos && colon < sign)
            text.replace(colon + 1, sign - colon - 1, instead);
    }
    return text;
}
