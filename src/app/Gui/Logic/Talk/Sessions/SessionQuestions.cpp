#include "BeTransferredSession.h"
#include "CallInfo.h"
#include "LocalConfSession.h"
#include "Routines/ConnectingRoutine.h"
#include "Routines/DialRoutine.h"
#include "Routines/FinishedRoutine.h"
#include "Routines/RingingRoutine.h"
#include "Routines/TalkRoutine.h"
#include "SessionManager.h"

constexpr int kMaxParties = 6;                  // in all calls
constexpr int kMaxMixed = 3;                    // by the media engine, the user included

static int CountParties(const CBaseSession* session)
{
    const auto* conference = dynamic_cast<const CLocalConfSession*>(session);
    return conference ? conference->GetCountOfConfParty() : 1;
}

bool CSessionManager::IsNotice(CBaseSession* session)
{
    return session && session->GetSessionState() == SESSION_PARK_NOTIFY;
}

// False if there are no calls.
template <class Condition>
static bool IsEachCall(const std::vector<CBaseSession*>& calls, Condition condition)
{
    return !calls.empty() && std::all_of(calls.begin(), calls.end(), condition);
}

// A dial screen that the user has not used yet.
static bool IsUnusedDial(const CBaseSession* session)
{
    const auto* dial = routineOf<CDialRoutine>(session);
    return dial && dial->IsUnused();
}

static bool IsHeldTalk(CBaseSession* session) { return session->IsTalkSession() && session->IsInHold(); }

// Is another call possible?

bool CSessionManager::IsMaxSessionNum() const
{
    int parties = 0;
    for (const CBaseSession* session : VisibleCalls())
        parties += CountParties(session);
    return parties >= kMaxParties;
}

// False while a number is being entered or called, and during an emergency call.
bool CSessionManager::MayInterrupt(const CSingleSession* newcomer) const
{
    return !FindCall([=](CSingleSession* call) {
        return call != newcomer && !IsUnusedDial(call) &&
               (call->GetDlgName() == "CDlgDialingUI" || call->IsConnectSession() ||
                call->GetCallInfo()->MayBeEmergency());
    });
}

bool CSessionManager::IsAllowCreateLocalConf() const
{
    int parties = 0;
    for (CBaseSession* session : VisibleCalls()) {
        if (!session->IsAllowAddToConf())
            return false;
        parties += CountParties(session);
    }
    return parties < kMaxMixed;
}

bool CSessionManager::IsAllowCreateNewCall() const
{
    const auto* ringing = routineOf<CRingingRoutine>(m_pFocusedSession);
    if (routineOf<CDialRoutine>(m_pFocusedSession) || (ringing && ringing->IsInFWD()))
        return true;
    return !IsSessionExist<CConnectingRoutine>(nullptr, true);
}

bool CSessionManager::IsAllowTranTo(CBaseSession* a, CBaseSession* b)
{
    if (!a || !b || a == b || a->GetHostSession() || b->GetHostSession())
        return false;
    if (!a->BeAllowTransferTo() || !b->BeAllowTransferTo())
        return false;
    const CCallInfo* first = a->GetCallInfoAsSub();
    const CCallInfo* second = b->GetCallInfoAsSub();
    return first && second && first->GetAccountID() == second->GetAccountID();
}

int CSessionManager::GetConferenceErrorCode() const
{
    if (m_sessions.size() < 3)
        return -1;
    if (GetSRTPSessionNum() > 0)
        return 2;
    return GetCodecSessionNum("g722") > 0 ? 1 : -1;
}

// States of the calls

bool CSessionManager::IsInUse() const
{
    return Find([](CBaseSession* s) {
        const auto* talk = routineOf<CTalkRoutine>(s);
        return !s->IsHide() && !routineOf<CFinishedRoutine>(s) && !IsNotice(s) && !IsUnusedDial(s) &&
               !(talk && talk->IsTransferring());
    });
}

bool CSessionManager::IsTalkingSessionExist() const
{
    return Find([](CBaseSession* s) { return s->IsInTalking(); });
}

bool CSessionManager::IsAllSessionHold() const { return IsEachCall(VisibleCalls(), IsHeldTalk); }

bool CSessionManager::IsAllOtherSessionHold(int id) const
{
    return IsEachCall(VisibleCalls(), [=](CBaseSession* s) { return s->GetSessionID() == id || IsHeldTalk(s); });
}

bool CSessionManager::IsAllSessionRinging() const
{
    return IsEachCall(VisibleCalls(), [](CBaseSession* s) { return s->IsRingingSession(); });
}

bool CSessionManager::IsUnignoredRingSessionExist(const CSingleSession* except) const
{
    return Find([=](CBaseSession* s) {
        const auto* ringing = routineOf<CRingingRoutine>(s);
        return s != except && ringing && !ringing->IsIgnored();
    });
}

bool CSessionManager::IsExistRingSessionInVideoConf() const
{
    if (!routineOf<CRingingRoutine>(m_pFocusedSession))
        return false;
    const auto* conference = dynamic_cast<CLocalConfSession*>(GetSession(m_pFocusedSession->GetLastSessionID()));
    return conference && conference->GetConfType() == 1 && conference->IsOneSessionTalkingAtLeast();
}

bool CSessionManager::IsIntercomCallExist() const
{
    return FindCall([](CSingleSession* c) { return c->GetCallInfo()->m_bIntercom; });
}

bool CSessionManager::IsOnlyBeTransferInRingback(const CBaseSession* session) const
{
    CBaseSession* other = Find([=](CBaseSession* s) { return s != session; });
    if (other && other->GetHostSession())
        other = other->GetHostSession();
    const auto* pair = dynamic_cast<CBeTransferredSession*>(other);
    return pair && !pair->IsCurrentTalk();
}

bool CSessionManager::IsAnotherSessionParkNotify(int id) const
{
    if (m_sessions.size() != 2)
        return false;
    return FindCall([=](CSingleSession* c) {
        return c->GetSessionID() != id && c->GetRoutine() && c->GetRoutine()->GetRoutineState() == ROUTINE_PARK_NOTIFY;
    });
}

bool CSessionManager::BeHavePageOutCall() const
{
    return FindCall([](CSingleSession* c) { return c->BePageOut(); });
}
