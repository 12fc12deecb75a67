#include "CommonAPI.h"

#include <algorithm>
#include <charconv>
#include <clocale>
#include <cwctype>
#include <filesystem>
#include <functional>
#include "DeviceLib.h"
#include "TextFormat.h"
#include "configParser.h"
#include "machine.h"

namespace {

namespace fs = std::filesystem;

char ToLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; }

bool FindInDirectory(std::list<std::string>* out, const std::string& folder, bool fullPath,
                     const std::function<bool(const fs::directory_entry&)>& wanted)
{
    std::error_code error;
    std::list<std::string> found;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        if (wanted(*entry))
            found.push_back(fullPath ? (fs::path(folder) / entry->path().filename()).string()
                                     : entry->path().filename().string());
    if (error)
        return false;
    found.sort();
    out->splice(out->end(), found);
    return true;
}

}

std::string CommonAPI_FormatString(const char* format, ...)
{
    va_list args;
    va_start(args, format);
    std::string text = FormatText(format, args);
    va_end(args);
    return text;
}

std::string CommonAPI_TranslateString(const std::string& text, const std::string& from, const std::string& to)
{
    if (from.empty())
        return text;
    std::string result;
    size_t start = 0;
    for (size_t found; (found = text.find(from, start)) != std::string::npos; start = found + from.size())
        result.append(text, start, found - start).append(to);
    return result.append(text, start, std::string::npos);
}

std::string CommonAPI_TrimString(const std::string& text, const std::string& chars, TrimType type)
{
    const size_t first = text.find_first_not_of(chars);
    if (first == std::string::npos)
        return {};
    const size_t last = type == TRIM_BOTH ? text.find_last_not_of(chars) : text.size() - 1;
    return text.substr(first, last - first + 1);
}

std::string CommonAPI_TrimWhitespaceFromString(const std::string& text, TrimType type)
{
    return CommonAPI_TrimString(text, " \t\r\n\v\f", type);
}

std::string CommonAPI_StringConvert(const std::string& text, StringConvertType)
{
    std::string lower = text;
    std::transform(lower.begin(), lower.end(), lower.begin(), ToLower);
    return lower;
}

// Converts to lower case. Also two-byte letters (Latin, Greek, Cyrillic) whose lower case has two bytes, too.
static std::string FoldCase(const std::string& text)
{
    static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string lower = CommonAPI_StringConvert(text, CONVERT_LOWER);
    for (size_t at = 0; letters && at + 1 < lower.size(); ++at) {
        const unsigned char first = lower[at], second = lower[at + 1];
        if (first < 0xC2 || first > 0xDF || (second & 0xC0) != 0x80)
            continue;
        const wint_t letter = towlower_l(wint_t((first & 0x1F) << 6 | (second & 0x3F)), letters);
        if (letter < 0x80 || letter > 0x7FF)
            continue;
        lower[at] = char(0xC0 | letter >> 6);
        lower[++at] = char(0x80 | (letter & 0x3F));
    }
    return lower;
}

bool CommonAPI_StringMatch(const std::string& text, const std::string& key, bool caseSensitive, StringMatchType)
{
    if (caseSensitive)
        return text.find(key) != std::string::npos;
    return FoldCase(text).find(FoldCase(key)) != std::string::npos;
}

bool CommonAPI_EndsWith(const std::string& text, const std::string& ending)
{
    return text.size() >= ending.size() && text.compare(text.size() - ending.size(), ending.size(), ending) == 0;
}

std::string CommonAPI_CutText(const std::string& text, size_t bytes)
{
    while (bytes > 0 && bytes < text.size() && (text[bytes] & 0xC0) == 0x80)
        --bytes;
    return text.substr(0, bytes);
}

bool CommonAPI_IsSearchByT9(const std::string& key)
{
    return !key.empty() && key.find_first_not_of("0123456789*#+") == std::string::npos;
}

