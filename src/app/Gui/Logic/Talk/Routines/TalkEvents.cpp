// Events of an answered call: messages of the SIP client, actions of the user, timers.
#include <utility>
#include "Account.h"
#include "ActionUR.h"
#include "CallFunctions.h"
#include "EventTable.h"
#include "NetworkConfRoutine.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "messageData.h"
#include "parking.h"
#include "trace.h"

// Any message but the result of a transfer ends the alert of a failed transfer.
bool CTalkRoutine::OnSIPMsg(msgObject& msg)
{
    // Messages that need the same reaction share a handler, which tells them apart by their id
    // where it matters.
    static const EventRow<CTalkRoutine, uint32_t, msgObject&> kMessages[] = {
        {PHONE_MSG_CALL_ESTABLISHED_PREVIEW, &CTalkRoutine::OnPreview},
        {PHONE_MSG_CALL_RINGBACK,            &CTalkRoutine::OnRingback},
        {PHONE_MSG_CALL_ESTABLISHED,         &CTalkRoutine::OnEstablished},
        {PHONE_MSG_CALL_SESSION_PROGRESS,    &CTalkRoutine::OnEstablished},
        {PHONE_MSG_CALL_REMOTE_HOLD,         &CTalkRoutine::OnRemoteHold},
        {PHONE_MSG_CALL_FAIL,                &CTalkRoutine::OnFail},
        {PHONE_MSG_CALL_FORWARDED,           &CTalkRoutine::OnRemoteInfo},
        {PHONE_MSG_CALLEE_ID,                &CTalkRoutine::OnRemoteInfo},
        {PHONE_MSG_CALL_BE_TRANSFERED,       &CTalkRoutine::OnBeTransferred},
        {PHONE_MSG_CALL_REPLACED,            &CTalkRoutine::OnReplaced},
        {PHONE_MSG_CALL_FINISHED,            &CTalkRoutine::OnFinished},
        {PHONE_MSG_CLICK_TO_DIAL,            &CTalkRoutine::OnClickToDial},
        {PHONE_MSG_I_FRAME_SYNC_REQUEST,     &CTalkRoutine::OnPictureRequest},
        {PHONE_MSG_TRANSFER_RESULT,          &CTalkRoutine::OnTransferResult},
    };
    // Must be read before the alert is ended, and is still needed for the result.
    const bool alertEnds = IsTranFailed() && msg.id != PHONE_MSG_TRANSFER_RESULT;
    if (alertEnds)
        ExitTransFailedAlert();
    // The lookup stands first, because with alertEnds in front the short circuit would skip the
    // handler whenever an alert ends.
    return callRow(kMessages, this, msg.id, msg) || alertEnds;
}

// A call held by the user stays silent, so early media does not restart it.
bool CTalkRoutine::OnPreview(msgObject& msg)
{
    return !m_pCallInfo->m_bLocalHold && ReStartTalk(recordOf<VOICE_PARAM>(msg));
}

// The far end's server is ringing another party on its behalf.
bool CTalkRoutine::OnRingback(msgObject& msg)
{
    // OnEstablished then only stores the media parameters, if there are any, for the time when the
    // call is resumed.
    if (m_pCallInfo->m_eTalkState == TS_HOLD)   // no tone: the user may be in another call
        return OnEstablished(msg);
    ProcessRingbackSIPMsg(msg);
    // With early media the far end sends its own sound and the phone plays no tone, so there is
    // none for StopRingback to stop.
    m_playsRingback = !m_pCallInfo->m_bEarlyMedia;
    return true;
}

void CTalkRoutine::StopRingback()
{
    // The exchange clears the flag in the same step, so a second call does nothing and cannot stop
    // a tone that someone else has started since. The tone must be the one that matches the
    // ringback type.
    if (std::exchange(m_playsRingback, false))
        voice_StopTone(m_pCallInfo->m_bRingbackType2 ? TONE_RINGBACK_ALTERNATIVE : TONE_RINGBACK);
}

