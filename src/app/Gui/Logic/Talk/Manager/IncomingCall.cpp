// Incoming calls: rejected, forwarded, or ringing as a new session.
#include "AccountManager.h"
#include "ActionUR.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "CallLog.h"
#include "DeviceLib.h"
#include "KeyGuard.h"
#include "Routines/ConnectingRoutine.h"
#include "Routines/DialRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "awaymode.h"
#include "configParser.h"
#include "contacts.h"
#include "messageData.h"
#include "phonekit.h"
#include "sharedline.h"
#include "trace.h"

// Replies to the SIP client. Any other value is the SIP status to reject the call with.
constexpr int kNoCaller = -1, kForwarded = 0, kRings = 1, kUnknownLine = 404;

static bool IsIntercom(const sipua_ext_user_info_t& caller) { return textOf(caller.answerInfo) == "0"; }

// Returns the reply to the SIP client. The message carries the account id in lParam and the call
// id in wParam. ScreenCall decides first whether the call may ring; Ring then needs a free
// session, and without one the call is refused like any other.
int CTalklogicManager::ProcessIncomingCall(msgObject& msg)
{
    const auto* caller = recordOf<sipua_ext_user_info_t>(msg);
    if (!caller)
        return kNoCaller;
    CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(static_cast<int>(msg.lParam));
    if (!account) {
        app_log(MODULE_TALK, 4, "[TALK] Incoming call on unknown line %d\n", static_cast<int>(msg.lParam));
        return kUnknownLine;
    }
    const int reply = ScreenCall(account, *caller, static_cast<int>(msg.wParam));
    if (reply != kRings)
        return reply;
    return Ring(account, *caller, msg) ? kRings : GetRefuseCode("NormalRefuseCode");
}

// The order of the checks decides what the caller gets: blacklist, unconditional forwarding, do
// not disturb, intercom, call waiting. A blacklisted caller is thus never forwarded and leaves no
// entry in the call log here.
int CTalklogicManager::ScreenCall(CAccount* account, const sipua_ext_user_info_t& caller, int callId)
{
    const std::string number = textOf(caller.user);
    if (Directory_IsBlackContact(number.c_str())) {
        app_log(MODULE_TALK, 6, "[TALK] Refuse a caller on the blacklist\n");
        return GetRefuseCode("NormalRefuseCode");
    }
    // A skipForward of 1 bypasses only this step. Forwarding on busy, in ForwardOrRefuse, still
    // applies to such a call.
    if (caller.skipForward != 1 && ProcessCallForward(account, callId, FORWARD_ALWAYS)) {
        SaveNoTalkingCallLog(account, &caller, CALL_TYPE_FORWARDED, callId, FORWARD_ALWAYS);
        return GetRefuseCode("FWDRefuseCode", 302);
    }
    // An emergency number gets past do not disturb, so that a call back from the emergency centre
    // can ring.
    if (RefuseCallByDNDOn(account) && !CommonUnits_IsIncomingEmergency(number))
        return ForwardOrRefuse(account, caller, callId, "DNDRefuseCode", true);
    if (IsIntercom(caller) && IsRefuseIntercomCall())
        return ForwardOrRefuse(account, caller, callId, "NormalRefuseCode", false);
    // With CallWaitingSwitch at 0, a second call during a first one goes to the busy target, or is
    // refused and logged as missed.
    if (!configParser_GetConfigInt("CallWaitingSwitch") && Sessions().IsInUse())
        return ForwardOrRefuse(account, caller, callId, "NormalRefuseCode", true);
    return kRings;
}

// Forwarding on busy comes first; the refuse code is needed only if there is no target. `missed`
// is false for refused intercom calls, which therefore leave neither a log entry nor a missed-call
// action URL.
int CTalklogicManager::ForwardOrRefuse(CAccount* account, const sipua_ext_user_info_t& caller, int callId,
                                       const char* refuseCode, bool missed)
{
    if (ProcessCallForward(account, callId, FORWARD_BUSY)) {
        SaveNoTalkingCallLog(account, &caller, CALL_TYPE_FORWARDED, callId, FORWARD_BUSY);
        return kForwarded;
    }
    const int code = GetRefuseCode(refuseCode);
    app_log(MODULE_TALK, 6, "[TALK] Refuse call %d with %s %d\n", callId, refuseCode, code);
    if (missed)
        SaveNoTalkingCallLog(account, &caller, CALL_TYPE_MISSED, callId, FORWARD_ANY);
    return code;
}

void CTalklogicManager::CloseUnusedDial()
{
    const auto isUnused = [](const CSingleSession* call) {
        const auto* dial = routineOf<CDialRoutine>(call);
        return dial && dial->IsUnused();
    };
    // Searches afresh after each Close, since closing may change the list. The loop ends only
    // because a closed dial session no longer matches.
    while (CSingleSession* dial = Sessions().FindCall(isUnused))
        dial->Close();
}

