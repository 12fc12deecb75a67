// Calls for help. They go past all that may keep other calls back, now and in future: whoever is given a number to call
// hands an emergency number on to here before he does anything else.
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DeviceLib.h"
#include "DsskeyBindManager.h"
#include "KeyGuard.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "sharedline.h"
#include "trace.h"

// That of the number's server, the chosen one, any: the first that works. When none does, one that has a server.
static CAccount* LineForHelp(CAccount* chosen, const std::string& number)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    const auto hasServer = [](const CAccount* line) {
        return line && !line->IsDirectIPAccount() && !line->GetServerName().empty();
    };
    std::string user, host;
    GetSipInfoFromURI(number, user, host);
    for (CAccount* line : {lines.GetAccountByServerName(host.c_str()), chosen, lines.GetUsableAccount(false)})
        if (hasServer(line) && line->IsAccountUsable())
            return line;
    return hasServer(chosen) ? chosen : lines.GetNoEmptyServerAccount();
}

CCallInfo& CTalklogicManager::CallForHelp(const std::string& number, const std::string& name, int accountId,
                                          CDssKeyBindSession* key)
{
    if (CSingleSession* const call = FindCallForHelp(number))
        return GoOnWith(*call);
    CSingleSession* const session = OpenSession(CAccountManager::GetInstance()->GetAccountByAccountId(accountId), true);
    Keys().DeleteBindByDsskey(key);             // its last call may still show why it ended
    Keys().AddBinder(session, key, false);
    CallForHelp(session, number, name);
    Sessions().SetFocusSession(session);
    ExitOtherModule();
    return *session->GetCallInfo();
}

void CTalklogicManager::CallForHelp(CSingleSession* session, const std::string& number, const std::string& name)
{
    if (CSingleSession* const call = FindCallForHelp(number)) {
        session->Close();
        GoOnWith(*call);
        return;
    }
    if (!IsNetworkAvailable()) {
        session->EnterRoutine(ROUTINE_FINISHED, CallEnd{CALL_END_NO_NETWORK});
        return;
    }
    session->SetSponsorSession(SPONSOR_TRAN, nullptr);          // nobody is sent there when the user hangs up
    ProcessBeforeAnswerCall(session);           // somebody else who has not answered yet
    StopAutoRedial();
    CallEnd failure;
    if (InviteForHelp(*session->GetCallInfo(), number, name, failure))
        session->EnterRoutine(ROUTINE_CONNECTING);
    else
        session->EnterRoutine(ROUTINE_FINISHED, failure);
}

// Who is afraid presses again and again: the centre gets one call. It may also be the one that calls.
CSingleSession* CTalklogicManager::FindCallForHelp(const std::string& number) const
{
    return Sessions().FindCall([wanted = keyGuard_GetEmergencyNumber(number)](CSingleSession* call) {
        return (call->IsCallForHelp() || call->IsRingingSession()) &&
               call->GetCallInfo()->GetEmergencyNumber() == wanted;
    });
}

CCallInfo& CTalklogicManager::GoOnWith(CSingleSession& call)
{
    CBaseSession* const host = call.GetTopestHostSession();
    MoveFocus(host ? host->GetSessionID() : call.GetSessionID());
    if (auto* ringing = routineOf<CRingingRoutine>(&call))
        ringing->AnswerIncomingCall(true, CALL_AV_DEFAULT);
    else
        call.HoldSession(false, HT_NORMAL, false);
    ExitOtherModule();
    return *call.GetCallInfo();
}

// An emergency number is the same on all servers.
bool CTalklogicManager::InviteForHelp(CCallInfo& info, const std::string& number, const std::string& name,
                                      CallEnd& failure)
{
    const std::string called = keyGuard_GetEmergencyNumber(number);
    CAccountManager& lines = *CAccountManager::GetInstance();
    CAccount* const former = info.m_pSipAccount;
    CAccount* const line = LineForHelp(former, number);
    if (!line) {
        app_log(MODULE_TALK, 3, "[TALK] No line has a server: nobody can be called for help\n");
        info.m_tRemoteInfo = {called, name.empty() ? called : name, ""};
        failure = {CALL_END_NO_ACCOUNT};
        return false;
    }
    bsSCA_SeizeLine(&info, false);
    info.m_bCheckBLA = false;
    info.m_eCallOutType = CALLOUT_NORMAL;
    CAccount* const forAddresses = line->IsAccountUsable() ? nullptr : lines.GetDirectIPAccount();
    info.m_pSipAccount = forAddresses ? forAddresses : line;
    info.m_pChosenAccount = forAddresses ? line : nullptr;
    info.m_strDialled.clear();
    FollowLine(info, former);
    BeginCall(info, called, name, line->GetServerName());
    info.m_tStartTime = static_cast<int>(netGetLocalTime());
    return Invite(info, "sip:" + called + "@" + line->GetServerName(), 0, failure);
}
