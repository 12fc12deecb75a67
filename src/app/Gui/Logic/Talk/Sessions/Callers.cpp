// How incoming calls alert the user, and which call is in focus, so that the keys act on it.
//
// The user is free while no call is active or being placed, and no number is being entered. Then an incoming call gets
// the focus, before calls on hold and notices, and rings aloud. Otherwise a tone announces it, and "Answer" is among
// the keys.
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "Sessions/MulticastPage.h"
#include "TalklogicManager.h"
#include "configParser.h"

static bool Rings(CBaseSession* session) { return session && session->WaitsForAnswer(); }

// Silenced callers do not count.
static bool IsCaller(CBaseSession* session)
{
    return Rings(session) && !routineOf<CRingingRoutine>(session)->IsIgnored();
}

bool CSessionManager::IsUserFree() const
{
    return !Find([](CBaseSession* s) {
        const bool waits = Rings(s) || IsNotice(s) || (s->IsTalkSession() && s->IsInHold());
        return !s->IsHide() && !waits;
    });
}

bool CSessionManager::IsNeedPlayCallWaitingTone() const
{
    return configParser_GetConfigInt("CallWaitingToneSwitch") && !(IsUserFree() && IsCaller(m_pFocusedSession));
}

bool CSessionManager::IsCallWaitingToneTimerExistBefore(const CSingleSession* session) const
{
    const CBaseSession* first = Find([=](CBaseSession* s) {
        const auto* ringing = routineOf<CRingingRoutine>(s);
        return s == session || (ringing && ringing->BeTimerCallWaitingTone());
    });
    return first && first != session;
}

// A new caller does not wait behind a silenced one or a notice.
void CSessionManager::ShowNewCaller(CSingleSession* caller)
{
    CBaseSession* const front = m_pFocusedSession;
    if (!front || IsNotice(front) || (Rings(front) ? !IsCaller(front) : IsUserFree()))
        SetFocusSession(caller);
}

bool CSessionManager::ShowWaitingCaller()
{
    if (!IsUserFree())
        return false;
    return IsCaller(m_pFocusedSession) ||
           SetFocusSession(Find([](CBaseSession* s) { return s->IsAllowToSetAsFocused() && IsCaller(s); }));
}

// Returns to the previous session, unless a call is waiting. A session that a page has interrupted comes first, since
// it resumes by itself.
void CSessionManager::ResetFocusedByLastSessionID(int lastId)
{
    CBaseSession* const last = GetSession(lastId);
    const bool comesBack = last && last->IsAllowToSetAsFocused();
    const bool goesFirst = comesBack && (IsCaller(last) || m_core.Paging().IsInterrupted(lastId));
    if (!goesFirst && ShowWaitingCaller())
        return;
    if (comesBack)
        SetFocusSession(last);
    else
        ResetFocusedSession();
}

void CSessionManager::SyncVoices()
{
    const auto isStale = [](CSingleSession* call) { return call->NeedsVoice() != call->GetCallInfo()->m_bTalkStarted; };
    while (CSingleSession* const call = FindCall(isStale)) {
        if (call->NeedsVoice())
            call->GetRoutine()->StartTalk();
        else
            call->GetRoutine()->StopTalk();
    }
}

void CSessionManager::ShowActiveCall(CBaseSession* session)
{
    CBaseSession* const host = session->GetTopestHostSession();
    CBaseSession* const shown = host ? host : session;
    if (shown->IsAllowToSetAsFocused())
        SetFocusSession(shown);
}
