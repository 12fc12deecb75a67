#include "RingingRoutine.h"
#include <algorithm>
#include <climits>
#include <cstdio>
#include <map>
#include <optional>
#include "Account.h"
#include "ActionUR.h"
#include "Bluetooth.h"
#include "CallFunctions.h"
#include "CommonAPI.h"
#include "EventTable.h"
#include "InputHook.h"
#include "Manager/TalklogicManager.h"
#include "Sessions/SessionManager.h"
#include "TalkRoutine.h"
#include "awaymode.h"
#include "configParser.h"
#include "messageData.h"
#include "trace.h"

void CRingingRoutine::AfterRoutineCreate(const RoutineData& data)
{
    const auto* given = std::get_if<const sipua_ext_user_info_t*>(&data);
    const sipua_ext_user_info_t* const caller = given ? *given : nullptr;
    OpenRingChannel();
    SetAutoRefuseCallTimer();
    m_bSilenced = m_iRingVolume == 0;
    if (caller) {
        GetFWDDisplay(*caller);
        GetIncomingCallPic(*caller);
    }
    if (ProcessAutoAnswer(caller))
        return;
    SetIntercomToneTimer();
    GetIncomingCallRing(caller);
    GetCallWaitingToneType(caller);
    PlayCallWaitingTone();
    SetFWDTimer();
    if (caller)
        Bluetooth_CallIn(textOf(caller->user).c_str());
}

void CRingingRoutine::OpenRingChannel()
{
    if (!Sessions().IsAllSessionRinging())
        return;
    voice_StopTone(TONE_ANY);
    voice_SwitchChannel(CHANNEL_RING);
}

void CRingingRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    CBaseRoutine::BeforeRoutineDestroy(changeRoutine);
    voice_StopRing();
    if (!Sessions().IsSessionExist<CRingingRoutine>(m_pSession, false) || !Sessions().IsNeedPlayCallWaitingTone())
        StopCallWaitingTone();
    voice_StopTone(TONE_INTERCOM);
    m_pRingFileAction.reset();
}

void CRingingRoutine::Show(SCREEN screen)
{
    static const char* const kDialogs[] = {"CDlgRingingUI", "CDlgDialingUI", "CDlgACDCallInfo"};
    m_eShown = screen;
    m_pSession->ChangeUI(kDialogs[screen]);
}

TalkScreenRecord CRingingRoutine::GetDataToUI()
{
    if (m_eShown == FORWARD_ENTRY) {
        m_dataDial.eDialType = DIAL_TYPE_FORWARD;
        m_dataDial.strNumber = m_strFWDTarget;
        m_dataDial.pCallInfo = m_pCallInfo;
        return &m_dataDial;
    }
    if (m_eShown == CALL_INFO)
        return &m_callCenterInfo;
    m_dataRing.m_bRecall = GetRoutineState() == ROUTINE_RECALL;
    m_dataRing.m_bSilence = BeShowSilence();
    m_dataRing.m_pCallInfo = m_pCallInfo;
    return &m_dataRing;
}

// Answer

bool CRingingRoutine::AnswerIncomingCall(bool switchChannel, CALL_AV_TYPE type)
{
    if (m_bAnswered)
        return false;
    voice_StopRing();
    if (switchChannel && Sessions().IsAllSessionRinging())
        voice_SwitchChannel(m_eAnswerChannel);
    if (const CAccount* account = GetBindAccount()) {
        m_pCallInfo->SendActionURL(AU_ANSWER_NEW_IN_CALL, m_pSession);
        m_bAnswered = true;
        Sessions().HoldAllSession(m_pSession);
        Core().ProcessBeforeAnswerCall(m_pSession);
        account->AcceptCall(m_pCallInfo->m_iCallID, type == CALL_AV_DEFAULT ? account->GetDefaultCallMode() : type);
    }
    m_iAnswerTimer.Start(500);
    return false;
}

void CRingingRoutine::Established(msgObject& msg)
{
    voice_StopTone(TONE_ANY);
    voice_StopRing();
    StartTalkBySIPMsgParam(msg, m_pCallInfo);
    m_pSession->EnterRoutine(ROUTINE_TALKING, m_pCallInfo);
}

void CRingingRoutine::OnNoConfirmation()
{
    voice_StopTone(TONE_ANY);
    voice_StopRing();
    m_pSession->EnterRoutine(ROUTINE_TALKING, m_pCallInfo);
}

// Answers by itself: the account does, it is an intercom call, or the caller asks for it

