/*
 * Works out whether the microphone is muted and passes changes to the media engine, the lamp and
 * the action URLs. Set records the user's wish, while Update derives from the current calls
 * whether it still holds or is suspended. Tell passes on the combined result of IsMuted.
 */
#include "Muting.h"
#include "ActionUR.h"
#include "CallInfo.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"

// The call is answered, or may be at any moment: the far end would then hear the room at once.
static bool IsActiveOrConnecting(CBaseSession* session)
{
    const bool isOutOfSight = session->IsHide() && !session->GetHostSession();
    return !isOutOfSight && (session->IsTalkSession() || session->IsConnectSession() ||
                             (session->IsRingingSession() && !session->WaitsForAnswer()));
}

static bool IsPartOf(const CBaseSession* session, const CSingleSession* call)
{
    return call == session || (session && call->GetTopestHostSession() == session);
}

// The active call, whose far end hears the user; else one that is about to become active.
static CBaseSession* FindActiveCall(const CSessionManager& sessions)
{
    // Calls on hold are passed over here, and the second search leaves out talks, so a held call
    // is never taken for the active one.
    CBaseSession* const talk = sessions.Find([](CBaseSession* s) {
        return !s->GetHostSession() && !s->IsHide() && s->IsTalkSession() && !s->IsInHold();
    });
    return talk ? talk : sessions.Find([](CBaseSession* s) { return IsActiveOrConnecting(s) && !s->IsTalkSession(); });
}

void CMuting::Set(bool mute, CBaseSession* session)
{
    m_isRequested = mute;
    m_isSuspended = false;
    m_startedBy = -1;
    // Marks the calls in which the user muted. Unmuting, or a null session, clears all marks.
    for (const CSingleSession* call : m_core.Sessions().Calls())
        call->GetCallInfo()->m_isMutedInCall = mute && IsPartOf(session, call);
    if (session)
        Tell(session);
}

void CMuting::Start(CBaseSession& session)
{
    // The id is noted after SetMute, since Set resets m_startedBy.
    if (session.SetMute(1, true))
        m_startedBy = session.GetSessionID();
}

void CMuting::Update(CBaseSession* ended)
{
    // Read before anything changes, for the comparison at the end.
    const bool former = IsMuted();
    const CSessionManager& sessions = m_core.Sessions();
    CBaseSession* const activeCall = FindActiveCall(sessions);
    CBaseSession* const starter = sessions.GetSession(m_startedBy);
    const bool isStartOver = m_startedBy != -1 && !(starter && IsActiveOrConnecting(starter));
    if (isStartOver)
        m_startedBy = -1;
    if ((isStartOver && !activeCall) || !sessions.Find(IsActiveOrConnecting))
        m_isRequested = false;
    // Example: muted earlier, then an emergency call: its mark is false, so the mute is suspended.
    // If the user mutes during it, Set makes the mark true and the mute holds.
    if (activeCall)
        m_isSuspended = sessions.FindCall([=](CSingleSession* call) {
            const CCallInfo& info = *call->GetCallInfo();
            return IsPartOf(activeCall, call) && info.MayBeEmergency() && !info.m_isMutedInCall;
        });
    if (IsMuted() != former)
        Tell(activeCall ? activeCall : ended ? ended : sessions.GetFocusedSession());
}

void CMuting::Tell(CBaseSession* session) const
{
    CCallInfo* const info = session ? session->GetCallInfoAsSub() : nullptr;
    voice_SetMuteVoice(info ? info->m_iCallID : -1, IsMuted());
    m_core.SetLight();
    if (info)
        info->SendActionURL(IsMuted() ? AU_MUTE : AU_UNMUTE, session);
}
