/*
 * Swaps the user of the phone: a logout clears the last user's accounts, redial data, call logs
 * and messages, and a login is written into account 0. Three message handlers feed the single
 * CHotDesking object with timer ticks, the end of the logon wizard and account status changes. A
 * logout either goes straight to RemoveUser or first waits on m_logout, while the old account can
 * still reach its server. SetHotDesk stores the new login and broadcasts it, and OnLineState later
 * ends the attempt that this started.
 */
#include "HotDesking.h"
#include <algorithm>
#include <iterator>
#include "AccountManager.h"
#include "BaseUI.h"
#include "CallCenter.h"
#include "CallLog.h"
#include "FeatureCode.h"
#include "IdleScreenUI.h"
#include "LineServers.h"
#include "SessionManager.h"
#include "TextMessageController.h"
#include "awaymode.h"
#include "configParser.h"
#include "messages.h"

static int HotDesk_ProcessTimer(msgObject& msg)
{
    CHotDesking::GetInstance()->OnTimer(msg.wParam);
    return 0;
}

static int OnPublicValueChange(msgObject& msg)
{
    constexpr uintptr_t kLogonEnded = 3;
    if (msg.wParam == kLogonEnded)
        CHotDesking::GetInstance()->SetLogonWizard(false);
    return 0;
}

// Passes on only messages with wParam 0, because OnLineState reads account 0, the one that
// SetHotDesk fills.
static int OnAccountStatus(msgObject& msg)
{
    if (msg.wParam == 0)
        CHotDesking::GetInstance()->OnLineState();
    return 0;
}

CHotDesking::CHotDesking()
    : m_messages{
          {TM_TIMER,                TM_TIMER,                HotDesk_ProcessTimer},
          {PHONE_MSG_VALUE_CHANGED, PHONE_MSG_VALUE_CHANGED, OnPublicValueChange},
          {ACCOUNT_STATUS_CHANGED,  ACCOUNT_STATUS_CHANGED,  OnAccountStatus},
      }
{
}

// Created on first use and never deleted, so a handler that runs late, while static objects are
// destroyed at exit, still finds it.
CHotDesking* CHotDesking::GetInstance()
{
    static auto* const instance = new CHotDesking;
    return instance;
}

// Returns nonzero only if LogonWizard is 1 and no account is enabled. The login page is not opened
// here but by OnTimer, once m_open fires.
int CHotDesking::Init()
{
    m_iLogonWizard =
        configParser_GetConfigInt("LogonWizard") == 1 && CAccountManager::GetInstance()->IsAllAccountDisable();
    if (m_iLogonWizard)
        m_open.Start(150);
    return m_iLogonWizard;
}

// Returns true if the timer was one of the two owned here. While a session is in use m_logout is
// left running, so a later tick tries again; RemoveUser is what stops it.
bool CHotDesking::OnTimer(uintptr_t timer)
{
    if (m_logout.Is(timer)) {
        if (!CSessionManager::GetInstance()->IsInUse())         // a call needs its line: tries again in 3 s
            RemoveUser();
        return true;
    }
    if (!m_open.Is(timer))
        return false;
    m_open.Cancel();
    BaseUI_CreateSubPage("hotdesk_base", 0);
    return true;
}

void CHotDesking::StartLocalHotDesking() { IdleScreenUI_PopupHoteDeskBaseMessage(); }

// Logs out of the call centre and sends the codes that end DND and forwarding before anything is
// erased, since they need the old user's account. With nothing to send, the user is removed at
// once.
void CHotDesking::ProcessLocalHotDesking()
{
    constexpr int kAnswerMs = 3000;             // time for the servers to log the user out
    m_iLogonWizard = false;
    // Kept in a variable so that fwd_dnd_LogOut runs in either case, and runs before IsSending is
    // asked about the codes it starts.
    const bool tellsCallCentre = CallCenter_Logout();
    fwd_dnd_LogOut();
    if (!tellsCallCentre && !CFeatureCode::GetInstance()->IsSending())
        return RemoveUser();
    m_logout.Start(kAnswerMs);
    talkUI_Tell("Logging out\u2026");
}