// New media parameters. A held call uses them when it is resumed.
bool CTalkRoutine::OnEstablished(msgObject& msg)
{
    const auto* param = recordOf<VOICE_PARAM>(msg);
    if (m_pCallInfo->m_eTalkState != TS_TALK) {
        // A message without parameters keeps those that the call already has.
        if (param)
            m_pCallInfo->SetMedia(*param);
        app_log(MODULE_TALK, 6, "received PHONE_MSG_CALL_ESTABLISHED, but not in TS_TALK!\n");
        return false;
    }
    // A ringback tone may still be playing from OnRingback and must end before the voice starts.
    voice_StopTone(TONE_ANY);
    return ReStartTalk(param);
}

bool CTalkRoutine::OnRemoteHold(msgObject& msg)
{
    const bool held = msg.lParam != 0;
    // A repeated message changes nothing, so the action URL is not sent twice for one hold.
    if (held == m_pCallInfo->m_bRemoteHold)
        return true;
    m_pCallInfo->SetRemoteHold(held, recordOf<VOICE_PARAM>(msg));
    SetTalkState();
    m_pCallInfo->SendActionURL(held ? AU_REMOTE_HOLD : AU_REMOTE_UNHOLD, m_pSession);
    Core().SetLight();
    // After the far end resumes, the voice parameters must be set before the voice restarts below.
    if (!held)
        m_pCallInfo->SetVPMParam();
    // If the user holds the call as well, it stays silent until the user resumes it.
    if (!m_pCallInfo->m_bLocalHold)
        RestartVoice();
    return true;
}

bool CTalkRoutine::OnFail(msgObject& msg)
{
    // The target of a transfer shows no failure of its own and ends as if it had finished.
    if (IsTarget())
        return OnFinished(msg);
    ProcessAfterCallFinished({CALL_END_FAILED, GetCodeShowInfo(msg)}, true, true, true);
    return true;
}

// Returns false even after a change, since the redraw has already been scheduled with a delay.
bool CTalkRoutine::OnRemoteInfo(msgObject& msg)
{
    if (ReplaceRemoteInfo(msg))
        Core().DelayUpdateUI(200);              // redraws after the delay
    if (msg.id == PHONE_MSG_CALL_FORWARDED)
        m_pCallInfo->SendActionURL(AU_REMOTE_FORWARD, m_pSession);
    return false;
}

bool CTalkRoutine::OnBeTransferred(msgObject& msg)
{
    // While this call is itself being transferred, the call named in the message is hung up
    // instead of being followed.
    if (!IsTransferring())
        BeTransferred(msg);
    else                                        // one transfer at a time
        GetBindAccount()->CallHangUp(static_cast<int>(msg.lParam));
    return true;
}

// Another call replaces this one.
bool CTalkRoutine::OnReplaced(msgObject& msg)
{
    // If the replacement fails, the call keeps its state and its voice.
    if (!ReplaceCall(msg))
        return true;
    SetTalkState();
    if (!m_pCallInfo->m_bLocalHold)
        m_pSession->OnSubSessionChanged(m_pSession);
    return true;
}

// If a call ends while it is being transferred, the transfer has succeeded.
bool CTalkRoutine::OnFinished(msgObject&)
{
    if (IsTarget()) {                           // the other call gets the result
        m_pSession->Close();
        return true;
    }
    if (IsTransferring()) {
        // Success is assumed only if the server had been asked and the connection was not lost. If
        // the call ends before that, it is just hung up.
        if (m_transfer->step == Transfer::ASKED && !m_pCallInfo->m_bLost)
            OnTransferred(*m_transfer);
        m_pSession->HangUp();
        return true;
    }
    ProcessAfterCallFinished({CALL_END_TALKED}, false, false, !m_pCallInfo->m_bInNetworkConf);
    // When a server conference starts, the joined calls end one after the other. If the conference
    // is in focus but on hold, it resumes here.
    CBaseSession* const inFocus = Sessions().GetFocusedSession();
    if (routineOf<CNetworkConfRoutine>(inFocus) && inFocus->IsInHold())
        inFocus->ResumeByItself();
    return true;
}

// A computer may hold and resume calls that are not in focus. After a hold, a call that rings in focus may ring aloud.
bool CTalkRoutine::OnClickToDial(msgObject& msg)
{
    const bool hold = msg.lParam != 0;
    // A request for the state that the call already has is left unhandled, as is one that
    // HoldRoutine refuses.
    if (hold == m_pCallInfo->m_bLocalHold || !HoldRoutine(hold))
        return false;
    if (CBaseSession* const inFront = Sessions().GetFocusedSession(); hold && inFront)
        inFront->RefreshSession();
    return true;
}

