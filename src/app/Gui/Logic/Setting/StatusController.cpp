#include "StatusController.h"
#include "AccountManager.h"
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "SettingAccess.h"
#include "messages.h"

namespace NS_SETTING {

std::string CStatusModel::GetModel() const
{
    const std::string model = CommonAPI_TrimWhitespaceFromString(ReadText("ProductName"), TRIM_BOTH);
    return model.empty() ? dev_get_hardware_type() : model;
}
std::string CStatusModel::GetHardWare() const { return str_dev_get_hardware_version(); }
std::string CStatusModel::GetFirmware() const { return ReadText("PhoneFirmware"); }

std::string CStatusModel::GetProductId() const
{
    std::string id = ReadText("PhoneProductId");
    for (const char* part : {"-", ":", " ", "CST"})
        id = CommonAPI_TranslateString(id, part, "");
    return id;
}

void CStatusModel::SetModel(const std::string& model)
{
    Write("ProductName", model);
    Tell(SETTING_MSG_MODEL, model);
}

void CStatusModel::SetProductId(const std::string& id)
{
    Write("PhoneProductId", id);
    Tell(SETTING_MSG_PRODUCT_ID, id);
}

bool CStatusController::GetPhoneStatusData(PhoneStatusData* data) const
{
    return Fill(data, {m_model.GetModel(), m_model.GetHardWare(), m_model.GetFirmware(), m_model.GetProductId(),
                       std::string(netGetMACText('-'))});
}

bool CStatusController::GetPhoneNetworkStatus(PhoneNetworkStatusData* data) const
{
    constexpr int kOnlyIPv6 = 1;
    return netGetNetworkMode() == kOnlyIPv6 ? GetPhoneIPv6NetworkStatus(data) : GetPhoneIPv4NetworkStatus(data);
}

static std::string Query(bool (*get)(EtlText&))
{
    EtlText text;
    return get(text) ? std::string(text) : "";
}

bool CStatusController::GetPhoneIPv4NetworkStatus(PhoneNetworkStatusData* data) const
{
    const int type = netGetNetworkType();
    return Fill(data,
                {type >= 0 && type <= 2 ? type : -1, Query(netGetLocalIPv4), Query(netGetWanNetmaskIPv4),
                 Query(netGetWanGatewayIPv4), Query(netGetWanPrimaryDNSIPv4), Query(netGetWanSecondaryDNSIPv4), ""});
}

bool CStatusController::GetPhoneIPv6NetworkStatus(PhoneNetworkStatusData* data) const
{
    const int type = netGetIPv6Type();
    const std::string prefix = Query(netGetWanPrefixIPv6);
    const auto withPrefix = [&](const std::string& address) { return address.empty() ? "" : address + "/" + prefix; };
    return Fill(data, {type == 0 ? 0 : type == 1 ? 2 : -1,
                       withPrefix(Query(netGetLocalIPv6)), Query(netGetWanNetmaskIPv6),
                       withPrefix(Query(netGetWanGatewayIPv6)), Query(netGetWanPrimaryDNSIPv6),
                       Query(netGetWanSecondaryDNSIPv6), prefix});
}

bool CStatusController::GetPhoneAccountStatus(AccountStatusListData* list) const
{
    if (!list)
        return false;
    std::list<CAccount> accounts;
    CAccountManager::GetInstance()->GetAccountList(accounts, true);
    for (const CAccount& account : accounts)
        list->push_back({account.GetDisplayName(), account.GetAccountState()});
    return true;
}

}
