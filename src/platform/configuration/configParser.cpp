#include "configParser.h"
#include <algorithm>
#include <charconv>
#include <climits>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <unistd.h>
#include <unordered_map>
#include "IniStore.h"
#include "UrlPassword.h"
#include "WholeFile.h"
#include "etlFile.h"
#include "etlIni.h"

namespace {

constexpr int kAccounts = SIP_LINES + 1;
constexpr char kConfigFolder[] = "/config/";
constexpr char kAccountFile[] = "/config/user/voip/sipAccount%d.cfg";

struct Row {
    const char* key;
    bool account;                               // one value for each account; "%d" stands for its id
    bool number;
    SettingRange range;
    const char* defaultValue;
    const char *file, *section, *iniKey;
    bool secret;
};
const Row kRows[] = {
#include "keyTable.inc"
};

// The account for calls to IP addresses needs no set-up.
const struct { const char *key, *value; } kDirectDefaults[] = {
    {"AccountEnable", "1"}, {"AccountDirectIP", "1"}, {"AccountUserName", "IPCall"},
};

struct Setting {
    std::string file, section, iniKey, defaultValue;
    bool number, secret;
    SettingRange range;
};

std::string ForAccount(std::string text, int account)
{
    const size_t at = text.find("%d");
    return at == std::string::npos ? text : text.replace(at, 2, std::to_string(account));
}

std::string DefaultOf(const Row& row, int account)
{
    if (account == kAccounts - 1)
        for (const auto& own : kDirectDefaults)
            if (strcmp(own.key, row.key) == 0)
                return own.value;
    return row.defaultValue;
}

// Settings by the name that callers use: "Key", or "Key#2" for those of account 2.
const std::unordered_map<std::string, Setting>& Settings()
{
    static const auto* settings = [] {
        auto* map = new std::unordered_map<std::string, Setting>;
        for (const Row& row : kRows) {
            if (!row.account) {
                map->insert({row.key, {row.file, row.section, row.iniKey, row.defaultValue, row.number, row.secret,
                                       row.range}});
                continue;
            }
            for (int i = 0; i < kAccounts; ++i)
                map->insert({configParser_GetAccountConfigName(row.key, i),
                             {ForAccount(row.file, i), ForAccount(row.section, i), ForAccount(row.iniKey, i),
                              DefaultOf(row, i), row.number, row.secret, row.range}});
        }
        return map;
    }();
    return *settings;
}

const Setting* Find(const EtlText& key)
{
    const auto setting = Settings().find(std::string(key));
    return setting == Settings().end() ? nullptr : &setting->second;
}

std::string Value(const Setting& setting)
{
    const auto content = IniRead(setting.file.c_str());
    const std::string* value = content ? content->Find(setting.section, setting.iniKey) : nullptr;
    return value && !(value->empty() && setting.number) ? *value : setting.defaultValue;
}

bool Allows(const Setting& setting, const std::string& value)
{
    if (!setting.number || value.empty())
        return true;
    int number;
    const char* const end = value.data() + value.size();
    const auto [rest, error] = std::from_chars(value.data(), end, number);
    return error == std::errc() && rest == end && number >= setting.range.first && number <= setting.range.last;
}

bool IsWritable(const Setting& setting) { return setting.file.compare(0, strlen(kConfigFolder), kConfigFolder) == 0; }

bool EmptyKey(const std::string& copyFolder, const std::string& file, const std::string& section,
              const std::string& key)
{
    const std::string copy = copyFolder + "/" + file.substr(strlen(kConfigFolder));
    const auto content = IniRead(copy.c_str());
    if (!content)
        return !pathFileExist(copy.c_str());
    const std::string* value = content->Find(section, key);
    return !value || value->empty() || etlSetRegistryString(copy.c_str(), section.c_str(), key.c_str(), "");
}

struct Place {
    size_t begin, end;
};

// Finds the next value of this attribute in XML text.
Place NextValue(const std::string& text, const std::string& name, size_t from)
{
    constexpr char kBlanks[] = " \t\r\n";
    for (size_t at = text.find(name, from); at != std::string::npos; at = text.find(name, at + 1)) {
        const size_t equals = text.find_first_not_of(kBlanks, at + name.size());
        const size_t open = equals == std::string::npos ? equals : text.find_first_not_of(kBlanks, equals + 1);
        if (at > 0 && strchr(kBlanks, text[at - 1]) && open != std::string::npos && text[equals] == '=' &&
            strchr("\"'", text[open]))
            return {open + 1, std::min(text.find(text[open], open + 1), text.size())};
    }
    return {std::string::npos, std::string::npos};
}

std::string WithEmpty(const std::string& name, std::string text)
{
    for (Place value = NextValue(text, name, 0); value.begin != std::string::npos;
         value = NextValue(text, name, value.begin))
        text.erase(value.begin, value.end - value.begin);
    return text;
}

constexpr struct { const char *file, *attribute; } kSecretAttributes[] = {
    {"/data/broadsoft_calllog_list.xml", "password"},
    {"/data/ipcameradata.xml",           "access_pin"},
    {"/data/doorphone_list.xml",         "open_code"},
};

// Keys of this type contain the PIN of a conference.
constexpr char kMeetMe[] = "55";

std::string WithoutPins(std::string text)
{
    constexpr char kKey[] = "<item ";
    for (size_t key = text.find(kKey); key != std::string::npos; key = text.find(kKey, key + 1)) {
        const size_t end = text.find("</item>", key);
        const Place type = NextValue(text, "type", key), pin = NextValue(text, "extension", key);
        if (type.begin < end && pin.begin < end && text.compare(type.begin, type.end - type.begin, kMeetMe) == 0)
            text.erase(pin.begin, pin.end - pin.begin);
    }
    return text;
}

// The phone keeps its keys in ini files, too.
bool EmptyPins(const std::string& path)
{
    const auto content = IniRead(path.c_str());
    bool cleaned = content != nullptr;
    for (const IniLine& line : cleaned ? content->Lines() : std::vector<IniLine>()) {
        const std::string* type = line.kind == IniLine::SECTION ? content->Find(line.name, "DKtype") : nullptr;
        if (type && *type == kMeetMe)
            cleaned &= IniWrite(path, line.name, {{"PickupValue", ""}});
    }
    return cleaned;
}

bool Change(const std::string& path, const std::function<std::string(const std::string&)>& change)
{
    EtlText text;
    if (!pathFileExist(path.c_str()))
        return true;
    if (!etlDumpTextFileA(path.c_str(), text))
        return false;
    const std::string changed = change(std::string(text));
    return text == changed || ReplaceFile(path, changed);
}

// Damaged files that the phone has set aside, and new files that a power cut has left unfinished
bool IsLeftover(const std::filesystem::path& file)
{
    const std::string ending = file.extension();
    return ending.compare(0, strlen(".bad"), ".bad") == 0 || ending == ".new";
}

// Removes conference PINs and passwords in URLs. Leftover files are deleted, since their format is unknown.
bool CleanFile(const std::filesystem::path& file)
{
    std::error_code error;
    if (IsLeftover(file))
        return std::filesystem::remove(file, error) || !error;
    if (file.extension() == ".xml")
        return Change(file, [](const std::string& text) { return WithUrlPasswords(WithoutPins(text), ""); });
    if (file.extension() != ".ini" && file.extension() != ".cfg")
        return true;
    return EmptyPins(file) && Change(file, [](const std::string& text) { return WithUrlPasswords(text, ""); });
}

}

