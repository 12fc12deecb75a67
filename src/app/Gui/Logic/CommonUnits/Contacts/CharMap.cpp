#include "CharMap.h"
#include <array>
#include "etlFile.h"

namespace NS_CU {

static const std::pair<char, const wchar_t*> kKeys[] = {
    {'0', L" "},       {'2', L"ABCabcäÄ"}, {'3', L"DEFdef"},   {'4', L"GHIghi"},   {'5', L"JKLjkl"},
    {'6', L"MNOmnoöÖ"}, {'7', L"PQRSpqrs"}, {'8', L"TUVtuvüÜ"}, {'9', L"WXYZwxyz"},
};

static std::array<char, 256> MakeTable()
{
    std::array<char, 256> table{};
    for (const auto& [key, characters] : kKeys)
        for (const wchar_t* c = characters; *c; ++c)
            table[*c] = key;
    return table;
}

const char* CCharMap::MyFind(wchar_t character) const
{
    static const std::array<char, 256> table = MakeTable();
    const auto code = static_cast<size_t>(character);
    return code < table.size() && table[code] ? &table[code] : nullptr;
}

std::string CCharMap::ToMapped(const std::string& text) const
{
    std::string keys;
    keys.reserve(text.size());
    for (const char* at = text.c_str(); *at;) {
        const char* const character = at;
        const bool isPlain = static_cast<unsigned char>(*at) < 0x80;
        if (const char* key = MyFind(isPlain ? wchar_t(*at++) : wchar_t(chUTF8Word(at))))
            keys += *key;
        else
            keys.append(character, at);
    }
    return keys;
}

}
