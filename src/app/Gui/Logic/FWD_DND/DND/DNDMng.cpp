#include "DNDMng.h"
#include "Common/AwayBridge.h"
#include "Common/SyncSend.h"
#include "callcore.h"
#include "messages.h"
#include "phonekit.h"
#include "trace.h"

CDNDMng::CDNDMng() : CAwayFeature("DndForbidden", "DndMode", CODE_SEND_DND) {}

CDNDMng* CDNDMng::GetInstance()
{
    static auto* const instance = new CDNDMng;
    return instance;
}

CBaseDND& CDNDMng::GetDNDObject()
{
    return IsCustomMode() ? static_cast<CBaseDND&>(m_accounts) : m_global;
}

// Settings

bool CDNDMng::ReloadFeatureConfig()
{
    if (!IsActive())
        return false;
    const bool wasOn = IsDNDOn();
    const bool modeChanged = ReloadMode();
    GetDNDObject().ReloadConfig();
    OnDNDDataChanged(wasOn != IsDNDOn(), modeChanged, SYNC_SEND_ALL, ALL_ACCOUNTS);
    return true;
}

void CDNDMng::OnConfigChange(const msgObject& msg)
{
    if (msg.wParam == ST_ADVANCED)
        ReloadAdvConfig();
    else if (msg.wParam == ST_DND || msg.wParam == ST_CALLWAITING)
        ReloadFeatureConfig();
}

void CDNDMng::OnDefaultAccountChanged()
{
    app_log(MODULE_AWAY, 6, "DND: change current account: -> %d\n", NS_FD_EI::DefaultAccountID());
    OnDNDDataChanged(true, false, 0, ALL_ACCOUNTS);
}

// Switching

bool CDNDMng::IsDNDOn() { return IsDNDOn(NS_FD_EI::DefaultAccountID()); }

bool CDNDMng::IsDNDOn(int account)
{
    if (IsActive())
        return GetDNDObject().IsDNDOn(account);
    app_log(MODULE_AWAY, 6, "DND: forbidden !\n");
    return false;
}

bool CDNDMng::On(int account)
{
    if (!IsActive())
        return false;
    if (!GetDNDObject().Switch(account, true, true)) {
        app_log(MODULE_AWAY, 6, "DND: Fail to turn on DND !\n");
        return false;
    }
    OnDNDDataChanged(true, false, SYNC_SEND_ALL, AffectedAccounts(account));
    return true;
}

bool CDNDMng::Off(int account, bool save)
{
    if (!GetDNDObject().Off(account, save))
        return false;
    OnDNDDataChanged(true, false, SYNC_SEND_ALL, AffectedAccounts(account));
    return true;
}

int CDNDMng::ProcessDNDKeyPress()
{
    if (!IsActive()) {
        app_log(MODULE_AWAY, 6, "DND: DND is disabled !\n");
        return 0;
    }
    const bool wasOn = IsDNDOn();
    const int answer = GetDNDObject().ProcessDNDKeyPress();
    if (answer == 1)
        OnDNDDataChanged(wasOn != IsDNDOn(), false, SYNC_SEND_ALL,
                         AffectedAccounts(NS_FD_EI::DefaultAccountID()));
    return answer;
}

// The server's reports

bool CDNDMng::SyncDNDData(int account, bool on)
{
    if (!IsActive()) {
        app_log(MODULE_AWAY, 6, "DND: Sync DND Data [On=%d] when disabled !\n", on);
        if (on)                                 // tells the server the phone's own state
            SendSyncStatus(SYNC_SEND_SERVER, account, true);
        return false;
    }
    SetSyncStatus(account, on);
    const bool wasOn = IsDNDOn();
    if (!GetDNDObject().SyncDNDData(account, on))
        return false;
    GetDNDObject().RemoveSyncStatus(SYNC_SEND_SERVER | SYNC_SEND_CODE, account);
    OnDNDDataChanged(wasOn != IsDNDOn(), false, SYNC_SEND_URL, account);
    return true;
}

bool CDNDMng::SetSyncStatus(int account, bool on)
{
    if (!CAwayScope::IsAccount(account))
        return false;
    m_sync[account] = on;
    return true;
}

bool CDNDMng::IsDNDSync(int account) const { return account >= 0 && account < SIP_LINES && m_sync[account]; }

// What follows a change

void CDNDMng::OnDNDDataChanged(bool uiChanged, bool modeChanged, int types, int account)
{
    app_log(MODULE_AWAY, 6, "CDNDMng::OnDNDDataChanged([%d],[%d],[%d],[%d])\n", uiChanged, modeChanged, types, account);
    const bool shown = uiChanged && IsDNDOn();
    if (uiChanged)
        SetUiSatus(shown);
    if (!shown)
        talkLogic_RestartWaitPaging();          // paging calls that DND held back may start now
    NS_FD_EI::UpdateDNDLight();
    NS_FD_EI::UpdateStatusByDNDChanged(0, account == ALL_ACCOUNTS ? -1 : account);
    SendSyncStatus(types, account, modeChanged);
}

void CDNDMng::SetUiSatus(bool on)
{
    if (on)
        CommonUnits_AddStatus(STATUS_DND, "");
    else
        CommonUnits_RemoveStatus(STATUS_DND);
}