void configParser_Init()
{
    pathCreateDirectory("/config/user/voip");
    for (int i = 0; i < kAccounts; ++i) {
        const int fd = open(ForAccount(kAccountFile, i).c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
        if (fd >= 0)
            close(fd);
        else
            etlWarningMessage(false, __FILE__, __LINE__, "no file for account %d: %s", i, strerror(errno));
    }
}

void configParser_Uninit() {}

int configParser_GetConfigInt(const EtlText& key)
{
    return static_cast<int>(strtol(configParser_GetConfigString(key).c_str(), nullptr, 10));
}

std::string configParser_GetConfigString(const EtlText& key)
{
    const Setting* setting = Find(key);
    return setting ? Value(*setting) : "";
}

int configParser_SetConfigInt(const EtlText& key, int value)
{
    return configParser_SetConfigString(key, std::to_string(value));
}

int configParser_SetConfigString(const EtlText& key, const EtlText& value)
{
    const Setting* setting = Find(key);
    etlWarningMessage(setting != nullptr, __FILE__, __LINE__, "there is no setting %s", (const char*)key);
    if (!setting || !IsWritable(*setting))
        return 0;
    const std::string before = Value(*setting);
    if (value != before && !Allows(*setting, std::string(value))) {
        etlWarningMessage(false, __FILE__, __LINE__, "%s is refused: out of range", (const char*)key);
        return 0;
    }
    pathCreateDirectory(setting->file.substr(0, setting->file.rfind('/')).c_str());
    etlSetRegistryString(setting->file.c_str(), setting->section.c_str(), setting->iniKey.c_str(), value);
    return Value(*setting) != before;
}

bool configParser_Allows(const EtlText& key, const EtlText& value)
{
    const Setting* setting = Find(key);
    return setting && Allows(*setting, std::string(value));
}

std::optional<SettingRange> configParser_GetRange(const EtlText& key)
{
    const Setting* setting = Find(key);
    if (!setting)
        setting = Find(configParser_GetAccountConfigName(key, 0));
    if (!setting || setting->range.first == INT_MIN)
        return std::nullopt;
    return setting->range;
}

std::string configParser_GetAccountConfigName(const EtlText& key, int accountId)
{
    return std::string(key) + "#" + std::to_string(accountId);
}

int configParser_CleanPassword(const std::string& copyFolder, const std::string&)
{
    bool cleaned = true;
    for (const auto& [name, setting] : Settings())
        if (setting.secret && IsWritable(setting))
            cleaned &= EmptyKey(copyFolder, setting.file, setting.section, setting.iniKey);
    for (const auto& [file, attribute] : kSecretAttributes)
        cleaned &= Change(copyFolder + file,
                          [name = attribute](const std::string& text) { return WithEmpty(name, text); });
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(copyFolder, error))
        cleaned &= !entry.is_regular_file() || CleanFile(entry);
    return cleaned && !error;
}