bool CRingingRoutine::ProcessAutoAnswer(const sipua_ext_user_info_t* caller)
{
    if (!caller)
        return false;
    const int calls = Sessions().GetSessionListSize(true);
    const CAccount* account = GetBindAccount();
    if (account && account->IsAutoAnswerEnable() && calls == 1) {
        if (configParser_GetConfigInt("SpecialAutoAnswerTone") == 0)
            return SetAutoAnswerTimer(account->GetAutoAnswerTime(), true);
        const int delay = configParser_GetConfigInt("AutoAnswerDelay");
        return SetAutoAnswerTimer(932 * (delay >= 1 && delay <= 4 ? delay : 3), true);      // whole tones
    }
    if (!m_pCallInfo->m_bIntercom)
        return AutoAnswerBySIPInfo(caller);
    if (calls == 1 || configParser_GetConfigInt("IntercomBargeSwitch"))
        return SetAutoAnswerTimer(300, true);
    if (calls == 2)
        return false;
    SetRefuseCallTimer();
    return true;
}

namespace {

struct AnswerWish {                             // of the caller
    int ms = 300;
    bool tone = true;
    int mostCalls = 1;                          // with more of them the call rings
    bool inSeconds = false, byDevice = false;
    CHANNEL_MODE channel = CHANNEL_AUTO;
};

CHANNEL_MODE channelOf(const std::string& device)
{
    const bool handset = device == "active" || device == "handset";
    if (handset && voice_GetHandsetStatus())
        return CHANNEL_HANDSET;
    if (handset || device == "headset")
        return voice_GetHeadsetStatus() ? CHANNEL_HEADSET : CHANNEL_HANDFREE;
    return device == "speaker" ? CHANNEL_HANDFREE : CHANNEL_AUTO;
}

// A word, or "SECONDS", "SECONDS;force", "SECONDS;device=NAME;force=true".
std::optional<AnswerWish> readAnswerWish(const std::string& info)
{
    static const std::map<std::string, AnswerWish> kWords = {
        {"urgent", {300, true, 2}}, {"imperious", {300, true, INT_MAX}}, {"silent", {100, false}}, {"normal", {300}}};
    const auto word = kWords.find(info);
    if (word != kWords.end())
        return word->second;

    int seconds = 0;
    char device[100] = "", force[100] = "";
    AnswerWish wish;
    wish.byDevice = info.find(";device=") != std::string::npos;
    wish.inSeconds = !wish.byDevice;
    const int read = wish.byDevice ? sscanf(info.c_str(), "%6d;device=%99[^;];force=%99s", &seconds, device, force)
                                   : sscanf(info.c_str(), "%6d;%99s", &seconds, force);
    if (read < (wish.byDevice ? 3 : 1))
        return std::nullopt;
    if (seconds > 0)
        wish.ms = seconds * 1000;
    if (force == std::string(wish.byDevice ? "true" : "force"))
        wish.mostCalls = INT_MAX;
    wish.channel = channelOf(device);
    return wish;
}

}

bool CRingingRoutine::AutoAnswerBySIPInfo(const sipua_ext_user_info_t* caller)
{
    const std::string info = CommonAPI_TrimWhitespaceFromString(textOf(caller->answerInfo), TRIM_BOTH);
    const int calls = Sessions().GetSessionListSize(true);
    app_log(MODULE_TALK, 6, "[TALK]AutoAnswerBySIPInfo: Info(%s), Session Number(%d)\n", info.c_str(), calls);
    const auto wish = readAnswerWish(info);
    if (!wish)
        return false;
    if (calls > wish->mostCalls) {
        m_bAllowRemoteAnswer = !(wish->inSeconds && calls == 2);
        if (calls > 2 && !wish->byDevice)
            SetRefuseCallTimer();
        return false;
    }
    if (calls > 2 && info == "imperious")
        Sessions().ExitAllSession(m_pSession);
    m_pCallInfo->m_bAutoAnswerBySIPInfo = !wish->tone;
    m_eAnswerChannel = wish->channel;
    return SetAutoAnswerTimer(wish->ms, wish->tone);
}

bool CRingingRoutine::SetAutoAnswerTimer(int ms, bool tone)
{
    m_iAutoAnswerTimer.Start(ms);
    if (tone && !(m_pCallInfo->m_bIntercom && configParser_GetConfigInt("IntercomToneSwitch") == 0))
        voice_PlayToneInTalk(TONE_INTERCOM, 0, CHANNEL_AUTO);
    return true;
}

void CRingingRoutine::OnAutoAnswer()
{
    voice_StopToneInTalk(TONE_INTERCOM);
    AnswerIncomingCall(true, CALL_AV_DEFAULT);
    if (m_pCallInfo->m_bIntercom && configParser_GetConfigInt("IntercomMuteSwitch"))
        m_pSession->SetMute(1, false);
    Sessions().SetFocusSession(m_pSession);
}

