#include "awaymode.h"
#include "Common/AwayBridge.h"
#include "DND/DNDMng.h"
#include "DssKeyTypes.h"
#include "Forward/FWDMng.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messages.h"

static CFWDMng& forwarding() { return *CFWDMng::GetInstance(); }
static CDNDMng& dnd() { return *CDNDMng::GetInstance(); }

static int OnAccountMessage(msgObject& msg)
{
    forwarding().OnAccountMessage(msg);
    dnd().OnAccountMessage(msg);
    return 0;
}

static int OnConfigChange(msgObject& msg)
{
    forwarding().OnConfigChange(msg);
    dnd().OnConfigChange(msg);
    return 0;
}

int fwd_dnd_Init()
{
    forwarding().Init();
    dnd().Init();
    static const CMessageHandlers messages{
        {DEFAULT_ACCOUNT_CHANGED, ACCOUNT_STATUS_CHANGED,  OnAccountMessage},
        {BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnConfigChange},
    };
    return 1;
}

static int AccountOf(int account) { return account == -1 ? NS_FD_EI::DefaultAccountID() : account; }

// Forwarding

int fwd_IsForwadActive() { return forwarding().IsForwardActive(); }
int fwd_IsCustomMode() { return configParser_GetConfigInt("ForwardMode") == 1; }
int fwd_IsForwardOn(int account, int type) { return forwarding().IsForwardOn(AccountOf(account), type); }
const FWDElem* fwd_GetFWDElemData(int account, ForwardType type)
{
    return forwarding().GetFWDElemData(AccountOf(account), type);
}

int fwd_GetCallForwardTarget(int account, int type, std::string& target)
{
    return forwarding().GetCallForwardTarget(account, type, target);
}
int fwd_ForwardIncomingCall(int account, int call, ForwardType type)
{
    return forwarding().ForwardIncomingCall(account, call, type);
}
int fwd_BeAllowForwardTo(const char* number) { return forwarding().BeAllowFwdTo(number); }

int fwd_OnProgrammableKeyPress() { return forwarding().ProcessFWDKeyPress(""); }
int fwd_OnDssKeyPress(DSSKEYINFO, const char* target) { return forwarding().ProcessFWDKeyPress(target); }
int fwd_IsDssKeyOn(const char* target) { return forwarding().IsKeyOn(target); }
int fwd_EnabledFWD() { return forwarding().EnabledFWD(), 1; }
int fwd_DisabledFWD() { return forwarding().DisabledFWD(), 1; }

int fwd_SyncForwardData(int account, ForwardType type, int on, const std::string& target, int ringCount)
{
    return forwarding().SyncForwardData(account, type, on != 0, target, ringCount);
}
int fwd_IsForwardSync(int account, ForwardType type) { return forwarding().IsForwardSync(account, type); }
int fwd_ResetSyncStatus(int account) { return forwarding().SetSyncStatus(account, FORWARD_ALL, false); }

int fwd_UpdateMultiFWD(int keyIndex, const char* target) { return forwarding().UpdateMultiFWD(keyIndex, target); }
int fwd_IsMultiFWDOn() { return forwarding().IsMultiFWDOn(); }
int fwd_MultiFWDOn(DSSKEYINFO, const char*) { return forwarding().IsMultiFWDOn(); }
void fwd_MultiFWDOff() {}

// Do-not-disturb

int dnd_IsDNDActive() { return dnd().IsDNDActive(); }
int dnd_IsCustomMode() { return configParser_GetConfigInt("DndMode") == 1; }
int dnd_IsDNDOn(int account) { return dnd().IsDNDOn(AccountOf(account)); }
int dnd_On(int account) { return dnd().On(account); }
int dnd_OnAll() { return dnd().OnAll(); }
int dnd_Off(int account) { return dnd().Off(account, true); }
int dnd_OffAll() { return dnd().OffAll(true); }

int dnd_OnProgrammableKeyPress() { return dnd().ProcessDNDKeyPress(); }
int dnd_OnDssKeyPress(int) { return dnd().ProcessDNDKeyPress(); }
int dnd_EnabledDND() { return dnd().EnabledDND(), 1; }
int dnd_DisabledDND() { return dnd().DisabledDND(), 1; }

int dnd_SyncDNDData(int account, int on) { return dnd().SyncDNDData(account, on != 0); }
int dnd_IsDNDSync(int account) { return dnd().IsDNDSync(account); }
int dnd_ResetSyncStatus(int account) { return dnd().SetSyncStatus(account, false); }
