#include "PageTools.h"
#include <crypt.h>
#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include "CommonAPI.h"
#include "etlLock.h"
#include "trace.h"
#include "webhost.h"

// Texts

std::string FieldOf(HttpRequest* request, const char* name)
{
    const char* text = request->getParameter(name);
    return text ? text : "";
}

bool ReplaceStrByStr(std::string& text, const std::string& from, const std::string& to)
{
    text = CommonAPI_TranslateString(text, from, to);
    return true;
}

int ReplaceStr(std::string& text, const char* pattern, const char* with)
{
    if (!pattern || !with || !*pattern || text.find(pattern) == std::string::npos)
        return -1;
    ReplaceStrByStr(text, pattern, with);
    return 0;
}

void ReplaceSpecailStrs(std::string& text) { text = HtmlText(text).GetEscaped(); }

int restructureString(char quote, const std::string& in, std::string& out)
{
    for (const char c : quote == '"' ? in : "") {
        if (c == quote)
            out += '\\';
        out += c;
    }
    return 1;
}

bool CanBeTyped(const std::string& password)
{
    constexpr size_t kLongest = 63;
    return password.size() <= kLongest &&
           std::all_of(password.begin(), password.end(), [](char c) { return c >= ' ' && c <= '~'; });
}

void removeSpace(std::string& text) { text = CommonAPI_TrimString(text, " \t", TRIM_BOTH); }

int String2List(VNList<std::string>& list, const std::string& text, char separator)
{
    if (text.empty())
        return 0;
    list.clear();
    for (size_t from = 0; from < text.size();) {
        const size_t end = std::min(text.find(separator, from), text.size());
        list.push_back(text.substr(from, end - from));
        from = end + 1;
    }
    return 1;
}

HtmlText GetStringAndReplaceChar(_HREGISTRY_* section, const char* key, const char* defaultValue)
{
    const std::string value(registryGetString(section, key, defaultValue));
    return value.empty() ? HtmlText(defaultValue) : HtmlText(value);
}

bool RegSetString(_HREGISTRY_* section, const char* key, const char* value, bool logChange)
{
    if (!section || !key || !value)
        return false;
    const bool isChanged = std::string(registryGetString(section, key, "")) != value;
    registrySetString(section, key, value);
    if (isChanged && logChange)
        log_log(MODULE_WEB, 6, "[%s:%s] value is changed to [%s]!\n", section->section.c_str(), key,
                strstr(key, "Password") ? "" : value);
    return isChanged;
}

// Date and time