bool CTalkRoutine::OnPictureRequest(msgObject&)
{
    // Asks for a full picture, so that the far end can decode the video again. Nothing on the
    // screen changes, hence false.
    voice_ResendIFrame(m_pCallInfo->m_iCallID);
    return false;
}

// The server answers in order. A cancelled transfer may have succeeded all the same.
bool CTalkRoutine::OnTransferResult(msgObject& msg)
{
    const bool works = msg.lParam == 0;
    // Cancelled transfers were asked for first, so their results come first. With one cancelled
    // and one pending, the first result belongs to the cancelled one and the second to m_transfer.
    if (!m_cancelledTransfers.empty()) {
        // Ownership moves to a local pointer before the queue drops its entry, so the transfer is
        // still valid for OnTransferred and is freed on return.
        const std::unique_ptr<Transfer> former = std::move(m_cancelledTransfers.front());
        m_cancelledTransfers.pop_front();
        if (works) {
            OnTransferred(*former);
            m_pSession->HangUp();
        }
        return works;
    }
    if (!IsTransferring())
        return false;
    if (!works) {
        // The call itself goes on after a failed transfer, and the user can try again.
        OnTransferFailed();
        return true;
    }
    // The success is recorded while the transfer and its target still exist. Both sessions are
    // closed only after that.
    OnTransferred(*m_transfer);
    m_transfer->ringingCall = -1;
    if (CTalkRoutine* const target = GetTarget())
        target->m_pSession->Close();
    if (configParser_GetConfigInt("HangUpAfterSuccessTrans"))
        m_pSession->HangUp();
    else
        m_pSession->Close();
    return true;
}

// The user

bool CTalkRoutine::OnActionEvent(const DataUI2Logic& action)
{
    // The five hold actions share one handler, which derives the wanted state and the type of hold
    // from the action.
    static const EventRow<CTalkRoutine, TALK_ACTION_TYPE, const DataUI2Logic&> kActions[] = {
        {TALK_ACTION_TEXT_CHANGE,     &CTalkRoutine::OnText},
        {TALK_ACTION_SEND,            &CTalkRoutine::OnPark},
        {TALK_ACTION_PARK,            &CTalkRoutine::OnPark},
        {TALK_ACTION_GROUP_PARK,      &CTalkRoutine::OnGroupPark},
        {TALK_ACTION_CANCEL,          &CTalkRoutine::OnCancel},
        {TALK_ACTION_NEWCALL,         &CTalkRoutine::OnNewCall},
        {TALK_ACTION_HOLD,            &CTalkRoutine::OnHold},
        {TALK_ACTION_UNHOLD,          &CTalkRoutine::OnHold},
        {TALK_ACTION_HOLD_SWITCH,     &CTalkRoutine::OnHold},
        {TALK_ACTION_PUBLIC_HOLD,     &CTalkRoutine::OnHold},
        {TALK_ACTION_PRIVATE_HOLD,    &CTalkRoutine::OnHold},
        {TALK_ACTION_SWAP,            &CTalkRoutine::OnSwap},
        {TALK_ACTION_MUTE,            &CTalkRoutine::OnMute},
        {TALK_ACTION_TRAN,            &CTalkRoutine::OnTransfer},
        {TALK_ACTION_TRAN_TO_SESSION, &CTalkRoutine::OnTransferToSession},
        {TALK_ACTION_CONF,            &CTalkRoutine::OnConference},
        {TALK_ACTION_RESIZE_VIDEO,    &CTalkRoutine::OnResizeVideo},
        {TALK_ACTION_LOCAL_VIDEO_OFF, &CTalkRoutine::OnLocalVideo},
        {TALK_ACTION_LOCAL_VIDEO_ON,  &CTalkRoutine::OnLocalVideo},
        {TALK_ACTION_PRE_KEYPRESS,    &CTalkRoutine::OnExitAlert},
        {TALK_ACTION_EXIT_ALERT,      &CTalkRoutine::OnExitAlert},
        {TALK_ACTION_DOOR_VIDEO,      &CTalkRoutine::OnDoor},
        {TALK_ACTION_MOBOTIX_CTRL,    &CTalkRoutine::OnDoor},
        {TALK_ACTION_OPEN_DOOR,       &CTalkRoutine::OnDoor},
        {TALK_ACTION_GROUP_LISTEN,    &CTalkRoutine::OnGroupListen},
        {TALK_ACTION_FLASH,           &CTalkRoutine::OnFlash},
    };
    // A mere change of focus on the screen says nothing about the user, so alerts stay. Any other
    // action clears both before its handler runs, so that a new failure reported by the handler is
    // not wiped out.
    if (action.eAction != TALK_ACTION_UI_FOCUS) {               // the user has noticed the alert
        ExitTransFailedAlert();
        ExitParkFailed();
    }
    return callRow(kActions, this, action.eAction, action);
}