void CommonAPI_ParseStringBySeparator(const std::string& text, char separator, std::list<std::string>& out)
{
    size_t start = 0;
    for (size_t end; (end = text.find(separator, start)) != std::string::npos; start = end + 1)
        out.push_back(text.substr(start, end - start));
    out.push_back(text.substr(start));
}

std::string CommonAPI_EscapeUrl(const std::string& text)
{
    const std::string plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    std::string escaped;
    for (const char letter : text)
        escaped += plain.find(letter) != std::string::npos
                       ? std::string(1, letter)
                       : CommonAPI_FormatString("%%%02X", static_cast<unsigned char>(letter));
    return escaped;
}

std::string CommonAPI_UnescapeUrl(const std::string& text)
{
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool isCode = text[i] == '%' && i + 2 < text.size() &&
                            isxdigit(static_cast<unsigned char>(text[i + 1])) &&
                            isxdigit(static_cast<unsigned char>(text[i + 2]));
        const char letter = isCode ? static_cast<char>(strtol(text.substr(i + 1, 2).c_str(), nullptr, 16)) : text[i];
        const bool stays = isCode && letter == 0;
        plain += stays ? '%' : letter;
        i += isCode && !stays ? 2 : 0;
    }
    return plain;
}

std::string CommonAPI_PublicUrl(const std::string& url)
{
    const std::string plain = url.substr(0, url.find('?'));
    const size_t scheme = plain.find("://"), host = scheme == std::string::npos ? 0 : scheme + 3;
    const size_t at = plain.rfind('@', plain.find('/', host));
    return at == std::string::npos || at < host ? plain : plain.substr(0, host) + plain.substr(at + 1);
}

int CommonAPI_ParseIdByClickAction(const std::string& action, const std::string& form)
{
    const size_t prefix = form.empty() ? 0 : form.size() - 1;
    if (action.compare(0, prefix, form, 0, prefix) != 0 || action.size() == prefix || action[prefix] == '-')
        return -1;
    int id = -1;
    std::from_chars(action.data() + prefix, action.data() + action.size(), id);
    return id;
}

bool CommonAPI_ParseActionInfo(std::string* type, std::string* content, const std::string& action)
{
    const size_t open = action.find('(');
    if (open == std::string::npos || open == 0 || action.back() != ')')
        return false;
    *type = action.substr(0, open);
    *content = action.substr(open + 1, action.size() - open - 2);
    return true;
}

bool CommonAPI_GetFromAndToIndex(int* from, int* to, int start, int count, int total)
{
    if (start < 0 || count <= 0 || start >= total)
        return false;
    *from = start;
    *to = start + std::min(count, total - start);
    return true;
}

bool CommonAPI_FindFilesInDirectory(std::list<std::string>* out, const std::string& folder, const std::string& filter,
                                    bool fullPath, bool)
{
    std::list<std::string> endings;
    CommonAPI_ParseStringBySeparator(filter, ',', endings);
    if (!filter.empty())
        endings.remove("");
    return FindInDirectory(out, folder, fullPath, [&](const fs::directory_entry& entry) {
        std::error_code error;
        const std::string name = entry.path().filename().string();
        const auto fits = [&](const std::string& ending) { return CommonAPI_EndsWith(name, ending); };
        return entry.is_regular_file(error) && std::any_of(endings.begin(), endings.end(), fits);
    });
}

bool CommonAPI_FindDirectoryInDirectory(std::list<std::string>* out, const std::string& folder, bool fullPath)
{
    return FindInDirectory(out, folder, fullPath, [](const fs::directory_entry& entry) {
        std::error_code error;
        return entry.is_directory(error);
    });
}

bool CommonAPI_IsTestModePrefix(const std::string& text, int)
{
    const std::string code = configParser_GetConfigString("TestModeCode");
    return !text.empty() && code.compare(0, text.size(), text) == 0;
}

void CommonAPI_ResetToFatory(int option) { g_machine.resetToFactory(option); }
int CommonAPI_GetPhoneType() { return GetPhoneType(); }
