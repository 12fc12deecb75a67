/*
 * Runs an answered call: its hold state, its audio, and its digit and channel keys. The flags
 * m_bLocalHold and m_bRemoteHold in the shared call info are the source of the state; SetTalkState
 * derives m_eTalkState from them and so has to follow a change. HoldRoutine is the way in for hold
 * and resume: it sends the request through SendHold, then stops the audio or hands over to
 * ResumeVoice. ReStartTalk takes new media parameters and restarts the voice only where needed. A
 * pending transfer blocks resuming, the hold reminder and digit entry.
 */
#include "TalkRoutine.h"
#include <algorithm>
#include <utility>
#include "Account.h"
#include "ActionUR.h"
#include "Bluetooth.h"
#include "CallFunctions.h"
#include "DsskeyBindManager.h"
#include "InputHook.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "trace.h"

void CTalkRoutine::AfterRoutineCreate(const RoutineData&)
{
    TakeChannelFromRing();
    SetTalkState();
    m_pCallInfo->SetOriginalRemoteInfo();
    Core().StopAutoRedial();
    SetPreDTMFDelayTimer();
    // The wish for a conference is cleared even if IsAllowConf refuses it, so it cannot take
    // effect later by surprise.
    if (std::exchange(m_pCallInfo->m_bConfOnTalk, false) && IsAllowConf())
        EstablishConf();
    Bluetooth_AnswerCall();
}

void CTalkRoutine::BeforeRoutineDestroy()
{
    StopRingback();
    if (m_pCallInfo->m_eTalkState != TS_HOLD)
        StopTalk();
    ExitTransFailedAlert();
    // When this time runs out, the target takes the transfer as failed, and OnTransferStep brings
    // it back to the user with a recall.
    if (CTalkRoutine* const target = GetTarget())
        target->m_transfer->timer.Start(3000);  // if the two are connected, the target ends before that
}

void CTalkRoutine::OnFocusEvent(bool focused)
{
    app_log(MODULE_TALK, 6, "[CTalkRoutine::OnFocusEvent] bFocused=%d\n", focused);
    UpdateRecordStatus(focused);
    if (!focused)
        ExitTransFailedAlert();                 // it would disturb the call that the user has switched to
}

// The local hold wins: a call held from both ends is TS_HOLD, and becomes TS_HELD once the user
// resumes it while the far end still holds.
void CTalkRoutine::SetTalkState()
{
    StopRingback();
    const TALK_STATE other = m_pCallInfo->m_bRemoteHold ? TS_HELD : TS_TALK;
    m_pCallInfo->m_eTalkState = m_pCallInfo->m_bLocalHold ? TS_HOLD : other;
}

// Fills a member and returns its address, so the next call overwrites what the screen was given.
// Park mode has a record of its own, as it shows a dial screen instead of the call.
TalkScreenRecord CTalkRoutine::GetDataToUI()
{
    if (m_bParkMode) {
        m_tParkDialData.eDialType = DIAL_TYPE_PARK;
        m_tParkDialData.strNumber = m_strParkTarget;
        m_tParkDialData.pCallInfo = m_pCallInfo;
        return &m_tParkDialData;
    }
    m_tTalkingData.m_eTranStatus = GetTranStatus();
    m_tTalkingData.m_bAllowTran = IsAllowTran();
    m_tTalkingData.m_bAllowConf = IsAllowConf();
    m_tTalkingData.m_bAllowSwap = IsAllowSwap();
    m_tTalkingData.m_bPreConf = m_pSession->InPreConf();
    m_tTalkingData.m_bTranFailed = IsTranFailed();
    m_tTalkingData.m_pCallInfo = m_pCallInfo;
    m_tTalkingData.m_bEncrypted = m_pCallInfo->IsSRTPEncrypt();
    return &m_tTalkingData;
}

TRAN_STATUS CTalkRoutine::GetTranStatus()
{
    const TRAN_STATUS requested = m_transfer ? TRAN_REQUESTED : TRAN_NONE;
    return m_pSession->InTransfer() ? TRAN_SETUP : requested;
}

// Hold