bool CTalkRoutine::OnText(const DataUI2Logic& action)
{
    const auto* text = action.pData.As<std::string>();
    // Text of another type gives null and is ignored like unchanged text.
    if (!text || *text == m_strParkTarget)
        return false;
    m_strParkTarget = *text;
    return true;
}

// Works in two steps: the first action opens the entry, the second parks the call. With 70 typed
// in between and no target in the action, OnText has stored 70 and Park gets it.
bool CTalkRoutine::OnPark(const DataUI2Logic& action)
{
    const auto* target = action.pData.As<DialTarget>();
    if (m_bParkMode)
        Park(target ? target->strNumber : m_strParkTarget);
    else
        EstablishPark();
    return true;
}

// The group is not chosen by the user, so this needs no entry and parks at once.
bool CTalkRoutine::OnGroupPark(const DataUI2Logic&)
{
    callPark_GroupCallPark(m_pCallInfo->m_iCallID, m_pCallInfo->m_tRemoteInfo.m_strNumber,
                           m_pCallInfo->GetAccountID());
    return true;
}

bool CTalkRoutine::OnCancel(const DataUI2Logic& action)
{
    constexpr unsigned kNotWhenHeld = 2;
    // One press undoes one step, the innermost first: the park entry, then a pending transfer,
    // then the call itself. With kNotWhenHeld a call on hold is spared, but an open park entry is
    // still closed.
    if (m_bParkMode)
        ExitPrePark();
    else if (m_pCallInfo->m_bLocalHold && action.wParam == kNotWhenHeld)
        return false;
    else if (IsTransferring())
        HidePendingTransfer();
    else
        m_pSession->HangUp();
    return true;
}

bool CTalkRoutine::OnNewCall(const DataUI2Logic&)
{
    EstablishNewDial(false);
    return true;
}

bool CTalkRoutine::OnHold(const DataUI2Logic& action)
{
    // The state opposite to the present one. Hold and unhold ask for a fixed state, while the
    // other three actions switch: on a held call they give false and resume it, on an active one
    // true and hold it.
    const bool other = !m_pCallInfo->m_bLocalHold;
    const bool hold = action.eAction == TALK_ACTION_HOLD || (action.eAction != TALK_ACTION_UNHOLD && other);
    const HOLD_TYPE shared = action.eAction == TALK_ACTION_PRIVATE_HOLD ? HT_PRIVATE : HT_NORMAL;
    // Resuming the call means going back to the far end, so a transfer under way is given up
    // first.
    if (!hold)
        CancelTransfer();
    return HoldRoutine(hold, action.eAction == TALK_ACTION_PUBLIC_HOLD ? HT_PUBLIC : shared);
}

bool CTalkRoutine::OnSwap(const DataUI2Logic&)
{
    SwapToAnother();
    return true;
}

bool CTalkRoutine::OnMute(const DataUI2Logic&) { return m_pSession->OnMuteKey(); }

bool CTalkRoutine::OnTransfer(const DataUI2Logic&)
{
    // With this setting the transfer is left to the far side, which gets tones, so the phone's own
    // conditions are not checked.
    if (configParser_GetConfigInt("EnableDTMFReplaceTran")) {
        SendTranDTMF();
        return true;
    }
    if (!IsAllowTran())
        return false;
    EstablishTran();
    return true;
}

