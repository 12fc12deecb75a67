/*
 * Joins calls into a conference that the media engine of this phone mixes. The conference keeps no
 * list of its parties: a session is a party while its host session is this object, so the look-ups
 * walk the session manager's list afresh. ChangeConfState starts or stops the mix with the call
 * IDs of the parties, and HoldSession and ReStartConf combine it with the parties' own hold and
 * talk functions. Messages go to the party that has the call ID, function keys to the first party.
 * At the end the parties are detached before the manager deletes the conference.
 */
#include "LocalConfSession.h"
#include "CallInfo.h"
#include "DssKeyTypes.h"
#include "DsskeyBindManager.h"
#include "Routines/TalkRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"

// The parties

std::vector<CBaseSession*> CLocalConfSession::GetParties() const
{
    // The result is a snapshot in the order of the manager's list, so a caller may detach parties
    // while it walks through it.
    std::vector<CBaseSession*> parties;
    for (CBaseSession* session : Core().Sessions().GetSessionList())
        if (session->GetHostSession() == this)
            parties.push_back(session);
    return parties;
}

int CLocalConfSession::GetCountOfConfParty() const { return static_cast<int>(GetParties().size()); }

CBaseSession* CLocalConfSession::GetFirstSub() const
{
    const std::vector<CBaseSession*> parties = GetParties();
    return parties.empty() ? nullptr : parties[0];
}

// Gives an answer for exactly two parties. The argument must be one of them, because a pointer
// that matches neither gets the first party.
CBaseSession* CLocalConfSession::GetAnother(const CBaseSession* party) const
{
    const std::vector<CBaseSession*> parties = GetParties();
    if (parties.size() != 2)
        return nullptr;
    return parties[0] == party ? parties[1] : parties[0];
}

CBaseSession* CLocalConfSession::GetParty(int callId) const
{
    for (CBaseSession* party : GetParties())
        if (party->GetSessionByCallID(callId))
            return party;
    return nullptr;
}

CCallInfo* CLocalConfSession::GetCallInfo(int index) const
{
    const std::vector<CBaseSession*> parties = GetParties();
    return index >= 0 && index < static_cast<int>(parties.size()) ? parties[index]->GetCallInfoAsSub() : nullptr;
}

bool CLocalConfSession::GetHeldStatus() const
{
    for (CBaseSession* party : GetParties())
        if (const CCallInfo* info = party->GetCallInfoAsSub(); info && !info->m_bRemoteHold)
            return false;
    return true;
}

bool CLocalConfSession::IsOneSessionTalkingAtLeast() const
{
    for (CBaseSession* party : GetParties())
        if (const CCallInfo* info = party->GetCallInfoAsSub(); info && info->m_eTalkState == TS_TALK)
            return true;
    return false;
}

bool CLocalConfSession::IsInTalking()
{
    const CCallInfo* info = GetCallInfo(0);
    return info && info->m_pSession->NeedsVoice();
}

TalkScreenRecord CLocalConfSession::GetDataToUI()
{
    // The record is a member that is rebuilt here: a pointer returned earlier shows the new
    // content after the next call, and the call infos in it belong to the parties.
    m_confData = {};
    for (CBaseSession* party : GetParties())
        if (const CCallInfo* info = party->GetCallInfoAsSub(); info && info->m_iCallID != -1) {
            m_confData.m_callInfo.push_back(info);
            m_confData.m_bEncrypted &= info->IsSRTPEncrypt();
        }
    return &m_confData;
}

// Audio

void CLocalConfSession::ChangeConfState(bool start)
{
    // Gathers the IDs of the parties before it calls the engine. If one party has no valid ID, for
    // example with IDs 7 and -1, it returns and the engine is neither started nor stopped.
    std::vector<int> callIds;
    for (CBaseSession* party : GetParties()) {
        const CCallInfo* info = party->GetCallInfoAsSub();
        if (!info || info->m_iCallID == -1)
            return;
        callIds.push_back(info->m_iCallID);
    }
    const int count = static_cast<int>(callIds.size());
    if (start) {
        voice_StartConf(count, callIds.data(), -1, false);
        return;
    }
    voice_StopConf(count, callIds.data(), -1);  // also stops the audio of the calls
    for (const CSingleSession* call : Core().Sessions().Calls())
        if (call->GetTopestHostSession() == this)
            call->GetCallInfo()->m_bTalkStarted = false;
}

bool CLocalConfSession::HoldSession(bool hold, bool)
{
    // Resuming starts a guard timer, and a second resume is refused until OnTimer has cancelled
    // it. Holding does not ask the guard.
    if (!hold) {
        if (m_resumeGuard.IsRunning())
            return false;
        m_resumeGuard.Start(300);
    }
    // Holding ends the mix before the parties are held one by one; resuming starts it before they
    // resume. HoldAllSession(this) spares the parties as well, because it skips sessions that have
    // a host.
    ChangeConfState(!hold);
    if (!hold)
        Core().Sessions().HoldAllSession(this);
    for (CBaseSession* party : GetParties())
        party->HoldSession(hold, true);
    if (!hold)
        Core().Sessions().ShowActiveCall(this);
    Core().Keys().ProcessAfterBind(this);
    return true;
}

