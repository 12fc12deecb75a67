#include "RemoteConfig.h"

#include <algorithm>
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "RemotePhonebooks.h"
#include "StatusController.h"
#include "StoredList.h"
#include "etlFile.h"
#include "trace.h"

namespace NS_DIRECTORY {

constexpr char kSearchPage[] = "search.php";

bool CRemoteConfig::MyCreateConfigure(const std::string& path) const
{
    return ChangeList(ListAt(kRemoteBookList, path), [](pugi::xml_node) {}) != LIST_NOT_WRITTEN;
}

static CRemoteConfig::RemoteConfigItem ItemOf(pugi::xml_node node)
{
    CRemoteConfig::RemoteConfigItem item;
    item.name = node.attribute(kRemoteBookName).value();
    item.url = node.attribute(kRemoteBookUrl).value();
    const size_t search = item.url.find(kSearchPage);
    if (search == std::string::npos)
        return item;
    item.isSearch = true;
    item.fullUrl = item.url;
    item.url.resize(search + sizeof kSearchPage - 1);
    return item;
}

bool CRemoteConfig::MyPreLoadConfigure(const std::string& path) const
{
    return pathFileExist(path.c_str()) || MyCreateConfigure(path);
}

void CRemoteConfig::MyClearConfigVector() { m_items.assign(kRemoteBooks, RemoteConfigItem()); }

bool CRemoteConfig::MyLoadDataFromConfigXml(const std::string& fileName)
{
    const std::string path = "/config/data/" + fileName;
    MyClearConfigVector();
    if (!MyPreLoadConfigure(path)) {
        app_log(MODULE_CONTACTS, 4, "%s cannot be written\n", path.c_str());
        return false;
    }
    const LoadedList list = LoadList(ListAt(kRemoteBookList, path));
    m_displayName = list.entries.attribute("display_name").value();
    int place = 0;
    for (const pugi::xml_node& node : list.entries.children("item")) {
        if (place == kRemoteBooks)
            break;
        RemoteConfigItem item = ItemOf(node);
        if (FindSearch(item.url))               // the same server script as an earlier phonebook: needs the full URL
            item.url = item.fullUrl;
        m_items[place++] = std::move(item);
    }
    return true;
}

const CRemoteConfig::RemoteConfigItem* CRemoteConfig::MyGetRemoteConfigDataByIndex(int index) const
{
    return index >= 0 && index < GetTotalConfigurableItemCount() ? &m_items[index] : nullptr;
}

std::string CRemoteConfig::GetConfiguredItemName(int index) const
{
    const RemoteConfigItem* item = MyGetRemoteConfigDataByIndex(index);
    return item ? item->name : "";
}

std::string CRemoteConfig::GetConfiguredItemUrl(int index) const
{
    const RemoteConfigItem* item = MyGetRemoteConfigDataByIndex(index);
    return item ? item->url : "";
}

bool CRemoteConfig::GetConfiguredList(std::list<std::string>* names) const
{
    if (!names)
        return false;
    for (const RemoteConfigItem& item : m_items)
        if (!item.name.empty())
            names->push_back(item.name);
    return true;
}

bool CRemoteConfig::IsItemConfigured(int index) const
{
    const RemoteConfigItem* item = MyGetRemoteConfigDataByIndex(index);
    return item && !(item->name.empty() && item->url.empty());
}

bool CRemoteConfig::IsRemotePhoneBookConfigured() const
{
    return std::any_of(m_items.begin(), m_items.end(),
                       [](const RemoteConfigItem& item) { return !(item.name.empty() && item.url.empty()); });
}

// Phonebooks that answer searches

const CRemoteConfig::RemoteConfigItem* CRemoteConfig::FindSearch(const std::string& url) const
{
    const auto found = std::find_if(m_items.begin(), m_items.end(), [&](const RemoteConfigItem& item) {
        return item.isSearch && item.url == url;
    });
    return found == m_items.end() ? nullptr : &*found;
}

bool CRemoteConfig::IsSearchType(const std::string& clickAction) const
{
    const RemoteConfigItem* item = MyGetRemoteConfigDataByClickAction(clickAction);
    return item && item->isSearch;
}

const CRemoteConfig::RemoteConfigItem*
CRemoteConfig::MyGetRemoteConfigDataByClickAction(const std::string& clickAction) const
{
    return MyGetRemoteConfigDataByIndex(CommonAPI_ParseIdByClickAction(clickAction, "remote_phonebook_x"));
}

std::string CRemoteConfig::GetFulUrl(const std::string& url) const
{
    const RemoteConfigItem* item = FindSearch(url);
    return item ? item->fullUrl : url;
}

void CRemoteConfig::RepalceUrl(std::string& url) const
{
    EtlText ip;
    PhoneStatusData phone;
    netGetWanIP(ip);
    NS_SETTING::CStatusController::GetInstance()->GetPhoneStatusData(&phone);
    const std::pair<const char*, std::string> tokens[] = {
        {"#IP", std::string(ip)}, {"#MAC", phone.mac}, {"#SEARCH", CommonAPI_EscapeUrl(m_searchKey)}};
    url = GetFulUrl(url);
    for (const auto& [token, value] : tokens)
        url = CommonAPI_TranslateString(url, token, value);
}

}
