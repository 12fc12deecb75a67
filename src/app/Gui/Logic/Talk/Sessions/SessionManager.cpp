/*
 * Keeps the list of sessions, owns them and decides which one has the focus. AddSession takes a
 * session over; DeleteSession takes it off the list, while DismissSession just hides it. Both of
 * these end in OnSessionGone, which finds a new focus and a call for the freed line key or, after
 * the last visible session, closes the audio, and then lets waiting pages try again. A conference
 * is a session in the same list, and its parties name it as their host. Other functions search the
 * list, hold or resume sessions and report whether the phone is busy.
 */
#include "SessionManager.h"
#include <algorithm>
#include <memory>
#include <strings.h>
#include <utility>
#include "ActionUR.h"
#include "BeTransferredSession.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DssKeyLine.h"
#include "DsskeyBindManager.h"
#include "LocalConfSession.h"
#include "MulticastPage.h"
#include "Routines/AutoRedialRoutine.h"
#include "Routines/DialRoutine.h"
#include "Routines/RingingRoutine.h"
#include "Routines/TalkRoutine.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "keypanel.h"
#include "messageData.h"
#include "screenglow.h"
#include "screenscript.h"
#include "trace.h"

CSessionManager::~CSessionManager()
{
    while (!m_sessions.empty()) {
        // The session leaves the list before its resources are released and is deleted at the end
        // of the pass. BeforeDelSession and the change of focus are left out here.
        const std::unique_ptr<CBaseSession> session(m_sessions.front());
        m_sessions.pop_front();
        session->ReleaseResources();
    }
}

CSessionManager* CSessionManager::GetInstance() { return &CTalklogicManager::GetInstance()->Sessions(); }

// Adding and removing sessions

bool CSessionManager::AddSession(CBaseSession* session, const CBaseSession* after, bool isEmergency)
{
    if (!session)
        return false;
    const bool isCall = dynamic_cast<CSingleSession*>(session); // others only group existing calls
    // The limit does not apply to emergency calls or groups. A refused session is deleted here, so
    // the caller must not use it after false.
    if (isCall && !isEmergency && IsMaxSessionNum()) {
        app_log(MODULE_TALK, 4, "[TALK] no place for another call\n");
        session->ReleaseResources();
        delete session;
        return false;
    }

    const bool first = GetSessionListSize(true) == 0, second = m_sessions.size() == 1;
    if (auto* only = second ? dynamic_cast<CSingleSession*>(m_sessions.front()) : nullptr)
        only->StopHoldButUnstopSession();
    // Without a match, as with a null after, the session goes to the end of the list.
    auto place = std::find(m_sessions.begin(), m_sessions.end(), after);
    m_sessions.insert(place == m_sessions.end() ? place : std::next(place), session);
    app_log(MODULE_TALK, 6, "[TALK] session %d begins\n", session->GetSessionID());

    if (m_sessions.size() == 1)
        m_core.WatchProcesses();
    if (first || second) {
        if (voice_GetCurrentChannel() == CHANNEL_IDLE)
            voice_SwitchChannel(CHANNEL_AUTO);
        if (voice_IsBluetoothMode())
            voice_OpenBluetoothChannel();
        backlight_RegisterEvent(BACKLIGHT_TALK, true);
    }
    return true;
}

CSingleSession* CSessionManager::NewSession(const CBaseSession* after, bool isEmergency)
{
    auto* session = new CSingleSession(m_core);
    return AddSession(session, after, isEmergency) ? session : nullptr;
}

// If the handset is still lifted after a call, a dial screen opens. But not if the user has just closed a dial screen,
// unless a call was transferred to the number entered there.
static bool WasCall(const CBaseSession& session)
{
    const auto* call = dynamic_cast<const CSingleSession*>(&session);
    return !call || call->GetCallInfo()->m_iCallID != -1 || call->GetSponsorSession(SPONSOR_TRAN);
}

bool CSessionManager::DeleteSession(CBaseSession* session, bool closeChannel)
{
    if (!Has(session))                          // it has ended already
        return false;
    // Focus, busy state and last ID are read before the session is changed, as OnSessionGone needs
    // the state from before the end.
    const bool focused = session == m_pFocusedSession, busy = !IsUserFree();
    const int lastId = focused ? session->GetLastSessionID() : -1;
    if (focused)
        m_pFocusedSession = nullptr;

    CDssKeyBindSession* key = m_core.Keys().GetDsskeyBySession(session, true);
    session->BeforeDelSession();
    if (!key)
        key = m_core.Keys().GetDsskeyBySession(session, true);  // a conference has returned the key
    if (session == m_pFocusedSession)           // leaving a conference has given it the focus
        m_pFocusedSession = nullptr;
    app_log(MODULE_TALK, 6, "[TALK] session %d ends\n", session->GetSessionID());
    m_sessions.remove(session);
    session->ReleaseResources();
    // OnSessionGone still reads the object below, and the call may come from one of its own
    // methods, as in CLocalConfSession::ExitSession. An immediate delete would break both.
    session->deleteLater();

    OnSessionGone(*session, key, lastId, busy, closeChannel);
    return true;
}

