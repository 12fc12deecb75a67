#include "awaymode.h"
#include "Common/AwayBridge.h"
#include "DND/DNDMng.h"
#include "DssKeyTypes.h"
#include "Forward/FWDMng.h"
#include "TalkScreenData.h"
#include "TalkUI.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messages.h"

static CFWDMng& Forwarding() { return *CFWDMng::GetInstance(); }
static CDNDMng& Dnd() { return *CDNDMng::GetInstance(); }

static int OnAccountMessage(msgObject& msg)
{
    Forwarding().OnAccountMessage(msg);
    Dnd().OnAccountMessage(msg);
    return 0;
}

static int OnConfigChange(msgObject& msg)
{
    if (msg.wParam == ST_ACCOUNT) {
        Forwarding().OnAccountSettings(static_cast<int>(msg.lParam));
        Dnd().OnAccountSettings(static_cast<int>(msg.lParam));
    }
    Forwarding().OnConfigChange(msg);
    Dnd().OnConfigChange(msg);
    return 0;
}

int fwd_dnd_Init()
{
    Forwarding().Init();
    Dnd().Init();
    static const CMessageHandlers messages{
        {DEFAULT_ACCOUNT_CHANGED, ACCOUNT_STATUS_CHANGED,  OnAccountMessage},
        {BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnConfigChange},
    };
    return 1;
}

// With feature sync the rules stay: the user may have set them elsewhere, and the server reports them to his next
// phone.
void fwd_dnd_LogOut()
{
    if (configParser_GetConfigInt("BroadsoftFeatureKeySync") == 1)
        return;
    Forwarding().Off(ALL_ACCOUNTS, true);
    Dnd().Off(ALL_ACCOUNTS, true);
}

static int AccountOf(int account) { return account == -1 ? NS_FD_EI::DefaultAccountID() : account; }

static bool TellUnless(bool allowed, const char* reason)
{
    Error_Info error{-1, reason};
    if (!allowed)
        talkUI_UpdateErrorInfo(error);
    return allowed;
}

// Forwarding

int fwd_IsForwadActive() { return Forwarding().IsForwardActive(); }
bool fwd_CheckAllowed() { return TellUnless(fwd_IsForwadActive(), "Call forwarding is not allowed."); }
int fwd_IsCustomMode() { return configParser_GetConfigInt("ForwardMode") == 1; }
int fwd_IsForwardOn(int account, int type) { return Forwarding().IsForwardOn(AccountOf(account), type); }
const FWDElem* fwd_GetFWDElemData(int account, ForwardType type)
{
    return Forwarding().GetFWDElemData(AccountOf(account), type);
}

int fwd_GetCallForwardTarget(int account, int type, std::string& target)
{
    return Forwarding().GetCallForwardTarget(account, type, target);
}
int fwd_ForwardIncomingCall(int account, int call, ForwardType type)
{
    return Forwarding().ForwardIncomingCall(account, call, type);
}
int fwd_BeAllowForwardTo(const char* number) { return Forwarding().BeAllowFwdTo(number); }

void fwd_ObeySettings(ForwardType type) { Forwarding().ObeySettings(type); }

int fwd_OnProgrammableKeyPress() { return Forwarding().ProcessFWDKeyPress(); }
int fwd_OnDssKeyPress(DSSKEYINFO, const char*) { return Forwarding().ProcessFWDKeyPress(); }

int fwd_EnabledFWD()
{
    Forwarding().EnabledFWD();
    return 1;
}

int fwd_DisabledFWD()
{
    Forwarding().DisabledFWD();
    return 1;
}

int fwd_SyncForwardData(int account, ForwardType type, int on, const std::string& target, int ringCount)
{
    return Forwarding().SyncForwardData(account, type, on != 0, target, ringCount);
}
int fwd_IsForwardSync(int account, ForwardType type) { return Forwarding().IsForwardSync(account, type); }
int fwd_ResetSyncStatus(int account) { return Forwarding().SetSyncStatus(account, FORWARD_ALL, false); }

int fwd_UpdateMultiFWD(int keyIndex, const char* target) { return Forwarding().UpdateMultiFWD(keyIndex, target); }
int fwd_IsMultiFWDOn() { return Forwarding().IsMultiFWDOn(); }
int fwd_MultiFWDOn(DSSKEYINFO, const char*) { return Forwarding().IsMultiFWDOn(); }
void fwd_MultiFWDOff() {}

// Do-not-disturb

int dnd_IsDNDActive() { return Dnd().IsDNDActive(); }
bool dnd_CheckAllowed() { return TellUnless(dnd_IsDNDActive(), "Do not disturb is not allowed."); }
int dnd_IsCustomMode() { return configParser_GetConfigInt("DndMode") == 1; }
int dnd_IsDNDOn(int account) { return Dnd().IsDNDOn(AccountOf(account)); }
int dnd_On(int account) { return Dnd().On(account); }
void dnd_ObeySettings() { Dnd().ObeySettings(0); }
int dnd_OnAll() { return Dnd().OnAll(); }
int dnd_Off(int account) { return Dnd().Off(account, true); }
int dnd_OffAll() { return Dnd().OffAll(true); }

int dnd_OnProgrammableKeyPress() { return Dnd().ProcessDNDKeyPress(); }
int dnd_OnDssKeyPress(int) { return Dnd().ProcessDNDKeyPress(); }

int dnd_EnabledDND()
{
    Dnd().EnabledDND();
    return 1;
}

int dnd_DisabledDND()
{
    Dnd().DisabledDND();
    return 1;
}

int dnd_SyncDNDData(int account, int on) { return Dnd().SyncDNDData(account, on != 0); }
int dnd_IsDNDSync(int account) { return Dnd().IsDNDSync(account); }
int dnd_ResetSyncStatus(int account) { return Dnd().SetSyncStatus(account, false); }
