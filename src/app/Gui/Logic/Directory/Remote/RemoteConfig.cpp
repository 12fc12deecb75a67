#include "absent.h"

#include "RemoteConfig.h"

namespace NS_DIRECTORY {

bool CRemoteConfig::MyLoadDataFromConfigXml(const std::string& fileName)
{
    Absent(__func__);
    return {};
}

const CRemoteConfig::RemoteConfigItem* CRemoteConfig::MyGetRemoteConfigDataByIndex(int index) const
{
    Absent(__func__);
    return {};
}

std::string CRemoteConfig::GetConfiguredItemName(int index) const
{
    Absent(__func__);
    return {};
}

std::string CRemoteConfig::GetConfiguredItemUrl(int index) const
{
    Absent(__func__);
    return {};
}

bool CRemoteConfig::GetConfiguredList(std::list<std::string>* names) const
{
    Absent(__func__);
    return {};
}

bool CRemoteConfig::IsItemConfigured(int index) const
{
    Absent(__func__);
    return {};
}

bool CRemoteConfig::IsRemotePhoneBookConfigured() const
{
    Absent(__func__);
    return {};
}

bool CRemoteConfig::IsSearchContact(const std::string& url) const
{
    Absent(__func__);
    return {};
}

bool CRemoteConfig::IsSearchType(const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

std::string CRemoteConfig::GetFulUrl(const std::string& url) const
{
    Absent(__func__);
    return {};
}

void CRemoteConfig::RepalceUrl(std::string& url) const
{
    Absent(__func__);
}

std::string CRemoteConfig::MyAddSearchKey(const std::string& url, const std::string& key)
{
    Absent(__func__);
    return {};
}

}
