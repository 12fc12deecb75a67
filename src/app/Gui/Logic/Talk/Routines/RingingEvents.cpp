// Events of an incoming call: timers, messages of the SIP client, actions of the user.
#include "Account.h"
#include "ActionUR.h"
#include "CallFunctions.h"
#include "EventTable.h"
#include "InputHook.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "messageData.h"

// Timers

bool CRingingRoutine::OnTimer(uintptr_t timerId)
{
    static const TimerRow<CRingingRoutine> kTimers[] = {
        {&CRingingRoutine::m_iAutoRefuseTimer,      &CRingingRoutine::OnAutoRefuse},
        {&CRingingRoutine::m_iRefuseCallTimer,      &CRingingRoutine::RefuseIncomingCall},
        {&CRingingRoutine::m_iAutoAnswerTimer,      &CRingingRoutine::OnAutoAnswer},
        {&CRingingRoutine::m_iAnswerTimer,          &CRingingRoutine::OnNoConfirmation},
        {&CRingingRoutine::m_iFWDTimer,             &CRingingRoutine::OnForward},
        {&CRingingRoutine::m_iIntercomToneTimer,    &CRingingRoutine::OnIntercomTone},
        {&CRingingRoutine::m_ringWaitTimer,         &CRingingRoutine::EndRingWait},
        {&CRingingRoutine::m_iAutoIgnoreTimer,      &CRingingRoutine::OnAutoIgnore},
        {&CRingingRoutine::m_iCallWaitingToneTimer, &CRingingRoutine::OnCallWaitingTone, true},
        {&CRingingRoutine::m_waitingToneEnd,        &CRingingRoutine::OnWaitingToneEnd},
    };
    return callTimer(kTimers, this, timerId);
}

// Messages

bool CRingingRoutine::OnSIPMsg(msgObject& msg)
{
    static const EventRow<CRingingRoutine, uint32_t, msgObject&> kMessages[] = {
        {PHONE_MSG_CALL_ESTABLISHED_PREVIEW, &CRingingRoutine::OnEstablished},
        {PHONE_MSG_CALL_ESTABLISHED,         &CRingingRoutine::OnEstablished},
        {PHONE_MSG_CALL_SESSION_PROGRESS,    &CRingingRoutine::OnEstablished},
        {PHONE_MSG_CALL_RINGBACK,            &CRingingRoutine::OnRingback},
        {PHONE_MSG_CALL_FAIL,                &CRingingRoutine::OnFail},
        {PHONE_MSG_CALL_FORWARDED,           &CRingingRoutine::OnForwarded},
        {PHONE_MSG_CALL_BE_TRANSFERED,       &CRingingRoutine::OnBeTransferred},
        {PHONE_MSG_CALL_REPLACED,            &CRingingRoutine::OnReplaced},
        {PHONE_MSG_CALL_FINISHED,            &CRingingRoutine::OnFinished},
        {PHONE_MSG_CALLEE_ID,                &CRingingRoutine::ReplaceRemoteInfo},
        {PHONE_MSG_CLICK_TO_DIAL,            &CRingingRoutine::OnClickToDial},
    };
    return callRow(kMessages, this, msg.id, msg);
}

bool CRingingRoutine::OnEstablished(msgObject& msg)
{
    if (msg.id == PHONE_MSG_CALL_ESTABLISHED)
        Core().DelayUpdateUI(50);
    m_pCallInfo->SendActionURL(AU_ESTABLISHED, m_pSession);
    Established(&msg);
    return true;
}

bool CRingingRoutine::OnRingback(msgObject& msg)
{
    constexpr int kWithVoice = 1;
    if (msg.lParam == kWithVoice) {
        Established(&msg);
    } else {
        m_pCallInfo->m_bEarlyMedia = false;
        m_pSession->EnterRoutine(ROUTINE_RINGBACK);
    }
    return true;
}

bool CRingingRoutine::OnFail(msgObject& msg)
{
    if (!m_bAnswered)
        m_pCallInfo->m_eCallType = CALL_TYPE_MISSED;
    ProcessAfterCallFinished({CALL_END_FAILED, GetCodeShowInfo(msg)}, true, false, false);
    return true;
}