bool CTalkRoutine::OnTransferToSession(const DataUI2Logic& action)
{
    return TransferToSession(static_cast<int>(action.wParam));
}

bool CTalkRoutine::OnConference(const DataUI2Logic&)
{
    // EstablishConf does not repeat these checks and relies on them, for instance on the account
    // having a conference address.
    if (!IsAllowConf())
        return false;
    EstablishConf();
    return true;
}

bool CTalkRoutine::OnResizeVideo(const DataUI2Logic& action)
{
    const auto* layout = action.pData.As<VideoLayout>();
    // An empty list is refused before front() is used, which needs at least one element. Only the
    // first remote picture is resized.
    return layout && !layout->remote.empty() && ReseizeVideo(layout->remote.front(), layout->local);
}

bool CTalkRoutine::OnLocalVideo(const DataUI2Logic& action)
{
    // The camera is left alone while either side holds the call, but the action still counts as
    // handled.
    if (m_pCallInfo->m_bLocalHold || m_pCallInfo->m_bRemoteHold)
        return true;
    return ControlLocalVideo(action.eAction == TALK_ACTION_LOCAL_VIDEO_OFF);
}

bool CTalkRoutine::OnDoor(const DataUI2Logic& action)
{
    if (action.eAction == TALK_ACTION_OPEN_DOOR)
        OpenDoor();
    else if (action.eAction == TALK_ACTION_MOBOTIX_CTRL)
        SetMobotixControl(static_cast<MOBOTIX_DEVICE_CTRL_TYPE>(action.wParam));
    else
        m_pCallInfo->m_bDoorVideo = action.wParam != 0;
    return true;
}

bool CTalkRoutine::OnGroupListen(const DataUI2Logic&)
{
    if (m_pCallInfo->m_eTalkState != TS_TALK)
        return false;
    // The switch may have no effect, so the channel is compared before and after to tell whether
    // anything changed.
    const CHANNEL_MODE before = voice_GetCurrentChannel();
    voice_SwitchChannel(CHANNEL_GROUP);
    return voice_GetCurrentChannel() != before;                 // unchanged if only the speaker is in use
}

bool CTalkRoutine::OnFlash(const DataUI2Logic&)
{
    // Without an account there is nobody to send the flash to, and the action is unhandled.
    return GetBindAccount() && GetBindAccount()->SendOEMFlash(m_pCallInfo->m_iCallID);
}

// Timers

bool CTalkRoutine::OnTimer(uintptr_t timerId)
{
    static const TimerRow<CTalkRoutine> kTimers[] = {
        {&CTalkRoutine::m_iHoldAlertTimer,    &CTalkRoutine::OnHoldAlert, true},
        {&CTalkRoutine::m_iHoldGuardTimer},
        {&CTalkRoutine::m_iPreDTMFTimer,      &CTalkRoutine::SendAutoDTMF, true},
        {&CTalkRoutine::m_dtmfTimer,          &CTalkRoutine::SendNextDTMF, true},
        {&CTalkRoutine::m_iRecordResultTimer, &CTalkRoutine::OnRecordResultSeen},
    };
    // The timers of transfers belong to the Transfer objects, which come and go, so the table of
    // this routine's own timers cannot name them.
    if (m_transfer && m_transfer->timer.Is(timerId)) {
        OnTransferStep();
        return true;
    }
    // A cancelled transfer that gets no answer in time is dropped. If it stayed, the result of the
    // next transfer would be taken for its own.
    if (!m_cancelledTransfers.empty() && m_cancelledTransfers.front()->timer.Is(timerId)) {
        m_cancelledTransfers.pop_front();
        return true;
    }
    return callTimer(kTimers, this, timerId);
}

void CTalkRoutine::OnHoldAlert()
{
    // While the alert of a failed transfer shows, the reminder of the held call stops altogether
    // and does not just skip one tone.
    if (IsTranFailed())
        CancelHoldAlertTimer();
    else if (IsPlayHoldAlert())                 // on the speaker if no call is active: the headset may be off
        voice_PlayTone(TONE_PARK, 300, Sessions().GetActiveSession() ? CHANNEL_AUTO : CHANNEL_HANDFREE, 1);
}
