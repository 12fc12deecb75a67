#include "CallWaitingCode.h"
#include <utility>
#include "AccountManager.h"
#include "configParser.h"
#include "trace.h"

namespace NS_CU {

static bool IsCallWaitingOn() { return configParser_GetConfigInt("CallWaitingSwitch") != 0; }

bool CCallWaitingCode::ReadCodes()
{
    const bool newOn = m_vCodes.SetOnCode(configParser_GetConfigString("CallWaitingOnCode").c_str());
    const bool newOff = m_vCodes.SetOffCode(configParser_GetConfigString("CallWaitingOffCode").c_str());
    return newOn || newOff;
}

void CCallWaitingCode::OnConfigChange()
{
    const bool enabled = IsCallWaitingOn();
    const bool switched = std::exchange(m_bEnabled, enabled) != enabled;
    if (switched)
        m_vCodes.SetSendFlag(enabled);
    const bool changed = ReadCodes() || switched;
    app_log(MODULE_PHONEKIT, 6, "CallWaiting: Changed[%d], bEnabled[%d], NeedSendOnCode[%d], NeedSendOffCode[%d]\n",
            changed, enabled, m_vCodes.NeedSendOn(), m_vCodes.NeedSendOff());
    if (changed)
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
    const bool usable = account->IsAccountUsable();
    if (std::exchange(m_mapUsable[accountId], usable) || !usable)
        return;
    m_bEnabled = IsCallWaitingOn();
    ReadCodes();
    m_vCodes.SetSendFlag(m_bEnabled);
    Send(accountId);
}

void CCallWaitingCode::Send(int accountId)
{
    if (m_bEnabled)
        CFeatureCode::GetInstance()->SendOnCode(accountId, m_vCodes);
    else
        CFeatureCode::GetInstance()->SendOffCode(accountId, m_vCodes);
}

}
