// Emergency calls. Nothing that may hold back other calls applies to them, now or in future: every function that is
// given a number to call passes an emergency number on to here first.
#include <algorithm>
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DeviceLib.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "KeyGuard.h"
#include "Routines/TalkRoutine.h"
#include "SessionManager.h"
#include "Sessions/BeTransferredSession.h"
#include "TalklogicManager.h"
#include "callcore.h"
#include "sharedline.h"
#include "trace.h"

constexpr unsigned kRejectionLifetime = 600000; // ms

// An extension may equal an emergency number. Then pick-up and intercom calls are for the colleague who has it. Only
// 112 and 911 are emergency calls even by intercom.
bool talkLogic_IsEmergencyCall(const std::string& number, const CallOut_Param& options)
{
    const bool isForColleague = options.m_iBLFIndex != -1 || (options.m_bIntercom && keyGuard_MayBeColleague(number));
    return !isForColleague && keyGuard_IsEmergencyNumber(number.c_str());
}

// Lines to try, best first. Registered lines come before the others. Among equals, the order is: the line of the
// number's server, the colleague's, the chosen, the default line. Lines that recently rejected an emergency call go
// behind their equals, the latest last. They stay before unregistered lines: a rejection is instant, a dead server
// costs a timeout. Rejections do not count if the number may be a colleague's: other lines would reach somebody else.
std::vector<CAccount*> CTalklogicManager::EmergencyLines(const CCallInfo& call, const std::string& number) const
{
    CAccountManager& manager = *CAccountManager::GetInstance();
    std::string user, host;
    GetSipInfoFromURI(number, user, host);
    std::vector<CAccount*> candidates{manager.GetAccountByServerName(host.c_str()),
                                      manager.GetAccountByAccountId(call.m_colleaguesLine), call.m_pSipAccount,
                                      manager.GetUsableAccount(false), manager.GetNoEmptyServerAccount()};
    for (int id = 0; id < SIP_LINES; ++id)
        candidates.push_back(manager.GetAccountByAccountId(id));
    std::vector<CAccount*> lines;
    for (CAccount* line : candidates)
        if (line && !line->IsSpecialAccount() && !line->GetServerName().empty() &&
            std::count(lines.begin(), lines.end(), line) == 0)
            lines.push_back(line);
    const bool counts = call.m_colleaguesLine == -1 && etlGetTickCount() - m_lastRejection <= kRejectionLifetime;
    const auto rejectionRank = [&](const CAccount* line) {      // -1: none
        const auto found = std::find(m_rejectingLines.begin(), m_rejectingLines.end(), line->GetAccountId());
        return !counts || found == m_rejectingLines.end() ? -1 : int(found - m_rejectingLines.begin());
    };
    std::stable_sort(lines.begin(), lines.end(),
                     [&](const CAccount* a, const CAccount* b) { return rejectionRank(a) < rejectionRank(b); });
    std::stable_partition(lines.begin(), lines.end(), [](const CAccount* line) { return line->IsAccountUsable(); });
    return lines;
}

CCallInfo& CTalklogicManager::PlaceEmergencyCall(const DialTarget& party, CDssKeyBindSession* key)
{
    if (CSingleSession* const call = FindEmergencyCall(party.strNumber))
        return ResumeCall(*call);
    CAccount* const line = CAccountManager::GetInstance()->GetAccountByAccountId(party.account);
    CSingleSession* const session = OpenSession(line, true);
    Keys().DeleteBindByDsskey(key);             // the key's last call may still show why it ended
    Keys().AddBinder(session, key, false);
    PlaceEmergencyCall(session, party);
    Sessions().SetFocusSession(session);
    ExitOtherModule();
    return *session->GetCallInfo();
}