bool CRingingRoutine::OnBeTransferred(msgObject& msg)
{
    BeTransferred(msg);
    return true;
}

// Another call replaces this one, and may request an auto answer itself.
bool CRingingRoutine::OnReplaced(msgObject& msg)
{
    m_pCallInfo->m_iCallID = static_cast<int>(msg.lParam);
    const auto* caller = recordOf<sipua_ext_user_info_t>(msg);
    if (!caller)
        return true;
    m_pCallInfo->SetRemoteInfo(caller);
    GetIncomingCallPic(*caller);
    GetFWDDisplay(*caller);
    ProcessAutoAnswer(caller);
    return true;
}

bool CRingingRoutine::OnFinished(msgObject& msg)
{
    if (msg.lParam == -1)
        m_pCallInfo->m_bSaveCallLog = false;
    m_pCallInfo->SendActionURL(AU_CALL_REMOTE_CANCELED, m_pSession);
    m_pCallInfo->m_eCallType = CALL_TYPE_MISSED;
    m_pSession->Close();
    return true;
}

bool CRingingRoutine::OnClickToDial(msgObject& msg)
{
    if (!m_bAllowRemoteAnswer || msg.lParam != 0 || m_bAnswered)
        return true;
    if (IsInFWD())
        ExitPreFWD();
    AnswerIncomingCall(true, CALL_AV_DEFAULT);
    return true;
}

// The user

bool CRingingRoutine::OnActionEvent(const DataUI2Logic& action)
{
    switch (action.eAction) {
        case TALK_ACTION_TEXT_CHANGE:
            return action.pData.As<std::string>() && OnTextChange(*action.pData.As<std::string>());
        case TALK_ACTION_SEND:
            if (const auto* target = action.pData.As<DialTarget>())
                ForwardIncomingCall(Core().NumberToCall(GetBindAccount(), *target).c_str());
            else
                ForwardIncomingCall(nullptr);
            return true;
        case TALK_ACTION_CANCEL:
            Cancel();
            return true;
        case TALK_ACTION_ANSWER:
            AnswerIncomingCall(true, CALL_AV_DEFAULT);
            return true;
        case TALK_ACTION_REJECT:
            RefuseIncomingCall();
            return true;
        case TALK_ACTION_IGNORE:
            IgnoreCurrentSession();
            return true;
        case TALK_ACTION_FORWARD:
            EnterPreFWD();
            return true;
        case TALK_ACTION_PRE_KEYPRESS:
            CancelAutoIgnoreTimer();
            return true;
        case TALK_ACTION_VOLUME_CHANGE:
            return OnVolumeChange(static_cast<int>(action.wParam));
        case TALK_ACTION_RESUME_RING:
            return ResumeRing();
        case TALK_ACTION_CALL_INFO:
            EnterCallInfo();
            return true;
        default:
            return false;
    }
}

void CRingingRoutine::Cancel()
{
    if (IsInFWD())
        ExitPreFWD();
    else if (m_bInCallInfo)
        ExitrCallInfo();
    else
        RefuseIncomingCall();
}

bool CRingingRoutine::ProcessChannelKey(int key)
{
    switch (key) {
        case PHONE_KEY_ON_HOOK:
            if (!m_bAnswered) {
                if (!Sessions().IsAllSessionRinging())          // since answering opens no voice channel in this case
                    voice_SwitchChannel(CHANNEL_AUTO);
                return true;
            }
            RefuseIncomingCall();
            KeepChannelForOthers();
            return true;
        case PHONE_KEY_EHS_CLOSE:               // instead of EHS_OPEN if the headset's link was open before the call
        case PHONE_KEY_HEADSET:
            voice_SwitchChannel(voice_IsCallCenterMode() && voice_GetHandsetStatus() ? CHANNEL_TWO_HEADSETS
                                                                                     : CHANNEL_HEADSET);
            [[fallthrough]];
        case PHONE_KEY_HANDFREE:
        case PHONE_KEY_OFF_HOOK:
        case PHONE_KEY_EHS_OPEN:
            AnswerIncomingCall(false, CALL_AV_DEFAULT);
            return true;
        default:
            return false;
    }
}
