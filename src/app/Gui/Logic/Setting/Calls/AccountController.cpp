/*
 * Reads and writes the settings of one account, whose id comes from the page's click action. Two
 * tables pair the fields of the record with their configuration keys, so that reading and writing
 * run over the same rows; the two SIP servers are handled apart from them. Writing notes whether
 * anything changed and announces it once at the end.
 */
#include "AccountController.h"
#include "CommonAPI.h"
#include "LineServers.h"
#include "SettingAccess.h"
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
// A table of its own, as a pointer to a bool member has another type than one to a string. A new
// switch needs only a row here to be both read and written.
static constexpr struct { bool AccountDetailData::*field; const char* key; } kSwitches[] = {
    {&AccountDetailData::enabled,    "AccountEnable"},
    {&AccountDetailData::outboundOn, "AccountOutboundSwitch"},
    {&AccountDetailData::stunOn,     "AccountStunSwitch"},
    {&AccountDetailData::autoAnswer, "AccountAutoAnswerSwitch"},
};

bool CAccountController::GetAccountByClickAction(AccountDetailData* data, const std::string& action) const
{
    // An id of -1 means that the action names no account; the record is then left untouched.
    const int id = CommonAPI_ParseIdByClickAction(action, "account_x");
    if (!data || id == -1)
        return false;
    for (const auto& text : kTexts)
        data->*text.field = ReadText(KeyOf(text.key, id));
    const LineServers servers = ServersOf(id);
    data->sipServer1 = servers.first.host;
    data->sipServer2 = servers.second.host;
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
    // Write stands before the || so that it runs for each field. The other way round, the first
    // change would keep all later fields from being stored.
    for (const auto& text : kTexts)
        changed = Write(KeyOf(text.key, id), data.*text.field) || changed;
    changed = StoreServers(id, data.sipServer1, data.sipServer2) || changed;
    for (const auto& each : kSwitches)
        changed = Write(KeyOf(each.key, id), data.*each.field) || changed;
    // Sent after the last field, so that listeners find the complete account, and not at all if
    // nothing changed.
    if (changed)
        msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, id);
}

}
