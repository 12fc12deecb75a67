#include "CallWaitingCode.h"
#include <utility>
#include "AccountManager.h"
#include "configParser.h"
#include "trace.h"

namespace NS_CU {

static bool IsCallWaitingOn() { return configParser_GetConfigInt("CallWaitingSwitch") != 0; }

CCallWaitingCode::CCallWaitingCode(CFeatureCode& server) : m_server(server), m_enabled(IsCallWaitingOn())
{
    ReadCodes();
    m_codes.CleanSendFlag();
}

bool CCallWaitingCode::ReadCodes()
{
    const bool newOn = m_codes.SetOnCode(configParser_GetConfigString("CallWaitingOnCode").c_str());
    const bool newOff = m_codes.SetOffCode(configParser_GetConfigString("CallWaitingOffCode").c_str());
    return newOn || newOff;
}

void CCallWaitingCode::OnConfigChange()
{
    const bool enabled = IsCallWaitingOn();
    const bool switched = std::exchange(m_enabled, enabled) != enabled;
    if (switched)
        m_codes.SetSendFlag(enabled);
    const bool changed = ReadCodes() || switched;
    app_log(MODULE_PHONEKIT, 6, "CallWaiting: Changed[%d], bEnabled[%d], NeedSendOnCode[%d], NeedSendOffCode[%d]\n",
            changed, enabled, m_codes.NeedSendOn(), m_codes.NeedSendOff());
    if (!changed)
        return;
    m_server.SetServerNotified(CODE_SEND_CALL_WAITING, -1, false);
    Send(-1);
}

void CCallWaitingCode::OnAccountStatus(int accountId, LINE_STATE old)
{
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    if (!account || account->IsSpecialAccount()) {
        app_log(MODULE_PHONEKIT, 6, "Forward config sync, but account(%d) is error!\n", accountId);
        return;
    }
    app_log(MODULE_PHONEKIT, 6, "Handle Account(%d) Status(%d-->%d). Send CallWaiting Code.\n", accountId, old,
            account->GetAccountState());
    if (!m_server.ShouldNotifyServer(CODE_SEND_CALL_WAITING, accountId))
        return;
    m_enabled = IsCallWaitingOn();
    ReadCodes();
    m_codes.SetSendFlag(m_enabled);
    Send(accountId);
}

void CCallWaitingCode::Send(int accountId)
{
    if (m_enabled)
        m_server.SendOnCode(accountId, m_codes);
    else
        m_server.SendOffCode(accountId, m_codes);
}

}
