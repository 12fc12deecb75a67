#include "FWDMng.h"
#include "Common/AwayBridge.h"
#include "SettingRules.h"
#include "callcore.h"
#include "configParser.h"
#include "keypanel.h"
#include "messages.h"
#include "phonekit.h"
#include "trace.h"

CFWDMng::CFWDMng() : CAwayFeature("ForwardForbidden", "ForwardMode", CODE_SEND_FORWARD) {}

CFWDMng* CFWDMng::GetInstance()
{
    static auto* const instance = new CFWDMng;
    return instance;
}

CBaseFWD& CFWDMng::GetFWDObject()
{
    return IsCustomMode() ? static_cast<CBaseFWD&>(m_accounts) : m_global;
}

// Settings

bool CFWDMng::ReloadFeatureConfig()
{
    if (!IsActive()) {
        app_log(MODULE_AWAY, 6, "FWD: Forward is not active !\n");
        return false;
    }
    const bool modeChanged = ReloadMode();
    GetFWDObject().ReloadConfig();
    OnFWDDataChanged(modeChanged, SYNC_SEND_ALL);
    return true;
}

void CFWDMng::OnConfigChange(const msgObject& msg)
{
    app_log(MODULE_AWAY, 6, "CFWDMng::OnConfigChange(Msg[%x] wparam[%d] lparam[%d]\n", msg.id,
            static_cast<int>(msg.wParam), static_cast<int>(msg.lParam));
    if (msg.wParam == ST_ADVANCED) {
        ReloadAdvConfig();
    } else if (msg.wParam == ST_FORWARD && IsActive()) {
        ReloadFeatureConfig();
        dsskey_UpdateFWDLight();
    }
}

void CFWDMng::OnDefaultAccountChanged()
{
    app_log(MODULE_AWAY, 6, "FWD: change current account to [%d]\n", NS_FD_EI::DefaultAccountID());
    OnFWDDataChanged(false, 0);
}

// Where calls go

bool CFWDMng::IsForwardOn() { return IsForwardOn(NS_FD_EI::DefaultAccountID(), FORWARD_ANY); }

bool CFWDMng::IsForwardOn(int account, int type)
{
    return IsActive() && (GetFWDObject().GetForwardType(account) & (type == FORWARD_ANY ? FORWARD_ALL : type)) != 0;
}

const FWDElem* CFWDMng::GetFWDElemData(int account, ForwardType type)
{
    return GetFWDObject().GetFWDELemData(account, type);
}

bool CFWDMng::GetCallForwardTarget(int account, int type, std::string& target)
{
    const auto kind = static_cast<ForwardType>(type);
    if (!CFWDData::IsValidFWDType(type) || !IsForwardOn(account, type) || IsForwardSync(account, kind))
        return false;
    target = *GetFWDObject().GetForwardTarget(account, kind);
    return BeAllowFwdTo(target.c_str());        // the server may have reported a forbidden target
}

bool CFWDMng::ForwardIncomingCall(int account, int call, ForwardType type)
{
    std::string target;
    if (!GetCallForwardTarget(account, type, target))
        return false;
    NS_FD_EI::RequestForward(account, call, target.c_str());
    NS_FD_EI::SetFwdTarget(target.c_str());
    NS_FD_EI::SetStatus(STATUS_FORWARDED_CALL, 1);
    return true;
}

bool CFWDMng::BeAllowFwdTo(const char* number) const
{
    if (!number || MayForwardTo(number))
        return true;
    app_log(MODULE_AWAY, 6, "no allow fwd to:%s\n", number);
    return false;
}

// Changes

bool CFWDMng::Off(int account, bool save)
{
    if (!GetFWDObject().Off(account, save))
        return false;
    OnFWDDataChanged(false, SYNC_SEND_ALL);
    return true;
}

int CFWDMng::ProcessFWDKeyPress()
{
    if (!IsActive()) {
        app_log(MODULE_AWAY, 6, "FWD: FWD is disabled !\n");
        return 0;
    }
    if (configParser_GetConfigInt("EnableAlwaysSetFWD") != 0 && !talkLogic_SessionExist(false))
        return 1;
    const bool wasOn = IsForwardOn();
    const int answer = GetFWDObject().ProcessFWDKeyPress();
    const int result = wasOn ? 1 : answer;
    app_log(MODULE_AWAY, 6, "FWD: Key Process Return: %d\n", result);
    if (result == 1)
        OnFWDDataChanged(false, SYNC_SEND_ALL);
    return result;
}

bool CFWDMng::SyncForwardData(int account, int type, bool on, const std::string& target, int ringCount, bool byServer)
{
    if (!IsActive()) {
        app_log(MODULE_AWAY, 6, "FWD: Sync Forward Data [TYPE=%d, ON=%d] On FWD Disabled !\n", type, on);
        if (on)                                 // tells the server the phone's own state
            SendSyncStatus(SYNC_SEND_SERVER, account, true);
        return false;
    }
    const int concerned = byServer || IsCustomMode() ? account : ALL_ACCOUNTS;
    for (const int each : CAwayScope::AccountsOf(concerned))
        SetSyncStatus(each, type, on && byServer);
    CBaseFWD& scope = GetFWDObject();
    if (!scope.SyncForwardData(concerned, static_cast<ForwardType>(type), on, target, ringCount, byServer))
        return false;
    if (byServer)
        scope.RemoveSyncStatus(SYNC_SEND_SERVER | SYNC_SEND_CODE, account);
    OnFWDDataChanged(false, SYNC_SEND_URL);
    return true;
}

bool CFWDMng::SetSyncStatus(int account, int type, bool on)
{
    if (!CAwayScope::IsAccount(account))
        return false;
    FWDSyncStat& sync = m_sync[account];
    if (type & FORWARD_ALWAYS)
        sync.always = on;
    if (type & FORWARD_BUSY)
        sync.busy = on;
    if (type & FORWARD_NO_ANSWER)
        sync.noAnswer = on;
    app_log(MODULE_AWAY, 6, "FWD: Sync Status-- account:%d CFA:%d CFB:%d CFNA:%d\n", account, sync.always, sync.busy,
            sync.noAnswer);
    return true;
}

bool CFWDMng::IsForwardSync(int account, ForwardType type) const
{
    if (account < 0 || account >= SIP_LINES)
        return false;
    const FWDSyncStat& sync = m_sync[account];
    switch (type) {
        case FORWARD_ALWAYS: return sync.always;
        case FORWARD_BUSY: return sync.busy;
        case FORWARD_NO_ANSWER: return sync.noAnswer;
        default: return false;
    }
}

void CFWDMng::OnFWDDataChanged(bool modeChanged, int types)
{
    app_log(MODULE_AWAY, 6, "CFWDMng::OnFWDDataChanged([%d],[%d])\n", modeChanged, types);
    SetUiSatus(IsForwardOn());
    NS_FD_EI::UpdateDSSKeyStatusByFWDChanged();
    NS_FD_EI::UpDateDSSKeyCustomFWDLight();
    SendSyncStatus(types, ALL_ACCOUNTS, modeChanged);
}

void CFWDMng::SetUiSatus(bool on)
{
    if (on)
        CommonUnits_AddStatus(STATUS_FORWARD, "");
    else
        CommonUnits_RemoveStatus(STATUS_FORWARD);
}