void CSessionManager::DismissSession(CSingleSession* session)
{
    const bool focused = session == m_pFocusedSession, busy = !IsUserFree();
    talkUI_DestroyUI(session->GetSessionID());
    if (focused) {
        session->OnFocusEvent(false);
        m_pFocusedSession = nullptr;
    }
    // Must be hidden before OnSessionGone counts the visible sessions. The session stays in
    // m_sessions and is not deleted.
    session->SetHide(true);
    CDssKeyBindSession* const key = m_core.Keys().GetDsskeyBySession(session, true);
    m_core.Keys().DeleteBindBySession(session);
    OnSessionGone(*session, key, focused ? session->GetLastSessionID() : -1, busy, true);
}

void CSessionManager::OnSessionGone(const CBaseSession& gone, CDssKeyBindSession* key, int lastId, bool wasBusy,
                                    bool closeChannel)
{
    if (GetSessionListSize(true) == 0) {
        AfterLastCall(closeChannel, WasCall(gone));
    } else {
        ReBindLineDsskey(dynamic_cast<CDssKeyLine*>(key));
        // The pointer is null here if the session that has gone had the focus; lastId then leads
        // back to the one that had it before.
        if (!m_pFocusedSession)
            ResetFocusedByLastSessionID(lastId);
        else if (wasBusy)
            ShowWaitingCaller();
        if (m_pFocusedSession)
            m_pFocusedSession->RefreshSession();
        m_core.SetLight();
    }
    SendSessionStatusChangeURL(nullptr);
    m_core.Paging().RestartWaitPage();
}

void CSessionManager::AfterLastCall(bool closeChannel, bool dialAgain)
{
    // Hidden sessions keep their IDs, so the count may start again just when the list is empty;
    // otherwise an ID could be given twice.
    if (m_sessions.empty())
        CBaseSession::MyResetSessionID();
    if (closeChannel) {
        voice_SwitchChannel(CHANNEL_IDLE);
        m_core.SetLight();
        backlight_RegisterEvent(BACKLIGHT_TALK, false);
        xmlbrowser_HideXmlBrowser(false);
        voice_CloseEHS();
        voice_CloseBluetoothChannel();
        if (dialAgain && voice_GetHandsetStatus())
            m_core.DialAgain();
    }
    if (dsskey_IsNeedUpdateBlfList())
        dsskey_QueryBlfList();
}

void CSessionManager::ExitAllSession()
{
    // Starts again at the front each time, since a HangUp may remove other sessions too. It relies
    // on HangUp taking the front session off the list, or the loop would not end.
    while (!m_sessions.empty())
        m_sessions.front()->HangUp();
}

// Focus

int CSessionManager::GetFocusedSessionID() const { return m_pFocusedSession ? m_pFocusedSession->GetSessionID() : -1; }

bool CSessionManager::IsFocusedSession(int id) const
{
    return m_pFocusedSession && m_pFocusedSession->GetSessionID() == id;
}

bool CSessionManager::SetFocusSession(CBaseSession* session)
{
    if (!session || session == m_pFocusedSession)
        return false;
    if (!Has(session)) {
        app_log(MODULE_TALK, 4, "[TALK] a session that has ended cannot get the focus\n");
        SetFirstUnhideSessionFocused();
        return true;
    }
    if (m_pFocusedSession)
        m_pFocusedSession->OnFocusEvent(false);
    // Notes the former focus before it is overwritten; DeleteSession reads the ID to return to
    // that session.
    session->SetLastSessionID(m_pFocusedSession);
    m_pFocusedSession = session;
    session->OnFocusEvent(true);
    m_core.SetLight();
    return true;
}

bool CSessionManager::SetFocusSession(int index)
{
    // The index counts hidden sessions too. If it hits one that may not have the focus, the first
    // that may gets it.
    if (index < 0 || index >= GetSessionListSize(false))
        return false;
    CBaseSession* session = *std::next(m_sessions.begin(), index);
    if (session == m_pFocusedSession)
        return false;
    if (session->IsAllowToSetAsFocused())
        return SetFocusSession(session);
    SetFirstUnhideSessionFocused();
    return true;
}