// Makes the session for a call that has passed ScreenCall. Returns false only before the reply has
// been sent, so the caller can still refuse the call.
bool CTalklogicManager::Ring(CAccount* account, const sipua_ext_user_info_t& caller, msgObject& msg)
{
    CheckProcesses();                           // ends the calls of a crashed SIP client, but not this one
    const int callId = static_cast<int>(msg.wParam);
    const auto hasId = [=](CSingleSession* call) { return call->BeHaveThisCallID(callId) && !call->BeMulticastPage(); };
    // A call that still has this id must be a former one, as the SIP client has just given the id
    // to a new call. It is ended before the new session takes the id over.
    if (CSingleSession* former = Sessions().FindCall(hasId))
        OnCallLost(*former);
    // Ended calls and unused dial sessions go before NewSession, so that they don't take the place
    // the new call needs.
    CloseEndedCalls();
    CloseUnusedDial();
    CSingleSession* session = Sessions().NewSession();
    if (!session)
        return false;
    // Not before the session exists: once the client has been told that the call rings, a refuse
    // code would come too late.
    msg.ReplyMessage(kRings);                   // the SIP client waits, and what follows takes a while

    CCallInfo* info = session->GetCallInfo();
    info->m_pSession = session;                 // for the result of the LDAP search
    info->m_iCallID = callId;
    info->m_pSipAccount = account;
    info->m_eCallType = CALL_TYPE_IN;
    info->m_tStartTime = netGetLocalTime();
    info->m_bIntercom = m_callInIntercom = IsIntercom(caller);
    info->SetRemoteInfo(&caller);
    // Must follow SetRemoteInfo, which supplies the number. The index of the shared line below
    // also needs the account and the remote side filled in.
    info->m_mayBeCallback = !keyGuard_MayBeColleague(info->m_tRemoteInfo.m_strNumber);
    if (info->GetBLAType() == BLA_APPEARANCES)
        info->m_iBLAIndex = bsSCA_GetIndexOfCaller(*info);
    app_log(MODULE_TALK, 6, "[TALK] Call %d rings on line %d\n", info->m_iCallID, account->GetAccountId());
    // The routine starts with a complete CCallInfo; set further fields above this line. The action
    // URL follows, so it can report them too.
    session->EnterRoutine(ROUTINE_RINGING, &caller);
    info->SendActionURL(AU_INCOMING_CALL, nullptr);
    Sessions().ShowNewCaller(session);
    ExitOtherModule();
    return true;
}

bool CTalklogicManager::ProcessCallForward(CAccount* account, int callId, ForwardType type)
{
    // Forwarding on no answer is turned down here, because this method serves calls that have not
    // begun to ring. Ids below 1 are no calls.
    if (!account || callId < 1 || type == FORWARD_NO_ANSWER || !fwd_IsForwadActive())
        return false;
    std::string target;
    if (!fwd_GetCallForwardTarget(account->GetAccountId(), type, target) || target.empty())
        return false;
    RemoveInvalidChar(target);
    // The call has no session yet, so a temporary CCallInfo with id and account carries the
    // request. True means that the request was made, not that the target was reached.
    CCallInfo call;
    call.m_iCallID = callId;
    call.m_pSipAccount = account;
    call.ForwardTo(target);
    return true;
}

bool CTalklogicManager::RefuseCallByDNDOn(const CAccount* account) const
{
    return account && dnd_IsDNDActive() && dnd_IsDNDOn(account->GetAccountId()) &&
           !dnd_IsDNDSync(account->GetAccountId());
}

bool CTalklogicManager::IsRefuseIntercomCall() const { return configParser_GetConfigInt("IntercomAllowance") == 0; }
bool CTalklogicManager::IsMaxSessionNum() const { return Sessions().IsMaxSessionNum(); }

// Call log and action URLs of calls that were not answered here

void CTalklogicManager::SaveNoTalkingCallLog(CAccount* account, const sipua_ext_user_info_t* caller, CALL_TYPE kind,
                                             int callId, ForwardType type)
{
    if (!account || !caller || kind == CALL_TYPE_NONE)
        return;
    CCallInfo call;
    call.m_iCallID = callId;
    call.m_pSipAccount = account;
    // Stays CALL_TYPE_IN while the action URL is sent, and becomes `kind` only for the log entry.
    call.m_eCallType = CALL_TYPE_IN;
    call.m_tStartTime = netGetLocalTime();
    call.m_tRemoteInfo = {textOf(caller->user), textOf(caller->display), textOf(caller->server)};
    if (kind == CALL_TYPE_FORWARDED || kind == CALL_TYPE_MISSED)
        call.SendActionURL(kind == CALL_TYPE_MISSED ? AU_MISSED_CALL : AU_FORWARD_INCOMING_CALL, nullptr);
    // Checked after the action URL: with the log of missed calls switched off, the URL still goes
    // out and only the entry is left out.
    if (kind == CALL_TYPE_MISSED && !account->IsSaveMissCallLog())
        return;
    call.m_eCallType = kind;
    CallLogAddItemData log = call.GetLogEntry();
    // The target is looked up again by `type`, so pass the type that the call was forwarded with.
    // For missed calls `type` is not used.
    if (kind == CALL_TYPE_FORWARDED) {
        fwd_GetCallForwardTarget(account->GetAccountId(), type, log.forwardNumber);
        log.forwardName = GetNameFromContact(log.forwardNumber);
    }
    SaveCallLogEntry(log);
}

// Ends the calls that the user is still dialling or that are connecting, before another one is
// answered. An emergency call among them stays, unless the answered call is itself with the
// emergency centre. Calls with a host session are left alone.
void CTalklogicManager::ProcessBeforeAnswerCall(CSingleSession* answering)
{
    const auto isBeingPlaced = [=](CSingleSession* call) {
        const bool mustStay = call->IsEmergencyCall() && !answering->IsWithEmergencyCentre();
        return call != answering && !mustStay && !call->GetHostSession() &&
               (call->IsDialSession() || call->IsConnectSession());
    };
    while (CSingleSession* call = Sessions().FindCall(isBeingPlaced)) {
        // Cut the ties to the sponsors of a transfer or conference first, so that ending this call
        // does not act on them.
        for (const SPONSOR_TYPE type : {SPONSOR_TRAN, SPONSOR_CONF})
            call->SetSponsorSession(type, nullptr);             // the sponsor stays on hold
        // A connecting call is already known to the far end and must be hung up; a dial session
        // only needs closing.
        if (call->IsConnectSession())
            call->HangUp();
        else
            call->Close();
    }
}