std::string GetMonth(const int& month)
{
    static constexpr const char* kNames[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                             "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    return month >= 1 && month <= 12 ? kNames[month - 1] : "";
}

std::string GetWeeday(const int& day)
{
    static constexpr const char* kNames[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    return day >= 0 && day <= 6 ? kNames[day] : "";
}

static std::string TwoDigits(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

static std::string ClockText(const tm& now, int format)
{
    const std::string minute = ":" + TwoDigits(now.tm_min);
    if (format == 1)
        return TwoDigits(now.tm_hour) + minute;
    if (format != 0)
        return "";
    return TwoDigits(now.tm_hour % 12 ? now.tm_hour % 12 : 12) + minute + (now.tm_hour < 12 ? "AM" : "PM");
}

int LocalTime2StrTime(time_t time, std::string& first, std::string& second, std::string& third, std::string& separator,
                      std::string& timeText, int dateFormat, int timeFormat)
{
    tm now;
    if (!localtime_r(&time, &now))
        return 0;
    const std::string weekday = GetWeeday(now.tm_wday), monthName = GetMonth(now.tm_mon + 1),
                      day = TwoDigits(now.tm_mday), month = TwoDigits(now.tm_mon + 1),
                      year = std::to_string(now.tm_year + 1900), shortYear = std::to_string(now.tm_year % 100);
    const struct { std::string parts[3]; const char* separator; } formats[] = {
        {{weekday, monthName, day}, " "}, {{day, monthName, year}, "-"}, {{year, month, day}, "-"},
        {{day, month, year}, "/"},        {{month, day, shortYear}, "/"}, {{day, monthName, year}, " "},
        {{weekday, day, monthName}, " "}};
    if (dateFormat >= 0 && dateFormat < int(std::size(formats))) {
        const auto& format = formats[dateFormat];
        first += format.parts[0];
        second += format.parts[1];
        third += format.parts[2];
        separator += format.separator;
    }
    timeText += ClockText(now, timeFormat);
    return 1;
}

// Base64

static constexpr char kBase64[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

int GetBase64Value(char c)
{
    const char* at = c ? strchr(kBase64, c) : nullptr;
    return at ? int(at - kBase64) : 0;
}

int Base64Dec(unsigned char* out, const unsigned char* text, int length)
{
    if (length % 4 != 0)
        return -1;
    int written = 0;
    for (int at = 0; at < length && text[at]; at += 4) {
        unsigned bits = 0;
        for (int i = 0; i < 4; ++i)
            bits = bits << 6 | unsigned(GetBase64Value(char(text[at + i])));
        const int bytes = text[at + 2] == '=' ? 1 : text[at + 3] == '=' ? 2 : 3;
        for (int i = 0; i < bytes; ++i)
            out[written++] = bits >> (16 - 8 * i) & 0xFF;
    }
    return written;
}

int Base64Enc(unsigned char* out, const unsigned char* data, int length)
{
    int written = 0;
    for (int at = 0; at < length; at += 3) {
        const int bytes = std::min(3, length - at);
        unsigned bits = 0;
        for (int i = 0; i < 3; ++i)
            bits = bits << 8 | (i < bytes ? data[at + i] : 0);
        for (int i = 0; i < 4; ++i)
            out[written++] = i <= bytes ? kBase64[bits >> (18 - 6 * i) & 0x3F] : '=';
    }
    out[written] = 0;
    return written;
}

// Files and commands

int ReadFiles::FindFiles(std::list<std::string>* names, const std::string& folder, const std::string& ending,
                         bool fullPath, bool keepEnding)
{
    std::error_code error;
    const std::filesystem::directory_iterator entries(folder, error);
    if (error || !names)
        return 0;
    for (const auto& entry : entries) {
        std::string name = entry.path().filename();
        if (name == ".svn" || name.size() < ending.size() ||
            strcasecmp(name.c_str() + name.size() - ending.size(), ending.c_str()) != 0)
            continue;
        if (!keepEnding)
            name.resize(name.size() - ending.size());
        names->push_back(fullPath ? (std::filesystem::path(folder) / name).string() : name);
    }
    return 1;
}

int CommandShell(const char* line)
{
    if (!line)
        return 0;
    if (system(line) != 0)
        log_log(MODULE_WEB, 4, "command failed: %s\n", line);
    return 1;
}

void EncryptString(const char* text, std::string& out, const char* salt)
{
    constexpr size_t kPiece = 8, kLongest = 255;
    out.clear();
    const std::string whole = text ? text : "";
    for (size_t at = 0; at == 0 || at < whole.size(); at += kPiece) {
        crypt_data data{};
        const char* piece = crypt_r(whole.substr(at, kPiece).c_str(), salt, &data);
        if (!piece || *piece == '*')            // how crypt reports a salt that it cannot use
            return out.clear();
        out += piece;
    }
    out = out.substr(0, kLongest);
}

// Texts that processes share

void writeShareText(const char* name, const char* text, int length)
{
    if (!name || !text || length < 1)
        return;
    chNamedObjectManager::Lock();
    if (auto* shared = static_cast<char*>(chNamedObjectManager::GetNamedObject(name, length)))
        snprintf(shared, length, "%s", text);
    chNamedObjectManager::Unlock();
}

ETL_StringHelper::chReferenceStringT<char> readShareText(const char* name)
{
    chNamedObjectManager::Lock();
    const auto* shared = static_cast<const char*>(chNamedObjectManager::FindNamedObject(name));
    const ETL_StringHelper::chReferenceStringT<char> text = shared ? shared : "";
    chNamedObjectManager::Unlock();
    return text;
}

// The mark of a changed phonebook

constexpr char kContactMark[] = "/tmp/contact_update_mark.ini";

bool IsContactNeedUpdate(int& type)
{
    if (!std::filesystem::exists(kContactMark))
        return false;
    type = etlGetProfileInt(kContactMark, "update", "type", 0);
    return type > 0;
}

int SetDefalutUpdate()
{
    return std::filesystem::exists(kContactMark) && etlSetProfileInt(kContactMark, "update", "type", 0) >= 0;
}
