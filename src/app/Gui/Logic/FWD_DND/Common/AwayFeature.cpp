#include "AwayFeature.h"
#include "SyncSend.h"
#include "configParser.h"
#include "lines.h"
#include "messages.h"
#include "trace.h"

constexpr uintptr_t kNoSipLine = 16;

static bool IsUsable(intptr_t state) { return state == LINE_REGISTERED || state == LINE_DEFAULT; }

void CAwayFeature::Init()
{
    ReloadConfig();
    m_starting = false;
}

bool CAwayFeature::ReloadConfig() { return ReloadAdvConfig() || ReloadFeatureConfig(); }

bool CAwayFeature::ReloadAdvConfig() { return Change(m_allowed, configParser_GetConfigInt(m_forbiddenKey) == 0); }
void CAwayFeature::SetEnabled(bool enabled) { Change(m_enabled, enabled); }

bool CAwayFeature::Change(bool& condition, bool holds)
{
    const bool wasActive = IsActive();
    condition = holds;
    if (IsActive() == wasActive)
        return false;
    if (IsActive())
        ReloadFeatureConfig();
    else
        Off(ALL_ACCOUNTS, false);
    return true;
}

void CAwayFeature::SendSyncStatus(int types, int account, bool force)
{
    if (m_starting)
        types &= ~SYNC_SEND_CODE;
    if (types)
        GetScope().SendSyncStatus(types, account, force);
}

void CAwayFeature::OnAccountMessage(const msgObject& msg)
{
    if (msg.id == DEFAULT_ACCOUNT_CHANGED)
        return OnDefaultAccountChanged();
    if (msg.wParam == kNoSipLine)
        return;
    const int account = static_cast<int>(msg.wParam);
    if (IsUsable(acc_GetState(account)) == IsUsable(msg.lParam))
        return;
    if (CFeatureCode::GetInstance()->IsSkipCodeSend(m_codes, account))
        app_log(MODULE_AWAY, 6, "Skip %s code sending on init. LineId[%d]\n",
                m_codes == CODE_SEND_DND ? "DND" : "FWD", account);
    else
        SendSyncStatus(SYNC_SEND_CODE, account, true);
}
