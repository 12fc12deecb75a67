/*
 * Holds what the phone knows of one line: its id, its server, its state and the last failure.
 * LoadAccountFromConfig fills it and must come first, as the other methods use the id and server
 * name it sets. From then on LineStateChange takes in new states: it sends the action URL, stores
 * the state through SetAccountState, which notifies the application of a real change, and then
 * keeps the reason of a failure. A line that is not enabled refuses new states.
 */
#include "Account.h"
#include <cstdio>
#include <pugixml.hpp>
#include "ActionUR.h"
#include "CallCenter.h"
#include "CommonAPI.h"
#include "LineServers.h"
#include "awaymode.h"
#include "configParser.h"
#include "etlFile.h"
#include "etlMsgHandler.h"
#include "trace.h"

constexpr size_t kMaxFailInfo = 255;

bool CAccount::LoadAccountFromConfig(const char* path, int id)
{
    // Comes before the check of path, since the PSTN line needs no file.
    if (id == PSTN_ACCOUNT)
        return LoadAccountFromPSTN();
    // A negative id is read from the file name: "/x/sipAccount3.cfg" gives 3. An id from 0 on is
    // taken as it is, whatever the name says.
    if (!path || (id < 0 && sscanf(pathGetFileNamePos(path), "sipAccount%d.cfg", &id) != 1))
        return false;
    m_configPath = path;
    m_accountId = id;
    m_threadName = "app_sipClient" + std::to_string(id);
    // A direct IP line counts as registered from the start. The state is set directly here, so
    // loading sends no ACCOUNT_STATUS_CHANGED.
    m_state = IsDirectIPAccount() ? LINE_REGISTERED : LINE_UNREGISTERED;
    m_serverName = ServersOf(id).Main().host;
    // Needs the server name from the line above.
    m_mailbox = GetUserName() + "@" + m_serverName;
    m_serverType = Number("AccountSIPServerType");
    if (m_serverType == 2 && configParser_GetConfigInt("BSFTActive") == 1 && (GetACDSwitch() || GetHotelingSwitch()))
        ACD_Sync_On();
    // Overrides the state chosen above, also that of a direct IP line.
    if (!IsAccountEnable())
        m_state = LINE_DISABLED;
    else if (configParser_GetConfigInt("CorrectAccount") != 0 && Text("AccountUserName").empty())
        CorrectAccount();
    return true;
}

// A line without a user name cannot register: it is switched off for good.
void CAccount::CorrectAccount()
{
    // The others are told only if the setting was written; the line is disabled here in either
    // case.
    if (configParser_SetConfigInt(Key("AccountEnable"), 0))
        msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, m_accountId);
    m_state = LINE_DISABLED;
}

bool CAccount::LoadAccountFromPSTN()
{
    m_pstn = true;
    // Must be set before SetAccountState, whose notification carries the id.
    m_accountId = PSTN_ACCOUNT;
    SetAccountState(LINE_REGISTERED);
    m_threadName = "app_PSTN";
    m_serverName = "PSTN";
    return true;
}

void CAccount::SetServerName(const char* name)
{
    // A null name keeps the old one.
    if (name)
        m_serverName = name;
}

void CAccount::SetAccountState(LINE_STATE state)
{
    // Setting the same state again notifies nobody.
    if (state == m_state)
        return;
    const LINE_STATE old = m_state;
    m_state = state;
    NotifyAccountStatusChanged(old);
}

void CAccount::NotifyAccountStatusChanged(LINE_STATE old) const
{
    if (IsSpecialAccount())
        return;
    app_log(MODULE_LINES, 6, "EtlMsgHandler_NotifyApp ACCOUNT_STATUS_CHANGED(%d, %d, %d)!\n", m_accountId, old,
            m_state);
    // Carries only the id and the old state; m_state already holds the new one by now.
    EtlMsgHandler_NotifyApp(true, ACCOUNT_STATUS_CHANGED, m_accountId, old);
}

