#include "XsiDirectories.h"

#include <algorithm>
#include "CommonAPI.h"
#include "FileAction.h"
#include "configParser.h"

namespace NS_DIRECTORY {

namespace {

constexpr char kCustom[] = "CustomContact";
constexpr size_t kDefaultChoiceCount = 5;       // custom directories shown until the user chooses some

constexpr struct {
    const char *enableKey, *path, *nameKey, *defaultName;
} kDirectories[] = {
    {"BsftGroup",            "Group",            "NetworkDirectoryGroupDisplayname",            "Group"},
    {"BsftEnterprise",       "Enterprise",       "NetworkDirectoryEnterpriseDisplayname",       "Enterprise"},
    {"BsftGroupCommon",      "GroupCommon",      "NetworkDirectoryGroupCommonDisplayname",      "G-Common"},
    {"BsftEnterpriseCommon", "EnterpriseCommon", "NetworkDirectoryEnterpriseCommonDisplayname", "E-Common"},
    {"BsftPersonal",         "Personal",         "NetworkDirectoryPersonalDisplayname",         "Personal"},
};

std::string AccountSetting(const char* key)
{
    return configParser_GetConfigString(configParser_GetAccountConfigName(key, 0).c_str());
}

std::list<std::string> Names(const std::string& text)
{
    std::list<std::string> names;
    CommonAPI_ParseStringBySeparator(text, ',', names);
    names.remove("");
    return names;
}

std::string Joined(const std::list<std::string>& names)
{
    std::string text;
    for (const std::string& name : names)
        text += (text.empty() ? "" : ",") + name;
    return text;
}

bool Has(const std::list<std::string>& names, const std::string& name)
{
    return std::find(names.begin(), names.end(), name) != names.end();
}

bool Contains(const std::string& text, const char* part)
{
    return CommonAPI_StringConvert(text, CONVERT_LOWER).find(part) != std::string::npos;
}

}

// From the settings

void CXsiDirectories::MyClearConfigVector()
{
    items.clear();
    baseUrl.clear();
}

void CXsiDirectories::AddDirectory(const std::string& name, const std::string& url, bool nameFromConfig)
{
    BroadSoftConfigItem item;
    item.displayName = name;
    item.url = url;
    item.nameFromConfig = nameFromConfig;
    items.push_back(item);
}

void CXsiDirectories::MyInsertCustomConfig(const std::string& url, const std::string& names)
{
    for (const std::string& name : Names(names))
        AddDirectory(name, url + "/" + CommonAPI_EscapeUrl(name), false);
}

bool CXsiDirectories::MyLoadDataFromConfig()
{
    MyClearConfigVector();
    if (configParser_GetConfigInt("BSFTActive") != 1)
        return false;
    const std::string host = AccountSetting("AccountBroadsoftXSIHostAddr"),
                      xsiPort = AccountSetting("AccountBroadsoftXSIPort"),
                      scheme = AccountSetting("AccountBroadsoftXSIServerType");
    xsiUser = AccountSetting("AccountBroadsoftXSIUserID");
    xsiPassword = AccountSetting("AccountBroadsoftXSIPassword");
    if (host.empty() || xsiUser.empty() || scheme.empty())
        return true;
    baseUrl = scheme + "://" + host + (xsiPort.empty() ? "" : ":" + xsiPort) + "/com.broadsoft.xsi-actions/v2.0/user/" +
              CommonAPI_EscapeUrl(xsiUser) + "/directories/";

    AddDirectory(kAll, kAll, false);
    for (const auto& [enableKey, path, nameKey, defaultName] : kDirectories) {
        const std::string name = configParser_GetConfigString(nameKey);
        if (configParser_GetConfigInt(enableKey) == 1)
            AddDirectory(name.empty() ? defaultName : name, baseUrl + path, !name.empty());
    }
    if (configParser_GetConfigInt("BsftCustom") == 1)
        MyInsertCustomConfig(baseUrl + kCustom, configParser_GetConfigString("BsftCustomListUse"));
    return true;
}

void CXsiDirectories::SetLogin(NS_TA::CNetworkFileAction& action) const
{
    action.SetUsername(xsiUser);
    action.SetPassword(xsiPassword);
}

const BroadSoftConfigItem* CXsiDirectories::Find(int index) const
{
    return index >= 0 && index < GetTotalConfigurableItemCount() ? &items[index] : nullptr;
}

BroadSoftConfigItem* CXsiDirectories::GetConfigDataByIndex(int index)
{
    return const_cast<BroadSoftConfigItem*>(Find(index));
}

void CXsiDirectories::SetConfigDataByIndex(int index, const BroadSoftConfigItem& item)
{
    BroadSoftConfigItem* stored = GetConfigDataByIndex(index);
    if (!stored)
        return;
    const std::string url = stored->url;
    const bool nameFromConfig = stored->nameFromConfig;
    *stored = item;
    stored->url = url;
    stored->nameFromConfig = nameFromConfig;
}

bool CXsiDirectories::IsItemConfigured(int index) const
{
    const BroadSoftConfigItem* item = Find(index);
    return item && !item->displayName.empty();
}

const BroadSoftConfigItem* CXsiDirectories::GetConfigDataByUrl(const std::string& url) const
{
    const auto found =
        std::find_if(items.begin(), items.end(), [&](const BroadSoftConfigItem& item) { return item.url == url; });
    return found == items.end() ? nullptr : &*found;
}

bool CXsiDirectories::IsItemConfigured(const std::string& url) const { return GetConfigDataByUrl(url) != nullptr; }

std::string CXsiDirectories::GetConfiguredItemName(int index, bool* nameFromConfig) const
{
    const BroadSoftConfigItem* item = Find(index);
    if (item && nameFromConfig)
        *nameFromConfig = item->nameFromConfig;
    return item ? item->displayName : "";
}

std::string CXsiDirectories::GetConfiguredItemNameInConfigured(int index) const
{
    for (const BroadSoftConfigItem& item : items)
        if (!item.displayName.empty() && index-- == 0)
            return item.displayName;
    return "";
}

bool CXsiDirectories::GetConfiguredList(std::list<std::string>* names) const
{
    if (!names)
        return false;
    for (const BroadSoftConfigItem& item : items)
        if (!item.displayName.empty())
            names->push_back(item.displayName);
    return true;
}

std::list<std::string> CXsiDirectories::GetConfigureUrlList() const
{
    std::list<std::string> urls;
    for (const BroadSoftConfigItem& item : items)
        if (item.url != kAll)
            urls.push_back(item.url);
    return urls;
}

bool CXsiDirectories::IsBroadSoftPhoneBookConfigured() const
{
    return configParser_GetConfigInt("BSFTActive") == 1 && !GetConfigureUrlList().empty();
}

int CXsiDirectories::GetCofigIndexByFullUrl(const std::string& url) const
{
    const BroadSoftConfigItem* item = GetConfigDataByUrl(url.substr(0, url.find('?')));
    return item ? static_cast<int>(item - items.data()) + 1 : -1;
}

// By click action

std::string CXsiDirectories::GetCofigUrl(const std::string& clickAction) const
{
    const BroadSoftConfigItem* item = Find(CommonAPI_ParseIdByClickAction(clickAction, "broadsoft_phonebook_x"));
    return item ? item->url : "";
}

bool CXsiDirectories::IsCustomContact(const std::string& clickAction) const
{
    return GetCofigUrl(clickAction).find(kCustom) != std::string::npos;
}

bool CXsiDirectories::IsPersonalV2(const std::string& clickAction) const
{
    const std::string url = GetCofigUrl(clickAction);
    return IsPersonal(url) && !IsV1_0(url);
}

// Custom directories

bool CXsiDirectories::IsCustomListWanted() const
{
    return !baseUrl.empty() && configParser_GetConfigInt("BsftCustom") == 1 &&
           (configParser_GetConfigString("BsftCustomListUse").empty() ||
            configParser_GetConfigString("BsftCustomListAll").empty());
}

// Drops chosen directories that the server no longer has.
void CXsiDirectories::SetCustomList(const std::list<std::string>& names)
{
    std::list<std::string> all = names, chosen = Names(configParser_GetConfigString("BsftCustomListUse"));
    all.remove_if([](const std::string& name) { return name.find(',') != std::string::npos; });
    const bool isFirst = chosen.empty();
    chosen.remove_if([&](const std::string& name) { return !Has(all, name); });
    if (isFirst)
        chosen.assign(all.begin(), std::next(all.begin(), std::min(all.size(), kDefaultChoiceCount)));
    configParser_SetConfigString("BsftCustomListAll", Joined(all).c_str());
    configParser_SetConfigString("BsftCustomListUse", Joined(chosen).c_str());
}

void CXsiDirectories::ClearCustomList(bool clearChosen)
{
    if (clearChosen)
        configParser_SetConfigString("BsftCustomListUse", "");
    configParser_SetConfigString("BsftCustomListAll", "");
}

void CXsiDirectories::ResetCustomListStatus() { SetCustomListStatus(CUSTOM_LIST_UNKNOWN); }

void CXsiDirectories::SetCustomListStatus(CustomListStatus status, const char* failReason)
{
    configParser_SetConfigString("BsftCustomListFailReason", failReason);
    configParser_SetConfigInt("BsftCustomListStatus", status);
}

// URLs

bool CXsiDirectories::IsCommonDir(const std::string& url)
{
    return Contains(url, "/directories/groupcommon") || Contains(url, "/directories/enterprisecommon");
}

bool CXsiDirectories::IsPersonal(const std::string& url) { return Contains(url, "/directories/personal"); }
bool CXsiDirectories::IsV1_0(const std::string& url) { return Contains(url, "/v1.0/"); }

void CXsiDirectories::FilterParameters(std::string& url)
{
    const size_t start = url.find("?start=");
    url.resize(std::min(start != std::string::npos ? start : url.find("&start="), url.size()));
}

void CXsiDirectories::SetSearchCriteriaModeOr(std::string& url, bool orMode)
{
    if (orMode)
        AddUrlParameter(url, "searchCriteriaModeOr", "True", false, true);
}

void CXsiDirectories::AddUrlParameter(std::string& url, const std::string& name, const std::string& value,
                                      bool wildcard, bool caseSensitive)
{
    const char* const any = wildcard ? "*" : "";
    url += (url.find('?') == std::string::npos ? "?" : "&") + name + "=" + any + CommonAPI_EscapeUrl(value) + any +
           (caseSensitive ? "" : "/i");
}

}
