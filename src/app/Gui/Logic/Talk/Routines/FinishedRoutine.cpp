/*
 * Shows how a call ended and closes the session after a delay. On creation, Show turns the end
 * reason into the text and flags for the screen, then the timer is started that leads OnTimer to
 * Close. Until then the user can start another call by a digit, a programmable key, redial or the
 * new call action. Most of these paths end this session with CloseForNextCall before the next call
 * is opened; CreateNewDial opens the next session first.
 */
#include "FinishedRoutine.h"
#include "CallFunctions.h"
#include "ConnectingRoutine.h"
#include "DssKeyBindSession.h"
#include "FindRow.h"
#include "InputHook.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"

void CFinishedRoutine::AfterRoutineCreate(const RoutineData& data)
{
    if (const auto* end = std::get_if<CallEnd>(&data))
        Show(*end);
    // A setting of 0 means the default of 3000, not an immediate close; 5 gives 5000.
    const int seconds = configParser_GetConfigInt("BusytoneDelay");
    SetToneDelay(seconds ? seconds * 1000 : 3000);
    StopTalk();
    m_pCallInfo->m_bRingbackType2 = false;
}

void CFinishedRoutine::Show(const CallEnd& end)
{
    static const struct { CALL_END id; const char* text; } kReasons[] = {
        {CALL_END_NO_ACCOUNT, "Invalid account"},
        {CALL_END_NO_NETWORK, "Network Unavailable"},
        {CALL_END_NO_SHARED_LINE, "Share line unavailable"},
        {CALL_END_FORBIDDEN, "Forbidden Number"},
        {CALL_END_LOCKED, "The phone is locked"},
    };
    // Every reason but CALL_END_TALKED counts as a failure.
    const bool talked = end.reason == CALL_END_TALKED;
    const auto* reason = FindRow(kReasons, end.reason);
    m_pCallInfo->m_bCallFailed = !talked;
    m_dataCallFinished.m_bFailed = !talked;
    // A call that took place shows its duration. Otherwise the table supplies the text, and a
    // reason without a row falls back to the text that came with the call's end.
    m_dataCallFinished.m_strInfo = talked ? m_pSession->GetTalkDuration() : reason ? reason->text : end.text;
    m_dataCallFinished.m_pCallInfo = m_pCallInfo;
    m_dataCallFinished.m_bInvalidAccount = end.reason == CALL_END_NO_ACCOUNT;
    // No new call is offered if the line itself was the problem, nor while another session is
    // connecting or ringing.
    m_dataCallFinished.m_bAllowNewCall = end.reason != CALL_END_NO_SHARED_LINE && end.reason != CALL_END_NO_ACCOUNT &&
                                         !Sessions().IsSessionExist<CConnectingRoutine>(nullptr, true) &&
                                         !Sessions().IsSessionExist<CRingingRoutine>(nullptr, true);
}

void CFinishedRoutine::BeforeRoutineDestroy()
{
    voice_StopTone(TONE_BUSY);
}

// The busy tone must not disturb a conversation in another session, so it is left out while one
// exists.
void CFinishedRoutine::OnFocusEvent(bool focused)
{
    if (!focused)
        voice_StopTone(TONE_BUSY);
    else if (!Sessions().IsTalkingSessionExist())
        voice_PlayTone(TONE_BUSY, 0, CHANNEL_AUTO, 1);
}

bool CFinishedRoutine::OnTimer(uintptr_t timerId)
{
    if (!m_iToneDelayTimer.Is(timerId))
        return false;
    // Cancelled before Close, so that it cannot fire again for a session that is ending.
    CancelToneDelay();
    m_pSession->Close();
    return true;
}

bool CFinishedRoutine::OnActionEvent(const DataUI2Logic& action)
{
    switch (action.eAction) {
        case TALK_ACTION_NEWCALL:
            return CreateNewDial();
        case TALK_ACTION_CANCEL:
            m_pSession->Close();
            return true;
        case TALK_ACTION_REDIAL:
            m_pSession->CloseForNextCall();
            Core().Redial();
            return true;
        default:
            return false;
    }
}

// A digit begins the number of the next call.
bool CFinishedRoutine::ProcessFuncKey(int key, const std::string&, bool& passOn)
{
    // Other keys are left to the caller and do not end the notice.
    if (!BeginsNumber(key))
        return false;
    m_pSession->CloseForNextCall();
    Core().EnterPredialUI(key, m_pCallInfo->GetDialLineId());
    passOn = false;
    return true;
}

// Returns false, with this session still open, if the account is invalid or no session could be
// opened.
bool CFinishedRoutine::CreateNewDial(bool closeThis)
{
    CSingleSession* const next =
        m_dataCallFinished.m_bInvalidAccount ? nullptr : Core().OpenSession(m_pCallInfo->GetDialLine());
    if (!next)
        return false;
    // Without a network, the new session goes straight to its own failure notice, so the user sees
    // why no dial screen appears.
    if (Core().IsNetworkAvailable())
        next->EnterRoutine(ROUTINE_DIALING);
    else
        next->EnterRoutine(ROUTINE_FINISHED, CallEnd{CALL_END_NO_NETWORK});
    // The successor already exists here. It gets the focus after the close, so that it ends up in
    // front whatever the close has done to the focus.
    if (closeThis)
        m_pSession->Close();
    Sessions().SetFocusSession(next);
    return true;
}

bool CFinishedRoutine::ProcessChannelKey(int key)
{
    if (IsChannelKeyToExit(key)) {
        m_pSession->Close();
        // Follows the close, when this session no longer needs the voice channel but others may.
        KeepChannelForOthers();
        return true;
    }
    if (voice_IsCallCenterMode() && key == PHONE_KEY_HANDFREE && !voice_GetHandfreeStatus() && voice_GetHandsetStatus())
        voice_SwitchChannel(CHANNEL_TWO_HEADSETS);
    // Returns false even after switching the channel, so the caller does not take the key as
    // handled.
    return false;
}

bool CFinishedRoutine::ProcessNoBindDsskey(CDssKey* key)
{
    const DssKey_Type type = key->GetDsskeyType();
    if (!IsCallKey(type))
        return false;
    // Paging leaves the notice open, unlike the other call keys.
    if (type != DSSKEY_PAGING)
        m_pSession->CloseForNextCall();
    return Core().StartByDsskey(key);
}

bool CFinishedRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    // The key bound to this notice only dismisses it; it starts no new call.
    if (!IsCallKey(key->GetDsskeyType()))
        return false;
    m_pSession->Close();
    return true;
}