void CLocalConfSession::ReStartConf()
{
    if (IsInHold())
        return;
    // The stop also clears m_bTalkStarted of the calls, so StartTalk must follow for the parties
    // whose audio it ended.
    ChangeConfState(false);
    ChangeConfState(true);
    for (CBaseSession* party : GetParties())
        if (auto* talk = routineOf<CTalkRoutine>(party))
            talk->StartTalk();
}

void CLocalConfSession::OnSubSessionChanged(CBaseSession* party)
{
    if (party)
        ReStartConf();
}

// Passed on to the parties

void CLocalConfSession::OnFocusEvent(bool focused)
{
    for (CBaseSession* party : GetParties())
        party->OnFocusEvent(focused);
}

bool CLocalConfSession::OnTimer(uintptr_t timerId)
{
    if (!m_resumeGuard.Is(timerId))
        return false;
    m_resumeGuard.Cancel();
    return true;
}

bool CLocalConfSession::OnSIPMsg(msgObject& msg)
{
    CBaseSession* party = GetParty(static_cast<int>(msg.wParam));
    return party && party->OnSIPMsg(msg);
}

bool CLocalConfSession::ProcessFuncKey(int key, const std::string& softkey, bool& passOn)
{
    CBaseSession* first = GetFirstSub();
    return first && first->ProcessFuncKey(key, softkey, passOn);
}

bool CLocalConfSession::FarMute(int callId, bool mute)
{
    CBaseSession* party = GetParty(callId);
    return party && party->FarMute(callId, mute);
}

// Stops all running recordings. If there are none, records the first party.
bool CLocalConfSession::SetRecord(int keyIndex, DssKey_Type type)
{
    std::vector<CBaseSession*> recorded;
    for (CBaseSession* party : GetParties())
        if (const CCallInfo* info = party->GetCallInfoAsSub();
            info && (type == DSSKEY_URLRECORD ? info->m_bURLRecording : info->m_bRecording))
            recorded.push_back(party);
    if (CBaseSession* first = GetFirstSub(); first && recorded.empty())
        recorded.push_back(first);
    bool used = false;
    for (CBaseSession* party : recorded)
        used |= keyIndex >= 0 && party->SetRecord(keyIndex, type);
    return used;
}

bool CLocalConfSession::ProcessURLRecord(int callId, bool succeeded, const std::string& text)
{
    CBaseSession* party = GetParty(callId);
    return party && party->ProcessURLRecord(callId, succeeded, text);
}

bool CLocalConfSession::ControlSessionVideo(bool mute)
{
    // The |= asks the remaining parties even after one has reported a change, which || would not
    // do.
    bool changed = false;
    for (CBaseSession* party : GetParties())
        changed |= party->ControlSessionVideo(mute);
    return changed;
}

bool CLocalConfSession::ReseizeVideo(const std::list<chRect>& remote, chRect local)
{
    bool changed = false;
    // Hands out the rectangles in party order. With three parties and two rectangles the third
    // party is left as it is.
    auto place = remote.begin();
    for (CBaseSession* party : GetParties())
        if (place != remote.end())
            changed |= party->ReseizeVideo(*place++, local);
    return changed;
}

// End of the conference: its calls continue separately

void CLocalConfSession::ExitSession(bool, bool closeChannel)
{
    if (IsFocusedSession())
        OnFocusEvent(false);                    // turns off the lamps of record keys
    for (CBaseSession* party : GetParties()) {
        party->FarMute(-1, false);              // otherwise nobody could unmute the party
        party->SetHostSession(nullptr);
    }
    Core().Sessions().DeleteSession(this, closeChannel);
}

void CLocalConfSession::OnSubSessionExit(CBaseSession* party)
{
    // A party whose host has already been cleared, as ExitSession does, must not end the
    // conference a second time.
    if (!party || party->GetHostSession() != this)
        return;
    if (!IsInHold())
        ChangeConfState(false);
    // With exactly two parties there is one to take over focus and key. With three or more this
    // block is skipped, and Close ends the conference for the others too.
    if (CBaseSession* other = GetAnother(party)) {
        const CCallInfo* leaving = party->GetCallInfoAsSub();
        CCallInfo* staying = other->GetCallInfoAsSub();
        // True if the key came with the leaving party and the other call uses a different account.
        // The key then does not fit, so ReBindDsskeyForSession binds by account; otherwise the
        // other party inherits the conference's key.
        const bool ownKey = party->GetSessionID() == m_bindDsskeySessionID && leaving && staying &&
                            leaving->m_pSipAccount != staying->m_pSipAccount;
        if (staying)
            staying->m_bInNetworkConf = false;
        other->ReStartTalk();
        if (!GetHostSession() && IsFocusedSession())
            Core().Sessions().SetFocusSession(other);
        if (ownKey)
            ReBindDsskeyForSession(other);
        else
            Core().Keys().ModifySession(this, other);
    }
    Close();
}

void CLocalConfSession::ReBindDsskeyForSession(CBaseSession* party)
{
    if (const CCallInfo* info = party->GetCallInfoAsSub())
        Core().Keys().AddBinder(party, info->m_pSipAccount);
    Core().Keys().ProcessAfterBind(party);
}