void CTalklogicManager::PlaceEmergencyCall(CSingleSession* session, const DialTarget& party)
{
    if (CSingleSession* const call = FindEmergencyCall(party.strNumber)) {
        session->Close();
        ResumeCall(*call);
        return;
    }
    if (!IsNetworkAvailable()) {
        session->EnterRoutine(ROUTINE_FINISHED, CallEnd{CALL_END_NO_NETWORK});
        return;
    }
    session->SetSponsorSession(SPONSOR_TRAN, nullptr);          // hanging up must not transfer anybody to this call
    ProcessBeforeAnswerCall(session);           // ends other calls that are still being placed
    StopAutoRedial();
    CCallInfo& info = *session->GetCallInfo();
    const bool isOnHisLine = !info.m_bLineChosen || info.GetAccountID() == party.account;
    info.m_colleaguesLine = isOnHisLine && keyGuard_MayBeColleague(party.strNumber) ? party.account : -1;
    CallEnd failure;
    if (!InviteEmergency(info, party.strNumber, party.strName, failure)) {
        session->EnterRoutine(ROUTINE_FINISHED, failure);
        return;
    }
    session->EnterRoutine(ROUTINE_CONNECTING);
}

// The number may be a colleague's: then a call with him is resumed or answered instead.
void CTalklogicManager::PlaceEmergencyCall(CDssKeyBindSession* key)
{
    const std::string number = key->GetCallOutNumber();
    const bool mayBeColleague = keyGuard_MayBeColleague(number);
    auto* const own = dynamic_cast<CSingleSession*>(Keys().GetSessionByDsskey(key));
    const bool canGoOn = own && own->IsTalkSession() && (!own->IsEmergencyCall() || own == FindEmergencyCall(number));
    if (mayBeColleague && canGoOn)
        ResumeCall(*own);
    else if (!mayBeColleague || !AnswerMonitoredParty(key))
        PlaceEmergencyCall({number, "", key->GetRealAccount()}, key);
}

// People in panic press repeatedly, so an existing call is reused: the active one, if there are several. But not one
// that is being transferred away: the user cannot talk on it. A call that the centre has put on hold is reused, too: a
// new one would lose the user's place there. After a transfer by the centre, a call is reused only while somebody hears
// the user.
CSingleSession* CTalklogicManager::FindEmergencyCall(const std::string& number) const
{
    const auto isMatch = [wanted = keyGuard_GetEmergencyNumber(number)](CSingleSession* call) {
        const auto* talk = routineOf<CTalkRoutine>(call);
        const auto* pair = dynamic_cast<CBeTransferredSession*>(call->GetHostSession());
        const bool isWithCentre = call->IsWithEmergencyCentre() && !pair;
        const bool isHeard = talk && !call->IsInHold() && !call->IsInHeld() && (!pair || pair->IsHeard(call));
        return call->IsEmergencyCall() && !(talk && talk->IsTransferring()) &&
               call->GetCallInfo()->m_emergencyNumber == wanted && (isWithCentre || isHeard);
    };
    auto* const heard = dynamic_cast<CSingleSession*>(Sessions().GetActiveSession());
    return heard && isMatch(heard) ? heard : Sessions().FindCall(isMatch);
}

CCallInfo& CTalklogicManager::ResumeCall(CSingleSession& call)
{
    CBaseSession* const host = call.GetTopestHostSession();
    CBaseSession& shown = host ? *host : call;
    MoveFocus(shown.GetSessionID());
    if (shown.IsInHold())
        shown.HoldSession(false);
    ExitOtherModule();
    return *call.GetCallInfo();
}