bool CSessionManager::SetFocusSessionByID(int id) { return SetFocusSession(GetSession(id)); }

void CSessionManager::SetFirstUnhideSessionFocused()
{
    // If no session may have the focus, the present one loses it, and the pointer is cleared
    // before the session is told.
    CBaseSession* first = Find([](CBaseSession* s) { return s->IsAllowToSetAsFocused(); });
    if (first)
        SetFocusSession(first);
    else if (CBaseSession* hidden = std::exchange(m_pFocusedSession, nullptr))
        hidden->OnFocusEvent(false);
}

void CSessionManager::ResetFocusedSession()
{
    // Tries three groups in turn: sessions that talk, ring or dial, then other talk sessions, then
    // any that may have the focus.
    const auto firstThat = [&](auto condition) {
        return Find([&](CBaseSession* s) { return s->IsAllowToSetAsFocused() && condition(s); });
    };
    CBaseSession* next = firstThat([](CBaseSession* s) {
        return s->IsInTalking() || s->IsRingingSession() || s->IsDialSession();
    });
    if (!next)
        next = firstThat([](CBaseSession* s) { return s->IsTalkSession(); });
    if (next)
        SetFocusSession(next);
    else
        SetFirstUnhideSessionFocused();
}

bool CSessionManager::ProcessBeforeSwitchSession()
{
    if (!m_pFocusedSession || m_pFocusedSession->CanBeSetAsNoFocused())
        return false;
    m_pFocusedSession->HangUp();
    return true;
}

// Lists

bool CSessionManager::Has(const CBaseSession* session) const
{
    // Compares pointers without following them, so it can also be asked about a session that has
    // ended.
    return std::find(m_sessions.begin(), m_sessions.end(), session) != m_sessions.end();
}

std::vector<CSingleSession*> CSessionManager::Calls() const
{
    // Hidden calls and parties of a conference are included. The copy lets callers change the list
    // while they go through it.
    std::vector<CSingleSession*> calls;
    for (CBaseSession* session : m_sessions)
        if (auto* call = dynamic_cast<CSingleSession*>(session))
            calls.push_back(call);
    return calls;
}

std::vector<CBaseSession*> CSessionManager::Visible() const
{
    std::vector<CBaseSession*> visible;
    for (CBaseSession* session : m_sessions)
        if (!session->IsHide())
            visible.push_back(session);
    return visible;
}

std::vector<CBaseSession*> CSessionManager::VisibleCalls() const
{
    std::vector<CBaseSession*> calls = Visible();
    calls.erase(std::remove_if(calls.begin(), calls.end(), IsNotice), calls.end());
    return calls;
}

int CSessionManager::GetCallCount() const { return static_cast<int>(VisibleCalls().size()); }

int CSessionManager::GetSessionListSize(bool onlyVisible) const
{
    return onlyVisible ? Count([](CBaseSession* s) { return !s->IsHide(); }) : static_cast<int>(m_sessions.size());
}

int CSessionManager::GetAllSessionID(std::vector<int>& ids) const
{
    ids.clear();
    // Stays 0 if no visible session has the focus, so the result is a usable index as long as ids
    // is not empty.
    int focus = 0;
    for (CBaseSession* session : Visible()) {
        if (session == m_pFocusedSession)
            focus = static_cast<int>(ids.size());
        ids.push_back(session->GetSessionID());
    }
    return focus;
}

int CSessionManager::GetFocusedIndexOfUnhideSession() const
{
    if (!m_pFocusedSession)
        return -1;
    const auto visible = Visible();
    return static_cast<int>(std::find(visible.begin(), visible.end(), m_pFocusedSession) - visible.begin());
}

std::list<DataLogic2UI> CSessionManager::GetSessionData(int start, int count) const
{
    std::list<DataLogic2UI> records;
    const auto visible = Visible();
    const int size = static_cast<int>(visible.size());
    if (start < 0 || count < -1)
        return records;
    // A count of -1 means up to the end. With 5 visible sessions, start 3 and count 4, 4 > 2 sets
    // end to 5, and the sessions at 3 and 4 are returned. Comparing with size - start avoids an
    // overflow of start + count.
    const int end = count == -1 || count > size - start ? size : start + count;
    for (int i = start; i < end; ++i)
        visible[i]->SetDataLogicToUI(records.emplace_back());
    return records;
}

int CSessionManager::GetAutoRedialSessionNum() const
{
    return Count([](CBaseSession* s) { return routineOf<CAutoRedialRoutine>(s) != nullptr; });
}