// Refusal

void CRingingRoutine::RefuseIncomingCall()
{
    const CAccount* account = GetBindAccount();
    if (account && !m_bAnswered) {
        m_bForwarded = Core().ProcessCallForward(m_pCallInfo->m_pSipAccount, m_pCallInfo->m_iCallID, FORWARD_BUSY);
        if (m_bForwarded) {
            std::string target;
            fwd_GetCallForwardTarget(account->GetAccountId(), FORWARD_BUSY, target);
            LogForwarding(target);
        } else {
            const bool talking = Sessions().IsSessionExist<CTalkRoutine>(nullptr, false);
            m_pCallInfo->SendActionURL(talking ? AU_REJECT_NEW_IN_CALL : AU_REJECT_INCOMING_CALL, m_pSession);
        }
    }
    m_pSession->ExitSession(true, true);
}

void CRingingRoutine::EndCall()
{
    if (m_bAnswered)
        CBaseRoutine::EndCall();
    else if (GetBindAccount() && !m_bForwarded)
        GetBindAccount()->PostSIPClientThreadMsg(SIP_REQ_REFUSE, m_pCallInfo->m_iCallID,
                                                 configParser_GetConfigInt("NormalRefuseCode"));
}

void CRingingRoutine::SetAutoRefuseCallTimer()
{
    const int seconds = std::min(configParser_GetConfigInt("AutoRefuseTime"), INT_MAX / 1000 - 1);
    if (seconds > 0)
        m_iAutoRefuseTimer.Start(1000 * seconds + 1);
}

void CRingingRoutine::OnAutoRefuse()
{
    app_log(MODULE_TALK, 6, "TalkLogic: Refuse incoming call(timeout %d).\n",
            configParser_GetConfigInt("AutoRefuseTime"));
    m_pCallInfo->m_eCallType = CALL_TYPE_MISSED;
    RefuseIncomingCall();
}

// Timers

bool CRingingRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    static const struct {
        IntervalTimer CRingingRoutine::*timer;
        void (CRingingRoutine::*expire)();
        bool redraw;
    } kTimers[] = {
        {&CRingingRoutine::m_iAutoRefuseTimer,   &CRingingRoutine::OnAutoRefuse,     true},
        {&CRingingRoutine::m_iFWDTimer,          &CRingingRoutine::OnForward,        true},
        {&CRingingRoutine::m_iAutoAnswerTimer,   &CRingingRoutine::OnAutoAnswer,     true},
        {&CRingingRoutine::m_iRefuseCallTimer,   &CRingingRoutine::OnRefuse,         true},
        {&CRingingRoutine::m_iAnswerTimer,       &CRingingRoutine::OnNoConfirmation, true},
        {&CRingingRoutine::m_iIntercomToneTimer, &CRingingRoutine::OnIntercomTone,   false},
        {&CRingingRoutine::m_iRingWaitTimer,     &CRingingRoutine::OnRingWait,       false},
    };
    for (const auto& row : kTimers) {
        if (!(this->*row.timer).Is(timerId))
            continue;
        (this->*row.timer).Cancel();
        update = row.redraw;
        (this->*row.expire)();
        return true;
    }
    return false;
}

// Messages

bool CRingingRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    static const EventRow<CRingingRoutine, uint32_t, msgObject&, bool&> kMessages[] = {
        {PHONE_MSG_CALL_ESTABLISHED_PREVIEW, &CRingingRoutine::OnEstablished},
        {PHONE_MSG_CALL_ESTABLISHED,         &CRingingRoutine::OnEstablished},
        {PHONE_MSG_CALL_SESSION_PROGRESS,    &CRingingRoutine::OnEstablished},
        {PHONE_MSG_CALL_RINGBACK,            &CRingingRoutine::OnRingback},
        {PHONE_MSG_CALL_FAIL,                &CRingingRoutine::OnFail},
        {PHONE_MSG_CALL_FORWARDED,           &CRingingRoutine::OnForwarded},
        {PHONE_MSG_CALL_BE_TRANSFERED,       &CRingingRoutine::OnBeTransferred},
        {PHONE_MSG_CALL_REPLACED,            &CRingingRoutine::OnReplaced},
        {PHONE_MSG_CALL_FINISHED,            &CRingingRoutine::OnFinished},
        {PHONE_MSG_CALLEE_ID,                &CRingingRoutine::OnCalleeId},
        {PHONE_MSG_CLICK_TO_DIAL,            &CRingingRoutine::OnClickToDial},
    };
    return callRow(kMessages, this, msg.id, msg, update);
}


