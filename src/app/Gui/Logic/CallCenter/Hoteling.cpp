/*
 * Logs guests and agents in and out, and remembers whether a guest is using the phone.
 * CallCenter_Login posts the request and marks it as pending; the server's answer arrives later as
 * a message, and OnStatus or OnAgentStatus ends the pending login, with an error box if it was
 * refused. The guest's state lives in g_guest, while the agent's state is kept elsewhere and only
 * the pending login is held here.
 */
#include <cstring>
#include <utility>
#include "CallCenter.h"
#include "FindAccount.h"
#include "PendingLogin.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messages.h"

static struct {
    bool loggedIn = false;                      // as the server says
    std::string name;                           // the user name of the last login request
    CPendingLogin login;
} g_guest;

static CPendingLogin g_agentLogin;

// The keys also get the SIP client's report, perhaps before this library. So a change is reported to them again.
static int OnStatus(msgObject& msg)
{
    const bool loggedIn = msg.lParam == 1;
    if (int(msg.wParam) != Hoteling_GetAccountId())
        return 0;
    // Without a pending login this shows nothing, so the report that follows a logout is not taken
    // for a refusal.
    g_guest.login.End(loggedIn ? "" : kLoginRefused);
    // The notice carries the same message id that this handler listens to. When it comes back the
    // state is already equal, which ends the round.
    if (std::exchange(g_guest.loggedIn, loggedIn) != loggedIn)
        EtlMsgHandler_NotifyApp(false, HOTELING_STATUS_CHANGED, msg.wParam, msg.lParam);
    return 0;
}

static int OnAgentStatus(msgObject& msg)
{
    // Any state except logged out means that the login worked.
    g_agentLogin.End(msg.lParam == ACD_STATUS_LOGGED_OUT ? kLoginRefused : "");
    return 0;
}

int Hoteling_GetAccountId()
{
    static const CMessageHandlers messages{
        {HOTELING_STATUS_CHANGED,     HOTELING_STATUS_CHANGED,     OnStatus},
        {PHONE_MSG_ACD_STATUS_UPDATE, PHONE_MSG_ACD_STATUS_UPDATE, OnAgentStatus},
    };
    return FindAccount(&CAccount::GetHotelingSwitch);
}

bool CallCenter_IsHotelingOn() { return configParser_GetConfigInt("BSFTActive") != 0 && Hoteling_GetAccountId() != -1; }
int CallCenter_GetHotelingStatus() { return Hoteling_GetAccountId() == -1 ? -1 : g_guest.loggedIn; }
// The name is stored with the request, so it counts only once the server has confirmed the guest.
void Hoteling_GetDisplayName(std::string& out) { out = g_guest.loggedIn ? g_guest.name : ""; }

// Logs out if user and password are empty.
static int PostLogin(int accountId, uint32_t request, const std::string& user, const std::string& password)
{
    SIP_LOGIN login{};
    const CAccount* account = acc_GetAccountByAccountID(accountId);
    // A text as long as its field is refused, because strcpy also needs room for the terminating
    // null.
    if (!account || user.size() >= sizeof login.user || password.size() >= sizeof login.password)
        return 0;
    strcpy(login.user, user.c_str());
    strcpy(login.password, password.c_str());
    return account->PostSIPClientThreadMsgEx(int(request), accountId, 0, sizeof login, &login);
}

int CallCenter_Login(const std::string& user, const std::string& password, CALL_CENTER_USER who)
{
    // Fetched before the agent's branch too, because this call registers the handler that ends an
    // agent's pending login.
    const int guestAccount = Hoteling_GetAccountId();
    if (who == CALL_CENTER_AGENT) {
        if (Get_ACDType() != 1 || !PostLogin(ACD_GetAccountId(), SIP_REQ_ACD, user, password))
            return 0;
        g_agentLogin.Start();
        return 1;
    }
    if (!CallCenter_IsHotelingOn() || !PostLogin(guestAccount, SIP_REQ_HOTELING, user, password))
        return 0;
    g_guest.name = user;
    // An empty user is a logout, which has no refusal to wait for.
    if (!user.empty())
        g_guest.login.Start();
    return 1;
}

int CallCenter_Logout()
{
    // Kept in two variables so that a successful agent logout does not skip the guest's.
    const bool agent = ACD_GetAcdStatus() != ACD_STATUS_LOGGED_OUT && ACD_ReqChangeACDStatus(ACD_ACTION_LOGGED_OFF);
    const bool guest = g_guest.loggedIn && PostLogin(Hoteling_GetAccountId(), SIP_REQ_HOTELING, "", "");
    return agent || guest;
}

// Sends the notices of a logout itself, since the server's reports no longer arrive.
void CallCenter_ForgetUsers()
{
    // Pending logins are cancelled first, or the notices below would show up as refusals.
    g_guest.login.Cancel();
    g_agentLogin.Cancel();
    EtlMsgHandler_NotifyApp(false, PHONE_MSG_ACD_STATUS_UPDATE, -1, ACD_STATUS_LOGGED_OUT);
    EtlMsgHandler_NotifyApp(false, HOTELING_STATUS_CHANGED, Hoteling_GetAccountId(), 0);
}