void CHotDesking::RemoveUser()
{
    // A second logout with nothing left to send comes here directly while the timer of the first
    // may still run. Left running, that timer would erase the next user.
    m_logout.Cancel();
    CallCenter_ForgetUsers();
    BaseUI_CreateSubPage("hotdesk_base", 0);
    CAccountManager::GetInstance()->EraseAllAccount();
    CAccountManager::GetInstance()->EmptyAllAccount();
    CAccountManager::GetInstance()->LoadAllLineAccount();       // an empty line has an account object, too
    fwd_dnd_Init();                             // so that the next user's server gets no codes for the deleted rules
    // The redial and call return keys must not call the last user's parties.
    for (const char* party : {"RedialNumber", "RedialName", "RedialUser", "RedialServer",
                              "CallReturnNumber", "CallReturnUser", "CallReturnServer"})
        configParser_SetConfigString(party, "");
    NS_CALLLOG::CCallLogModel::GetInstance()->RemoveAllLogsByClickAction("OpenSubPage(call_log_1)");
    // The action string selects the box: "inbox" gives "OpenSubPage(text_message_inbox)".
    for (const char* box : {"inbox", "draftbox", "outbox", "sentbox"})
        NS_SETTING::CTextMessageController::GetInstance()->RemoveAllMessage("OpenSubPage(text_message_" +
                                                                           std::string(box) + ")");
}

// The wizard has a password setting of its own, so the answer can change once m_iLogonWizard is
// cleared.
bool CHotDesking::AsksPassword() const
{
    return configParser_GetConfigInt(m_iLogonWizard ? "Start_HotDeskingPassword" : "HotDeskingPassword") != 0;
}

// Either name stands in for the other when one is empty: with only strRegisterName "carl", the
// label, display name, register name and user name all become "carl". Empty servers or an empty
// proxy leave the stored ones as they are.
void CHotDesking::SetHotDesk(const HotDeskBaseData& data)
{
    bool changed = false;
    const auto write = [&](const char* key, const std::string& value) {
        // The write stands left of the ||, so it is done even when changed is already true. The
        // other way round, the first change would suppress all later writes.
        changed = configParser_SetConfigString(configParser_GetAccountConfigName(key, 0), value) || changed;
    };
    const std::string& name = data.strUserName.empty() ? data.strRegisterName : data.strUserName;
    write("AccountEnable", "1");
    write("AccountIsHotDeskAccount", "1");
    write("AccountLabel", name);
    write("AccountDisplayName", name);
    write("AccountRegisterName", data.strRegisterName.empty() ? data.strUserName : data.strRegisterName);
    write("AccountUserName", name);
    if (AsksPassword())
        write("AccountPassword", data.strPassword);
    if (!data.strSipServer1.empty() || !data.strSipServer2.empty())
        changed = StoreServers(0, data.strSipServer1, data.strSipServer2) || changed;
    if (!data.strOutboundProxy.empty()) {
        write("AccountOutboundSwitch", data.bOutboundSwitch ? "1" : "0");
        write("AccountOutboundProxy", data.strOutboundProxy);
    }
    // If no write reports a change, neither a login attempt nor a broadcast is started.
    if (!changed)
        return;
    // Started before the broadcast, so that the status change it leads to finds an attempt to end.
    m_login.Start();
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 0);
}

// A usable line ends the attempt with an empty text, a failed one with a reason: 407 gives
// kLoginRefused, 408 the other text. In other states, such as registering, the attempt stays open.
void CHotDesking::OnLineState()
{
    const CAccount* line = acc_GetAccountByAccountID(0);
    if (!line)
        return;
    constexpr int kRefusals[] = {401, 403, 404, 407};
    const bool isRefused = std::find(std::begin(kRefusals), std::end(kRefusals), line->GetRegisterFailId()) !=
                           std::end(kRefusals);
    if (line->IsAccountUsable())
        m_login.End("");
    else if (line->GetAccountState() == LINE_FAILED)
        m_login.End(isRefused ? kLoginRefused : "The server does not answer.");
}
