#include "AccountController.h"
#include "CommonAPI.h"
#include "SettingAccess.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "messages.h"

namespace NS_SETTING {

// The plain fields of the record and their keys, in the order in which they are written
static constexpr struct { std::string AccountDetailData::*field; const char* key; } kTexts[] = {
    {&AccountDetailData::label,         "AccountLabel"},
    {&AccountDetailData::displayName,   "AccountDisplayName"},
    {&AccountDetailData::registerName,  "AccountRegisterName"},
    {&AccountDetailData::userName,      "AccountUserName"},
    {&AccountDetailData::password,      "AccountPassword"},
    {&AccountDetailData::outboundProxy, "AccountOutboundProxy"},
    {&AccountDetailData::stunServer,    "AccountStunServerHost"},
};
static constexpr struct { bool AccountDetailData::*field; const char* key; } kSwitches[] = {
    {&AccountDetailData::enabled,    "AccountEnable"},
    {&AccountDetailData::outboundOn, "AccountOutboundSwitch"},
    {&AccountDetailData::stunOn,     "AccountStunSwitch"},
    {&AccountDetailData::autoAnswer, "AccountAutoAnswerSwitch"},
};
// Two servers stand in sections of the account's file that have no key.
static constexpr struct { std::string AccountDetailData::*field; const char* section; } kServers[] = {
    {&AccountDetailData::sipServer1, "sipserver1"},
    {&AccountDetailData::sipServer2, "sipserver2"},
};

static std::string FileOf(int id) { return CommonAPI_FormatString("%s%d.cfg", "/config/user/voip/sipAccount", id); }

bool CAccountController::GetAccountByClickAction(AccountDetailData* data, const std::string& action) const
{
    const int id = CommonAPI_ParseIdByClickAction(action, "account_x");
    if (!data || id == -1)
        return false;
    for (const auto& text : kTexts)
        data->*text.field = ReadText(KeyOf(text.key, id));
    for (const auto& server : kServers)
        data->*server.field = std::string(etlGetRegistryString(FileOf(id).c_str(), server.section, "server", ""));
    if (data->sipServer1.empty() && data->sipServer2.empty())
        data->sipServer1 = ReadText(KeyOf("AccountSIPServerHost", id));
    for (const auto& each : kSwitches)
        data->*each.field = ReadSwitch(KeyOf(each.key, id));
    return true;
}

void CAccountController::SetAccountByClickAction(const std::string& action, const AccountDetailData& data)
{
    const int id = CommonAPI_ParseIdByClickAction(action, "account_x");
    if (id == -1)
        return;
    bool changed = false;
    for (const auto& text : kTexts)
        changed = Write(KeyOf(text.key, id), data.*text.field) || changed;
    for (const auto& server : kServers)
        changed =
            etlSetRegistryString(FileOf(id).c_str(), server.section, "server", (data.*server.field).c_str()) || changed;
    for (const auto& each : kSwitches)
        changed = Write(KeyOf(each.key, id), data.*each.field) || changed;
    if (changed)
        msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, id);
}

}
