#include "Muting.h"
#include "ActionUR.h"
#include "CallInfo.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"

// The call is answered, or may be at any moment: its far end hears the room as soon as it is.
static bool IsWithUser(CBaseSession* session)
{
    const bool isOutOfSight = session->IsHide() && !session->GetHostSession();
    return !isOutOfSight && (session->IsTalkSession() || session->IsConnectSession() ||
                             (session->IsRingingSession() && !session->WaitsForAnswer()));
}

static bool IsPartOf(const CBaseSession* session, const CSingleSession* call)
{
    return call == session || (session && call->GetTopestHostSession() == session);
}

// The call whose far end hears the user, else one that is about to.
static CBaseSession* FindListener(const CSessionManager& sessions)
{
    CBaseSession* const talk = sessions.Find([](CBaseSession* s) {
        return !s->GetHostSession() && !s->IsHide() && s->IsTalkSession() && !s->IsInHold();
    });
    return talk ? talk : sessions.Find([](CBaseSession* s) { return IsWithUser(s) && !s->IsTalkSession(); });
}

void CMuting::Set(bool mute, CBaseSession* session)
{
    m_isWanted = mute;
    m_pauses = false;
    m_startedBy = -1;
    for (const CSingleSession* call : m_core.Sessions().Calls())
        call->GetCallInfo()->m_isMutedIn = mute && IsPartOf(session, call);
    if (session)
        Tell(session);
}

void CMuting::Start(CBaseSession& session)
{
    if (session.SetMute(1, true))
        m_startedBy = session.GetSessionID();
}

void CMuting::Follow(CBaseSession* ended)
{
    const bool former = IsMuted();
    const CSessionManager& sessions = m_core.Sessions();
    CBaseSession* const listener = FindListener(sessions);
    CBaseSession* const starter = sessions.GetSession(m_startedBy);
    const bool isStartOver = m_startedBy != -1 && !(starter && IsWithUser(starter));
    if (isStartOver)
        m_startedBy = -1;
    if ((isStartOver && !listener) || !sessions.Find(IsWithUser))
        m_isWanted = false;
    if (listener)
        m_pauses = sessions.FindCall([=](CSingleSession* call) {
            const CCallInfo& info = *call->GetCallInfo();
            return IsPartOf(listener, call) && info.MayBeEmergency() && !info.m_isMutedIn;
        });
    if (IsMuted() != former)
        Tell(listener ? listener : ended ? ended : sessions.GetFocusedSession());
}

void CMuting::Tell(CBaseSession* session) const
{
    CCallInfo* const info = session ? session->GetCallInfoAsSub() : nullptr;
    voice_SetMuteVoice(info ? info->m_iCallID : -1, IsMuted());
    m_core.SetLight();
    if (info)
        info->SendActionURL(IsMuted() ? AU_MUTE : AU_UNMUTE, session);
}
