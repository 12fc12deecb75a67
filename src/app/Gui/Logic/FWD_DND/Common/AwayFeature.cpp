/*
 * Runs what the away features have in common: following the settings, switching rules off when the
 * feature becomes inactive, and telling servers and listeners. Changes to the conditions go
 * through Change, which acts only if the feature as a whole becomes active or inactive. Reports go
 * through SendSyncStatus to the current scope; feature codes are held back until Init has
 * finished.
 */
#include "AwayFeature.h"
#include "SyncSend.h"
#include "configParser.h"
#include "lines.h"
#include "messages.h"
#include "trace.h"

constexpr uintptr_t kNoSipLine = 16;

void CAwayFeature::Init()
{
    ReloadConfig();
    GetScope().RemoveSyncStatus(SYNC_SEND_CODE, ALL_ACCOUNTS);          // the servers know the state
    m_starting = false;
}

// If the first reload reports a change, the second is skipped; on becoming active, Change has
// already loaded the feature's settings.
bool CAwayFeature::ReloadConfig() { return ReloadAdvConfig() || ReloadFeatureConfig(); }

bool CAwayFeature::ReloadAdvConfig() { return Change(m_allowed, configParser_GetConfigInt(m_forbiddenKey) == 0); }
void CAwayFeature::SetEnabled(bool enabled) { Change(m_enabled, enabled); }

bool CAwayFeature::ReloadMode()
{
    const int mode = configParser_GetConfigInt(m_modeKey);
    if (mode == m_mode)
        return false;
    // The rules are switched off and reported before m_mode changes, while the old mode still
    // applies.
    GetScope().Off(ALL_ACCOUNTS, false);
    SendSyncStatus(SYNC_SEND_ALL, ALL_ACCOUNTS, false);
    m_mode = mode;
    return true;
}

bool CAwayFeature::Change(bool& condition, bool holds)
{
    const bool wasActive = IsActive();
    condition = holds;
    // Another condition may still keep the feature inactive; then the new value is stored and
    // nothing else happens.
    if (IsActive() == wasActive)
        return false;
    if (IsActive())
        ReloadFeatureConfig();
    else
        Off(ALL_ACCOUNTS, false);
    return true;
}

void CAwayFeature::ObeySettings(int kinds)
{
    if (!ReloadFeatureConfig())
        return;
    for (const int account : CAwayScope::AccountsOf(ALL_ACCOUNTS))
        GetScope().ApplyPhoneRules(account, kinds);
    OnDefaultAccountChanged();
    SendSyncStatus(SYNC_SEND_ALL, ALL_ACCOUNTS, false);
}

void CAwayFeature::SendSyncStatus(int types, int account, bool force)
{
    if (m_starting)
        types &= ~SYNC_SEND_CODE;
    else if (types & SYNC_SEND_CODE)            // a line that is down gets its codes when it registers
        CFeatureCode::GetInstance()->SetServerNotified(m_codes, account == ALL_ACCOUNTS ? -1 : account, false);
    if (types)
        GetScope().SendSyncStatus(types, account, force);
}

void CAwayFeature::OnAccountSettings(int account)
{
    GetScope().DiscardServerReport(account);
    OnDefaultAccountChanged();                  // this account may be the default one
}

void CAwayFeature::OnAccountMessage(const msgObject& msg)
{
    if (msg.id == DEFAULT_ACCOUNT_CHANGED)
        return OnDefaultAccountChanged();
    if (msg.wParam == kNoSipLine)
        return;
    const int account = static_cast<int>(msg.wParam);
    // Forced, because an earlier send has already cleared the pending mark, even if the line was
    // down then.
    if (CFeatureCode::GetInstance()->ShouldNotifyServer(m_codes, account))
        SendSyncStatus(SYNC_SEND_CODE, account, true);
}
