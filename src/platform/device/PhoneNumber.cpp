#include "PhoneNumber.h"

#include <strings.h>
#include <algorithm>
#include <iterator>
#include <string_view>
#include "DeviceLib.h"

std::string DialledNumber(const std::string& number)
{
    constexpr std::string_view kSigns = "+*#0123456789", kSignsAndMarks = "+*#0123456789 \t-()./";
    if (number.find_first_of(kSigns) == std::string::npos ||
        number.find_first_not_of(kSignsAndMarks) != std::string::npos || netIsValidIP(number.c_str()))
        return number;
    std::string dialled;
    std::copy_if(number.begin(), number.end(), std::back_inserter(dialled),
                 [&](char c) { return kSigns.find(c) != std::string_view::npos; });
    return dialled;
}

bool IsSameNumber(const std::string& a, const std::string& b)
{
    return a == b ? !a.empty() : DialledNumber(a) == DialledNumber(b);
}

bool IsWithheld(const std::string& number)
{
    return strcasecmp(number.substr(0, number.find('@')).c_str(), "anonymous") == 0;
}