bool CRingingRoutine::OnEstablished(msgObject& msg, bool& update)
{
    if (msg.id == PHONE_MSG_CALL_ESTABLISHED) {
        update = false;
        Core().DelayUpdateUI(50);
    }
    m_pCallInfo->SendActionURL(AU_ESTABLISHED, m_pSession);
    Established(msg);
    return true;
}

bool CRingingRoutine::OnRingback(msgObject& msg, bool&)
{
    if (msg.lParam == 1) {
        Established(msg);
        return true;
    }
    m_pCallInfo->m_bEarlyMedia = false;
    m_pSession->EnterRoutine(ROUTINE_RINGBACK, m_pCallInfo);
    return true;
}

bool CRingingRoutine::OnFail(msgObject& msg, bool&)
{
    ProcessAfterCallFinished(GetCodeShowInfo(msg), true, false, false);
    return true;
}

bool CRingingRoutine::OnForwarded(msgObject& msg, bool& update)
{
    update = ReplaceRemoteInfo(m_pCallInfo, recordOf<sipua_user_info_t>(msg));
    m_pCallInfo->SendActionURL(AU_REMOTE_FORWARD, m_pSession);
    return update;
}

bool CRingingRoutine::OnBeTransferred(msgObject& msg, bool&)
{
    BeTransferred(msg);
    return true;
}

// Another call takes this one's place, and may ask for an answer of its own.
bool CRingingRoutine::OnReplaced(msgObject& msg, bool&)
{
    m_pCallInfo->m_iCallID = static_cast<int>(msg.lParam);
    const auto* caller = recordOf<sipua_ext_user_info_t>(msg);
    if (!caller)
        return true;
    m_pCallInfo->SetRemoteInfo(caller, false);
    GetFWDDisplay(*caller);
    ProcessAutoAnswer(caller);
    return true;
}

bool CRingingRoutine::OnFinished(msgObject& msg, bool&)
{
    if (msg.lParam == -1)
        m_pCallInfo->m_bSaveCallLog = false;
    m_pCallInfo->SendActionURL(AU_CALL_REMOTE_CANCELED, m_pSession);
    m_pCallInfo->m_eCallType = CALL_TYPE_MISSED;
    m_pSession->ExitSession(false, true);
    return true;
}

bool CRingingRoutine::OnCalleeId(msgObject& msg, bool&)
{
    return ReplaceRemoteInfo(m_pCallInfo, recordOf<sipua_user_info_t>(msg));
}

bool CRingingRoutine::OnClickToDial(msgObject& msg, bool&)
{
    if (!m_bAllowRemoteAnswer || msg.lParam != 0 || m_bAnswered)
        return true;
    if (IsInFWD())
        ExitPreFWD();
    AnswerIncomingCall(true, CALL_AV_DEFAULT);
    return true;
}

// The user

bool CRingingRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    switch (action.eAction) {
    case TALK_ACTION_TEXT_CHANGE:
        update = false;
        return action.pData.As<std::string>() && OnTextChange(*action.pData.As<std::string>());
    case TALK_ACTION_SEND: {
        const auto* target = action.pData.As<DialTarget>();
        ForwardIncomingCall(target ? target->strNumber.c_str() : nullptr);
        return true;
    }
    case TALK_ACTION_CANCEL:
        Cancel();
        return true;
    case TALK_ACTION_ANSWER:
        update = AnswerIncomingCall(true, CALL_AV_DEFAULT);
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
        update = false;
        return true;
    case TALK_ACTION_VOLUME_CHANGE:
        return update = OnVolumeChange(static_cast<int>(action.wParam));
    case TALK_ACTION_RESUME_RING:
        update = ResumeRing();
        return true;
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
    else if (m_eShown == CALL_INFO)
        ExitrCallInfo();
    else
        RefuseIncomingCall();
}

bool CRingingRoutine::ProcessChannelKey(int key, bool& update)
{
    switch (key) {
    case PHONE_KEY_ON_HOOK:
        if (!m_bAnswered)
            return true;
        RefuseIncomingCall();
        if (Sessions().GetSessionListSize(true) > 0)
            voice_SwitchChannel(CHANNEL_AUTO);
        return true;
    case PHONE_KEY_HEADSET:
        voice_SwitchChannel(voice_IsCallCenterMode() && voice_GetHandsetStatus() ? CHANNEL_TWO_HEADSETS
                                                                                 : CHANNEL_HEADSET);
        [[fallthrough]];
    case PHONE_KEY_HANDFREE:
    case PHONE_KEY_OFF_HOOK:
    case PHONE_KEY_EHS_OPEN:
        update = AnswerIncomingCall(false, CALL_AV_DEFAULT);
        return true;
    default:
        return update = false;
    }
}