// Returns false and leaves the state alone if the line is not enabled; the only effect then is the
// log-off URL for LINE_DISABLED. An enabled line sends no URL for LINE_DISABLED but does take the
// state.
bool CAccount::LineStateChange(LINE_STATE state, const std::string& data)
{
    if (!IsAccountEnable()) {
        if (state == LINE_DISABLED)
            SendActionURL(state);
        return false;
    }
    // Has to come before SetAccountState, because both this test and SendActionURL compare with
    // the old state.
    if (m_state != state && state != LINE_DISABLED)
        SendActionURL(state);
    // Reset even if the state is the same as before, unlike the notification.
    m_syncSubscribed = false;
    dnd_ResetSyncStatus(m_accountId);
    fwd_ResetSyncStatus(m_accountId);
    SetAccountState(state);
    SetFailure(data);
    return true;
}

// <info failid="403" failreason="Forbidden"/>, or nothing.
void CAccount::SetFailure(const std::string& data)
{
    pugi::xml_document document;
    // Empty or unreadable data gives an empty node, whose attributes read as 0 and "". So a change
    // without data clears the failure of the one before.
    document.load_buffer(data.data(), data.size());
    const pugi::xml_node info = document.child("info");
    m_failId = info.attribute("failid").as_int();
    m_failInfo = CommonAPI_CutText(info.attribute("failreason").value(), kMaxFailInfo);
    if (!data.empty())
        app_log(MODULE_LINES, m_failId ? 3 : 6, "Account Id: %d, Fail Id: %d, Fail Info: %s\n", m_accountId, m_failId,
                m_failInfo.c_str());
}

// Expects m_state to be still the old state. From LINE_UNREGISTERED to LINE_REGISTERED it sends
// the log-on URL, from LINE_DEFAULT it does not. States without a branch here send nothing.
void CAccount::SendActionURL(LINE_STATE state) const
{
    ActionUrlData data;
    data.activeUrl = "sip:" + GetUserName() + "@" + m_serverName;
    data.activeUser = GetUserName();
    data.activeHost = m_serverName;
    app_log(MODULE_LINES, 6, "CAccount::SendActionURL[%d][%d][%d]\n", m_accountId, m_state, state);
    if (state == LINE_REGISTERED && m_state != LINE_DEFAULT)
        ActionUR_SendUrlAndData(AU_LOG_ON, data);
    else if (state == LINE_FAILED)
        ActionUR_SendUrlAndData(AU_REGISTER_FAILED, data);
    else if (state == LINE_DISABLED)
        ActionUR_SendUrlAndData(AU_LOG_OFF, data);
}

void CAccount::PrintAccoutInfo() const
{
    app_log(MODULE_LINES, 6, "$$$$$$$$PrintAccoutInfo$$$$$$$$\n");
    app_log(MODULE_LINES, 6, "Account ID[%d]\n", m_accountId);
    app_log(MODULE_LINES, 6, "Account State[%d]\n", m_state);
    app_log(MODULE_LINES, 6, "DTMF Type[%d]\n", GetDTMFType());
    app_log(MODULE_LINES, 6, "Account Name[%s]\n", GetUserName().c_str());
    app_log(MODULE_LINES, 6, "Server Name[%s]\n", m_serverName.c_str());
    app_log(MODULE_LINES, 6, "Display Name[%s]\n", GetDisplayName().c_str());
    app_log(MODULE_LINES, 6, "Fail Id[%d], Fail Info[%s]\n", m_failId, m_failInfo.c_str());
    app_log(MODULE_LINES, 6, "Voice Mail Number[%s], OldCount[%d], NewCount[%d]\n", GetVoiceMailNumber().c_str(),
            m_read, m_unread);
    app_log(MODULE_LINES, 6, "Direct IP[%d]\n", IsDirectIPAccount());
    app_log(MODULE_LINES, 6, "Auto Answer[%d], Auto Answer Time[%d]\n", IsAutoAnswerEnable(), GetAutoAnswerTime());
    app_log(MODULE_LINES, 6, "Open Local Video[%d]\n", IsOpenLocalVideo());
    app_log(MODULE_LINES, 6, "Account Ring File[%s]\n", GetRingFile().c_str());
    app_log(MODULE_LINES, 6, "$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$\n");
}
