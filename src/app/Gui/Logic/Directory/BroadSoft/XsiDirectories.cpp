#include "absent.h"

#include "XsiDirectories.h"

namespace NS_DIRECTORY {

bool CXsiDirectories::MyLoadDataFromConfig()
{
    Absent(__func__);
    return {};
}

void CXsiDirectories::SetLogin(NS_TA::CNetworkFileAction& action) const
{
    Absent(__func__);
}

BroadSoftConfigItem* CXsiDirectories::GetConfigDataByIndex(int index)
{
    Absent(__func__);
    return {};
}

void CXsiDirectories::SetConfigDataByIndex(int index, const BroadSoftConfigItem& item)
{
    Absent(__func__);
}

const BroadSoftConfigItem* CXsiDirectories::GetConfigDataByUrl(const std::string& url) const
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::IsItemConfigured(int index) const
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::IsItemConfigured(const std::string& url) const
{
    Absent(__func__);
    return {};
}

std::string CXsiDirectories::GetConfiguredItemName(int index, bool* nameFromConfig) const
{
    Absent(__func__);
    return {};
}

std::string CXsiDirectories::GetConfiguredItemNameInConfigured(int index) const
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::GetConfiguredList(std::list<std::string>* names) const
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::GetConfigureUrlList(std::list<std::string>* urls) const
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::IsBroadSoftPhoneBookConfigured() const
{
    Absent(__func__);
    return {};
}

int CXsiDirectories::GetCofigIndexByFullUrl(const std::string& url) const
{
    Absent(__func__);
    return {};
}

std::string CXsiDirectories::GetCofigUrl(const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::IsCustomContact(const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::IsPersonalV2(const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

void CXsiDirectories::MyInsertCustomConfig(const std::string& url, const std::string& names)
{
    Absent(__func__);
}

void CXsiDirectories::SetCustomList(const std::list<std::string>& names)
{
    Absent(__func__);
}

void CXsiDirectories::ClearCustomList(bool clearChosen)
{
    Absent(__func__);
}

void CXsiDirectories::ResetCustomListStatus()
{
    Absent(__func__);
}

bool CXsiDirectories::IsCommonDir(const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::IsPersonal(const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CXsiDirectories::IsV1_0(const std::string& url)
{
    Absent(__func__);
    return {};
}

void CXsiDirectories::FilterParameters(std::string& url)
{
    Absent(__func__);
}

void CXsiDirectories::AddUrlParameter(std::string& url, const std::string& name, const std::string& value,
                                      bool wildcard, bool caseSensitive)
{
    Absent(__func__);
}

void CXsiDirectories::SetSearchCriteriaModeOr(std::string& url, bool orMode)
{
    Absent(__func__);
}

}