// Tries each line once, since an emergency number is the same on all servers.
bool CTalklogicManager::InviteEmergency(CCallInfo& info, const std::string& number, const std::string& name,
                                        CallEnd& failure)
{
    const std::string called = keyGuard_GetEmergencyNumber(number);
    std::vector<CAccount*> lines = EmergencyLines(info, number);
    if (lines.empty()) {
        app_log(MODULE_TALK, 3, "[TALK] No line has a server: no emergency call is possible\n");
        info.m_tRemoteInfo = {called, name.empty() ? called : name, ""};
        failure = {CALL_END_NO_ACCOUNT};
        return false;
    }
    bsSCA_SeizeLine(&info, false);
    info.m_bCheckBLA = false;
    info.m_eCallOutType = CALLOUT_NORMAL;
    info.m_strDialled.clear();
    info.m_options = {};
    info.m_emergencyNumber = called;
    info.m_tStartTime = netGetLocalTime();
    const auto hasRejected = [&](const CAccount* line) {
        return std::count(info.m_rejectedOn.begin(), info.m_rejectedOn.end(), line->GetAccountId()) != 0;
    };
    lines.erase(std::remove_if(lines.begin(), lines.end(), hasRejected), lines.end());
    for (CAccount* line : lines) {
        if (InviteEmergencyOn(*line, info, called, name, failure))
            return true;
        NoteRejection(info);
    }
    info.m_rejectedOn.clear();                  // the next attempt tries all lines again
    return false;
}

bool CTalklogicManager::InviteEmergencyOn(CAccount& line, CCallInfo& info, const std::string& number,
                                          const std::string& name, CallEnd& failure)
{
    CAccount* const former = info.m_pSipAccount;
    CAccount* const directIPAccount =
        line.IsAccountUsable() ? nullptr : CAccountManager::GetInstance()->GetDirectIPAccount();
    info.m_pSipAccount = directIPAccount ? directIPAccount : &line;
    info.m_pChosenAccount = directIPAccount ? &line : nullptr;
    RebindLineKey(info, former);
    BeginCall(info, number, name, line.GetServerName());
    return Invite(info, "sip:" + number + "@" + line.GetServerName(), 0, failure);
}

void CTalklogicManager::NoteRejection(CCallInfo& info)
{
    const int line = (info.m_pChosenAccount ? info.m_pChosenAccount : info.m_pSipAccount)->GetAccountId();
    m_rejectingLines.erase(std::remove(m_rejectingLines.begin(), m_rejectingLines.end(), line), m_rejectingLines.end());
    m_rejectingLines.push_back(line);
    m_lastRejection = etlGetTickCount();
    info.m_rejectedOn.push_back(line);
}

// The user hung up before the server had answered at all: the line counts as dead, and the next call takes another one.
void CTalklogicManager::OnCallCancelled(const CSingleSession& call)
{
    CCallInfo& info = *call.GetCallInfo();
    const bool isSilent = info.m_eRoutineState == ROUTINE_CONNECTING && !info.m_bTalkStarted;
    if (call.IsWithEmergencyCentre() && isSilent && info.m_colleaguesLine == -1)
        NoteRejection(info);
}

// "Busy" means that the number was reached; for a colleague also "no answer" and "declined". After any other error
// another line may work.
static bool IsNumberReached(const CCallInfo& call, int code)
{
    constexpr int kNoAnswer = 480, kBusyHere = 486, kBusyEverywhere = 600, kDeclined = 603;
    return code == kBusyHere || code == kBusyEverywhere ||
           (call.m_colleaguesLine != -1 && (code == kNoAnswer || code == kDeclined));
}

// Does not retry a call to which the emergency centre has transferred the user: the centre's server has to.
bool CTalklogicManager::RetryEmergencyCall(CSingleSession* session, int code)
{
    CCallInfo& info = *session->GetCallInfo();
    if (!session->IsWithEmergencyCentre() || IsNumberReached(info, code)) {
        info.m_rejectedOn.clear();
        return false;
    }
    app_log(MODULE_TALK, 3, "[TALK] Line %d refuses an emergency call: %d\n", info.GetAccountID(), code);
    NoteRejection(info);
    info.m_bEarlyMedia = false;
    const std::string number = info.m_emergencyNumber, name = info.m_tRemoteInfo.m_strDisplayName;
    CallEnd failure;
    if (!InviteEmergency(info, number, name, failure))
        return false;
    session->EnterRoutine(ROUTINE_CONNECTING);
    return true;
}