bool CTalkRoutine::HoldRoutine(bool hold, HOLD_TYPE type, bool inConf)
{
    // Returns false if nothing changes, which callers use to see whether a hold really happened;
    // ReferTo waits for the far end only then. ReturnToUser clears the local flag first to get
    // past this check.
    if (hold == m_pCallInfo->m_bLocalHold || (!hold && IsTransferring())) {
        app_log(MODULE_TALK, 6, "[TALK] Current Routine is already hold or unhold!\n");
        return false;
    }
    // Refuses a second resume within 300 ms. Holding is not limited, and neither are calls in a
    // local conference, whose members may be resumed together.
    if (!hold && !m_pSession->InLocalConf()) {
        if (m_iHoldGuardTimer.IsRunning())
            return false;
        m_iHoldGuardTimer.Start(300);
    }
    // Other calls are held before this one gets its voice back. Members of a conference skip this,
    // or they would hold each other.
    if (!hold && !inConf)
        Sessions().HoldAllSession(m_pSession);
    if (m_pSession->BeMulticastPage())
        return HoldPagingTalk(hold);

    SendHold(hold, type);
    m_pCallInfo->SetLocalHold(hold);
    SetTalkState();
    if (hold) {
        StopTalk(true);
        // In a conference only the first member starts the reminder, so that the user hears one
        // and not one per member.
        if (!inConf || m_pSession->IsFirstSubInConf())
            SetHoldAlertTimer();
    } else {
        m_pSession->ResetSince();
        ResumeVoice();
    }
    m_pCallInfo->SendActionURL(hold ? AU_HOLD : AU_UNHOLD, m_pSession);
    if (!inConf)
        Core().Keys().ProcessAfterBind(m_pSession);
    Core().SetLight();
    if (!hold && !inConf)
        Sessions().ShowActiveCall(m_pSession);
    return true;
}

void CTalkRoutine::SendHold(bool hold, HOLD_TYPE type)
{
    // Public and private holds of a shared line carry the appearance index. The length includes
    // the closing zero: "appearance-index=3" has 18 characters, so 19 is passed.
    if (type != HT_NORMAL && m_pCallInfo->GetBLAType() == BLA_APPEARANCES) {
        const std::string appearance = "appearance-index=" + std::to_string(m_pCallInfo->m_iBLAIndex);
        app_log(MODULE_TALK, 6, "[TALK] HoldRoutine:[hold:%d] [str:%s]\n", hold, appearance.c_str());
        GetBindAccount()->PostSIPClientThreadMsgEx(type == HT_PUBLIC ? SIP_REQ_PUBLIC_HOLD : SIP_REQ_PRIVATE_HOLD,
                                                   m_pCallInfo->m_iCallID, hold,
                                                   static_cast<int>(appearance.size()) + 1, appearance.c_str());
        return;
    }
    // With this setting, a call already held by the far end sends no request if an intercom call
    // came in. The flag is cleared here, so the exception holds for one request only.
    if (type == HT_NORMAL && m_pCallInfo->m_bRemoteHold && Core().GetCallInIntercom() &&
        configParser_GetConfigInt("NotHoldByIntercomCall")) {
        Core().SetCallInIntercom(false);
        return;
    }
    m_pCallInfo->SendHoldMsg(hold);
}

// Encrypted calls and door phones stay silent until the far end's answer brings the new keys or the address.
void CTalkRoutine::ResumeVoice()
{
    CancelHoldAlertTimer();
    voice_SwitchEHSStatus();
    // While the far end holds, there is nothing to hear, so the voice is not restarted.
    if (m_pCallInfo->m_bRemoteHold)
        return;
    StopTalk();                                 // the media engine may only have held the audio
    const VOICE_PARAM& media = m_pCallInfo->m_tVPMParam;
    // A non-empty key text in either direction marks the call as encrypted. Read before
    // SetVPMParam works on the same structure.
    m_pCallInfo->m_bMediaPending = m_pCallInfo->m_iDoorPhoneType != 0 || *media.audioSrtpEnc || *media.audioSrtpDec;
    m_pCallInfo->SetVPMParam();
    Core().ProcessBeforeAnswerCall(m_pSession);
}

bool CTalkRoutine::ReStartTalk(const VOICE_PARAM* param)
{
    if (!param)
        return false;
    VOICE_PARAM& known = m_pCallInfo->m_tVPMParam;
    // Copies the rectangles into the known parameters first, so that a difference in them alone
    // does not count as new media and interrupt the voice.
    std::copy(std::begin(param->remoteRect), std::end(param->remoteRect), known.remoteRect);
    std::copy(std::begin(param->localRect), std::end(param->localRect), known.localRect);
    if (m_pCallInfo->m_bTalkStarted && !m_pCallInfo->m_bEngineHold && VoiceParamCompare(param, &known))
        return false;
    m_pCallInfo->SetMedia(*param);
    RestartVoice();
    return true;
}

void CTalkRoutine::RestartVoice()
{
    if (m_pCallInfo->m_bEngineHold)
        StopTalk();
    // Door phones need their network set up before the talk starts. The flag is set only if that
    // succeeds, but StartTalk follows in either case.
    if (m_pCallInfo->m_iDoorPhoneType != 0 && voice_SetupNetwork(m_pCallInfo->m_iCallID, &m_pCallInfo->m_tVPMParam))
        m_pCallInfo->m_bNetworkSetUp = true;
    StartTalk();
}

// Reminder of a held call

void CTalkRoutine::SetHoldAlertTimer()
{
    if (configParser_GetConfigInt("PlayHoldToneSwitch") == 0)
        return;
    const int seconds = configParser_GetConfigInt("PlayHoldToneDelay");
    // A delay of 10 gives 10001 ms; a delay of 0 falls back to 30 seconds.
    m_iHoldAlertTimer.Start(seconds ? seconds * 1000 + 1 : 30000);
}