int CSessionManager::GetSRTPSessionNum() const
{
    return Count([this](CBaseSession* s) {
        const CCallInfo* info = GetBaseSessionCallInfo(s);
        return info && info->m_tVPMParam.audioSrtpEnc[0] && info->m_tVPMParam.audioSrtpDec[0];
    });
}

int CSessionManager::GetCodecSessionNum(const std::string& codec) const
{
    return Count([&](CBaseSession* s) {
        const auto* call = dynamic_cast<CSingleSession*>(s);
        const CCallInfo* info = call ? call->GetCallInfo() : nullptr;
        return info && strcasecmp(textOf(info->m_tVPMParam.audioEncCodec).c_str(), codec.c_str()) == 0;
    });
}

int CSessionManager::GetNumberOfAllowTranTo() const
{
    return Count([this](CBaseSession* s) { return IsAllowTranTo(s, m_pFocusedSession); });
}

// Look-ups

CBaseSession* CSessionManager::GetSession(int id) const
{
    return Find([=](CBaseSession* s) { return s->GetSessionID() == id; });
}

CBaseSession* CSessionManager::GetSessionByCallID(int callId) const
{
    // Passes over parties, which leaves a call inside a group to the group's own
    // GetSessionByCallID. FindRoutineByCallID looks at the single calls instead.
    return Find([=](CBaseSession* s) { return !s->GetHostSession() && s->GetSessionByCallID(callId); });
}

CBaseRoutine* CSessionManager::FindRoutineByCallID(int callId) const
{
    const CSingleSession* call = FindCall([=](CSingleSession* c) { return c->BeHaveThisCallID(callId); });
    return call ? call->GetRoutine() : nullptr;
}

CBaseRoutine* CSessionManager::FindRoutineByCallInfo(const CCallInfo* info) const
{
    const CSingleSession* call =
        FindCall([=](CSingleSession* c) { return c->GetCallInfo() == info; });
    return call ? call->GetRoutine() : nullptr;
}

CCallInfo* CSessionManager::GetBaseSessionCallInfo(CBaseSession* session) const
{
    if (auto* call = dynamic_cast<CSingleSession*>(session))
        return call->GetCallInfo();
    auto* pair = dynamic_cast<CBeTransferredSession*>(session);
    // A pair has call info here just while it is a talk session; a conference gives null, so
    // GetSRTPSessionNum does not count it.
    return pair && pair->IsTalkSession() ? pair->GetCallInfoAsSub() : nullptr;
}

CBaseSession* CSessionManager::GetActiveSession() const
{
    // Parties are left out in favour of their host, and held sessions do not count.
    return Find([](CBaseSession* s) { return !s->GetHostSession() && s->IsInTalking() && !s->IsInHold(); });
}

CSingleSession* CSessionManager::GetFirstIncomingCallSession() const
{
    return FindCall([](CSingleSession* c) { return c->IsRingingSession(); });
}

CCallInfo* CSessionManager::GetIncomingCallInfo() const
{
    const CSingleSession* call = GetFirstIncomingCallSession();
    return call ? call->GetCallInfo() : nullptr;
}

bool CSessionManager::GetIncomingCallName(std::string& name) const
{
    const CCallInfo* info = GetIncomingCallInfo();
    if (!info)
        return false;
    name = info->m_tRemoteInfo.GetName();
    return true;
}

CSingleSession* CSessionManager::GetFirstSessionByBLAAccount(int accountId) const
{
    return FindCall([=](CSingleSession* c) {
        return c->GetCallInfo()->GetAccountID() == accountId;
    });
}

CSingleSession* CSessionManager::GetSessionByBLAIndex(int accountId, int blaIndex) const
{
    return FindCall([=](CSingleSession* c) {
        return c->GetCallInfo()->GetAccountID() == accountId && c->GetCallInfo()->m_iBLAIndex == blaIndex;
    });
}

int CSessionManager::NewCallID() const
{
    int id;
    // Draws again while a call already has the number, since a look-up by call ID could otherwise
    // find the wrong call.
    do
        id = GetRand();
    while (FindRoutineByCallID(id));
    return id;
}

// Act on several sessions

void CSessionManager::HoldAllSession(const CBaseSession* except)
{
    // If except is a party, its topmost host is spared, so the conference around it is not held.
    const CBaseSession* host = except ? except->GetTopestHostSession() : nullptr;
    if (host)
        except = host;
    // Parties are held through their host. The loop runs over m_sessions itself, so HoldSession
    // must not remove the session it is called on.
    for (CBaseSession* session : m_sessions)
        if (session != except && !session->GetHostSession())
            session->HoldSession(true);
}

