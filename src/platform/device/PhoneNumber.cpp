#include "PhoneNumber.h"

#include <strings.h>
#include <algorithm>
#include <iterator>
#include <string_view>
#include "DeviceLib.h"

constexpr std::string_view kTrunkZero = "(0)";
constexpr std::string_view kDialCharacters = "+*#0123456789", kDialCharactersAndMarks = "+*#0123456789 \t-()./";

namespace {
// Characters from web pages, mails and other keyboards, and what replaces them. "0": the ten digits of a script.
struct Script {
    char32_t first, last;
    const char* sign;
};
}
constexpr Script kScripts[] = {
    {0xA0, 0xA0, " "},     {0xAD, 0xAD, ""},      {0x660, 0x669, "0"},   {0x6F0, 0x6F9, "0"},   {0x966, 0x96F, "0"},
    {0x9E6, 0x9EF, "0"},   {0xE50, 0xE59, "0"},   {0x2000, 0x200A, " "}, {0x200B, 0x200F, ""},  {0x2010, 0x2015, "-"},
    {0x2028, 0x202E, ""},  {0x202F, 0x202F, " "}, {0x205F, 0x205F, " "}, {0x2060, 0x206F, ""},  {0x2212, 0x2212, "-"},
    {0x3000, 0x3000, " "}, {0xFEFF, 0xFEFF, ""},  {0xFF08, 0xFF08, "("}, {0xFF09, 0xFF09, ")"}, {0xFF0B, 0xFF0B, "+"},
    {0xFF0D, 0xFF0D, "-"}, {0xFF10, 0xFF19, "0"},
};

// Reads the UTF-8 character at `at` and moves `at` behind it; 0 if it is invalid.
static char32_t NextCharacter(const std::string& text, size_t& at)
{
    const auto lead = static_cast<unsigned char>(text[at++]);
    const int following = lead < 0x80 ? 0 : lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    char32_t character = following ? lead & (0x3F >> following) : lead;
    for (int i = 0; i < following; ++i, ++at) {
        if (at >= text.size() || (text[at] & 0xC0) != 0x80)
            return 0;
        character = character << 6 | (text[at] & 0x3F);
    }
    return character;
}

static bool IsNumber(const std::string& text)
{
    return text.find_first_of(kDialCharacters) != std::string::npos &&
           text.find_first_not_of(kDialCharactersAndMarks) == std::string::npos;
}

// Removes the "(0)" of "+49 (0)30", which is not dialled after a country code. In Italy the 0 belongs to the number.
static void DropTrunkZero(std::string& number)
{
    constexpr int kLongestCode = 3;
    const size_t zero = number.find(kTrunkZero);
    if (zero == std::string::npos || number[number.find_first_not_of(" (")] != '+')
        return;
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    std::string code;
    std::copy_if(number.begin(), number.begin() + zero, std::back_inserter(code), isDigit);
    if (!code.empty() && code.size() <= kLongestCode)
        number.replace(zero, kTrunkZero.size(), code == "39" ? "0" : "");
}

static std::string WithDialCharacters(const std::string& number)
{
    const auto isForeign = [](char c) { return (c & 0x80) != 0; };
    std::string plain = number;
    if (std::any_of(number.begin(), number.end(), isForeign)) {
        plain.clear();
        for (size_t at = 0; at < number.size();) {
            const char32_t character = NextCharacter(number, at);
            const auto* const script = std::find_if(std::begin(kScripts), std::end(kScripts), [=](const Script& row) {
                return character >= row.first && character <= row.last;
            });
            if (script == std::end(kScripts) && (character == 0 || character >= 0x80))
                return number;
            if (script == std::end(kScripts))
                plain += static_cast<char>(character);
            else if (*script->sign)
                plain += static_cast<char>(*script->sign + (*script->sign == '0' ? character - script->first : 0));
        }
    }
    return plain;
}

std::string PlainNumber(const std::string& number)
{
    const size_t begin = number.compare(0, 4, "sip:") ? 0 : 4, end = std::min(number.find('@'), number.size());
    std::string plain = WithDialCharacters(number.substr(begin, end - begin));
    if (!IsNumber(plain))
        return number;
    DropTrunkZero(plain);
    return number.substr(0, begin) + plain + number.substr(end);
}

std::string DialledNumber(const std::string& number)
{
    const std::string plain = PlainNumber(number);
    if (!IsNumber(plain) || netIsValidIP(plain.c_str()))
        return number;
    std::string dialled;
    std::copy_if(plain.begin(), plain.end(), std::back_inserter(dialled),
                 [](char c) { return kDialCharacters.find(c) != std::string_view::npos; });
    return dialled;
}

std::string SearchedNumber(const std::string& number)
{
    const std::string dialled = DialledNumber(number);
    std::string atHome = WithDialCharacters(number);
    const size_t zero = atHome.find(kTrunkZero);
    if (zero == std::string::npos)
        return dialled;
    return dialled + " " + DialledNumber(atHome.replace(zero, kTrunkZero.size(), "0"));
}

bool IsSameNumber(const std::string& a, const std::string& b)
{
    return a == b ? !a.empty() : DialledNumber(a) == DialledNumber(b);
}

std::string NumberOfAddress(const std::string& address)
{
    const std::string user = address.substr(0, address.find('@'));
    std::string number = DialledNumber(user.compare(0, 4, "sip:") ? user : user.substr(4));
    return number.erase(0, number.find_first_not_of('+'));
}

bool IsAlwaysEmergency(const std::string& address)
{
    return std::count(std::begin(kAlwaysEmergency), std::end(kAlwaysEmergency), NumberOfAddress(address)) > 0;
}

bool IsWithheld(const std::string& number)
{
    return strcasecmp(number.substr(0, number.find('@')).c_str(), "anonymous") == 0;
}