bool CTalkRoutine::IsPlayHoldAlert() const
{
    // A conference member is seldom in focus itself, so a visible host in focus counts as well.
    // Hidden calls and those being transferred stay quiet.
    CBaseSession* const host = m_pSession->GetHostSession();
    return !IsTransferring() && ((m_pSession->IsFocusedSession() && !m_pSession->IsHide()) ||
                                 (host && host->IsFocusedSession() && !host->IsHide()));
}

// Swap

bool CTalkRoutine::IsAllowSwap()
{
    return Sessions().GetCallCount() == 2 && IsAllowConf();
}

void CTalkRoutine::SwapToAnother()
{
    auto* const other = routineOf<CTalkRoutine>(m_pSession->GetAnotherSession());
    // Nothing is held here: resuming the other call makes its HoldRoutine hold the rest first.
    if (other && IsAllowSwap())
        other->HoldRoutine(false);
}

bool CTalkRoutine::ProcessBeforeCallOut(const std::string&, CAccount*)
{
    // The result is ignored on purpose: a call that is already on hold returns false, and that
    // must not stop the new call.
    HoldRoutine(true);
    return true;
}

// Keys

bool CTalkRoutine::TakesDigits() const
{
    // TS_TALK already rules out a hold from either end.
    return m_pCallInfo->m_bTalkStarted && m_pCallInfo->m_eTalkState == TS_TALK && !m_bParkMode && !IsTransferring() &&
           !m_pSession->BeMulticastPage();
}

// Sends digits as DTMF, unless the number to park at is being entered.
bool CTalkRoutine::ProcessFuncKey(int key, const std::string&, bool& passOn)
{
    const bool parks = m_bParkMode && IsSendDigitKey(key);
    // In park mode the send key takes the typed text as the number to park at. Other digits are
    // not sent as DTMF then, since they belong to that number.
    if (parks) {
        m_strParkTarget = talkUI_GetInputContent();
        Core().ProcessDsskeyAction(m_pSession, TALK_ACTION_SEND, 0, 0, nullptr);
        passOn = false;
    } else if (!m_bParkMode && IsDigitKey(key)) {
        SendDTMF(key);
    }
    return parks;
}

bool CTalkRoutine::ProcessChannelKey(int key)
{
    // With a headset in use and this setting at 0, channel keys are swallowed, so the call goes on
    // unchanged.
    if (voice_GetHeadsetStatus() && configParser_GetConfigInt("HeadSetKeyInTalkSwitch") == 0)
        return true;
    // While a transfer is pending, the user lifts the handset to make another call.
    if (IsTransferring() && (IsChannelKeyToExit(key) || key == PHONE_KEY_OFF_HOOK)) {
        HidePendingTransfer();
        KeepChannelForOthers();
        return true;
    }
    const bool isListening = m_pSession->BeMulticastPage() && !m_pSession->BePageOut();
    const bool lifts = key == PHONE_KEY_OFF_HOOK || key == PHONE_KEY_EHS_OPEN;
    if (isListening && lifts && m_pSession->ProcessIncomingCall(true))
        return true;                            // answers the caller: nobody can speak into a received page
    // A held call is not ended by hanging up; it goes on to the switch below. During a transfer,
    // hanging up can complete it instead, if the setting allows.
    if (!m_pCallInfo->m_bLocalHold && IsChannelKeyToExit(key)) {
        if (m_pSession->InTransfer() && configParser_GetConfigInt("OnhookAttendTranSwitch"))
            m_pSession->TranByHangingUp();
        else
            m_pSession->HangUp();
        KeepChannelForOthers();
        return true;
    }
    switch (key) {
        case PHONE_KEY_ON_HOOK:
            voice_SwitchChannel(CHANNEL_AUTO);
            return true;
        case PHONE_KEY_EHS_CLOSE:
            return true;
        case PHONE_KEY_HANDFREE:
            return voice_IsCallCenterMode() ? CBaseRoutine::ProcessChannelKey(key) : OnSpeakerKey();
        default:
            return CBaseRoutine::ProcessChannelKey(key);
    }
}

bool CTalkRoutine::OnSpeakerKey()
{
    // Returns true even if nothing is switched, so the key counts as handled and the base class
    // does not act on it.
    if (!voice_GetHandsetStatus() || !voice_GetHandfreeStatus() || m_pCallInfo->m_eTalkState != TS_TALK)
        return true;
    const bool group = configParser_GetConfigInt("GroupListenInTalkingEnable") == 1;
    app_log(MODULE_TALK, 6, group ? "CTalkingUI : Open GroupListening\n"
                                  : "CTalkingUI : Forbid GroupListening,Open Handfree\n");
    voice_SwitchChannel(group ? CHANNEL_GROUP : CHANNEL_HANDFREE);
    return true;
}