bool CSessionManager::UnHoldSessionByID(int id)
{
    CBaseSession* session = GetSession(id);
    if (!session || !session->IsInHold())
        return false;
    session->ResumeByItself();
    return true;
}

void CSessionManager::ShowSessionAddToConf()
{
    // The exchange runs for hidden calls only, so a visible call keeps its flag.
    for (CSingleSession* call : Calls())
        if (call->IsHide() && std::exchange(call->GetCallInfo()->m_bInNetworkConf, false))
            call->SetHide(false);
}

// The media engine can mix any two calls. If there are more, none may be encrypted or wide-band.
bool CSessionManager::CanMix(CBaseSession* session)
{
    if (dynamic_cast<CSingleSession*>(session->GetAnotherSession()))
        return session->GetCallInfoAsSub();
    const int error = GetConferenceErrorCode();
    if (error != -1)
        m_core.ShowInfo(error);
    return error == -1;
}

bool CSessionManager::EstablishLocalConf(CBaseSession* session)
{
    if (!session || !IsAllowCreateLocalConf() || !CanMix(session))
        return false;
    auto* conference = dynamic_cast<CLocalConfSession*>(
        Find([](CBaseSession* s) { return dynamic_cast<CLocalConfSession*>(s) != nullptr; }));
    if (!conference) {
        conference = new CLocalConfSession(m_core);
        // The result needs no check: the limit on sessions applies to single calls alone.
        AddSession(conference, session);
    }

    CDsskeyBindManager& keys = m_core.Keys();
    for (CBaseSession* party : VisibleCalls()) {
        if (party == conference)
            continue;
        party->SetHostSession(conference);
        // The first party with a key passes it on, and the rest lose theirs. If A has no key and B
        // and C have one, B's key goes to the conference and C's binding is deleted. The noted ID
        // lets OnSubSessionExit see whether the key came from the party that leaves.
        if (!keys.GetDsskeyBySession(conference, true) && keys.GetDsskeyBySession(party, true)) {
            keys.ModifySession(party, conference);
            conference->SetBindDsskeySession(party->GetSessionID());
        } else {
            keys.DeleteBindBySession(party);
        }
    }
    // Follows the loop because the conference finds its parties by their host.
    conference->AfterSessionCreate();
    SetFocusSession(conference);
    keys.ProcessAfterBind(conference);
    return true;
}

bool CSessionManager::RestartOtherTalkPaging(int id)
{
    const CSingleSession* page = FindCall([=](CSingleSession* c) {
        // The page that has just stopped is excluded by its session ID, as it may still be in the
        // talking state.
        return c->GetSessionID() != id && c->GetSessionState() == SESSION_TALKING && c->BeMulticastPage() &&
               c->GetCallInfo()->m_eTalkState == TS_TALK;
    });
    if (!page)
        return false;
    app_log(MODULE_TALK, 6, "[TALK] page %d resumes\n", page->GetCallInfo()->m_iCallID);
    m_core.Paging().StartPagingTalk(page->GetCallInfo()->m_pPagingParam.get());
    return true;
}

void CSessionManager::ReBindLineDsskey(CDssKeyLine* key)
{
    if (!key)
        return;
    CDsskeyBindManager& keys = m_core.Keys();
    for (CSingleSession* call : Calls()) {
        if (call->GetCallInfo()->GetAccountID() != key->GetRealBindAccount())
            continue;
        // A call inside a group is represented by its topmost host, which gets the key if it is
        // visible. The first session that accepts the key ends the search.
        CBaseSession* host = call->GetTopestHostSession();
        CBaseSession* shown = host ? host : call;
        if (!shown->IsHide() && keys.AddBinder(shown, key, true)) {
            keys.ProcessAfterBind(shown);
            return;
        }
    }
}

void CSessionManager::SendSessionStatusChangeURL(CCallInfo* info)
{
    // Calls that merely ring do not make the phone busy: one ringing call is idle, one ringing and
    // one talking is busy.
    const bool busy = GetCallCount() > 0 && !IsAllSessionRinging();
    if (busy == m_busy)
        return;
    m_busy = busy;
    // Without a call info, as from OnSessionGone, the URL is sent for the phone in general; the
    // change to idle goes this way too.
    if (busy && info)
        info->SendActionURL(AU_IDLE_TO_BUSY, nullptr);
    else
        ActionUR_SendUrl(busy ? AU_IDLE_TO_BUSY : AU_BUSY_TO_IDLE);
}
