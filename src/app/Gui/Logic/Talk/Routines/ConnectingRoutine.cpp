#include "ConnectingRoutine.h"
#include <cstring>
#include <utility>
#include "ActionUR.h"
#include "CallFunctions.h"
#include "DssKeyBindSession.h"
#include "EventTable.h"
#include "Features.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "configParser.h"
#include "messageData.h"
#include "trace.h"

void CConnectingRoutine::AfterRoutineCreate(const RoutineData&)
{
    TakeChannelFromRing();
    m_pCallInfo->SetOriginalRemoteInfo();
    const SipUserInfo& remote = m_pCallInfo->m_tRemoteInfo;
    if (remote.m_strDisplayName.empty() || remote.m_strDisplayName == remote.m_strNumber)
        Core().SearchFromLDAP(m_pSession);
}

bool CConnectingRoutine::OnSIPMsg(msgObject& msg)
{
    static const EventRow<CConnectingRoutine, uint32_t, msgObject&> kMessages[] = {
        {PHONE_MSG_CALL_ESTABLISHED_PREVIEW, &CConnectingRoutine::OnPreview},
        {PHONE_MSG_CALL_RINGBACK,            &CConnectingRoutine::OnRingback},
        {PHONE_MSG_CALL_ESTABLISHED,         &CConnectingRoutine::OnAnswer},
        {PHONE_MSG_CALL_SESSION_PROGRESS,    &CConnectingRoutine::OnAnswer},
        {PHONE_MSG_CALL_REMOTE_HOLD,         &CConnectingRoutine::OnRemoteHold},
        {PHONE_MSG_CALL_FAIL,                &CConnectingRoutine::OnFail},
        {PHONE_MSG_CALL_FORWARDED,           &CConnectingRoutine::OnForwarded},
        {PHONE_MSG_CALL_REPLACED,            &CConnectingRoutine::OnReplaced},
        {PHONE_MSG_CALL_FINISHED,            &CConnectingRoutine::OnFinished},
        {PHONE_MSG_CALLEE_ID,                &CConnectingRoutine::OnCalleeID},
    };
    return callRow(kMessages, this, msg.id, msg);
}

// Media parameters before the answer: starts the audio at once, unless it is encrypted.
bool CConnectingRoutine::OnPreview(msgObject& msg)
{
    const auto* param = recordOf<VOICE_PARAM>(msg);
    if ((param && param->audioSrtpEnc[0] && param->audioSrtpDec[0]) || m_pCallInfo->m_bEarlyMedia ||
        m_pSession->GetHostSession() || Sessions().GetActiveSession())
        return false;
    StartTalkBySIPMsgParam(msg);
    return true;
}

bool CConnectingRoutine::OnRingback(msgObject& msg)
{
    if (msg.lParam == 0) {
        m_pCallInfo->m_bEarlyMedia = false;
    } else if (msg.lParam == 2) {
        m_pCallInfo->m_bRingbackType2 = true;
    } else {
        m_pCallInfo->m_bEarlyMedia = true;
        if (const auto* param = recordOf<VOICE_PARAM>(msg))
            m_pCallInfo->SetMedia(*param);
    }
    m_pSession->EnterRoutine(ROUTINE_RINGBACK);
    return true;
}

bool CConnectingRoutine::OnAnswer(msgObject& msg)
{
    const bool isHeard = m_pCallInfo->m_bTalkStarted && !Sessions().GetActiveSession();
    const bool early = std::exchange(m_pCallInfo->m_bEarlyMedia, false) && isHeard;
    const auto* param = recordOf<VOICE_PARAM>(msg);
    if (early && !m_pCallInfo->m_bLocalHold && VoiceParamCompare(param, &m_pCallInfo->m_tVPMParam)) {
        Core().ProcessBeforeAnswerCall(m_pSession);             // its early media goes on
    } else {
        ProcessBeforeEnterTalk();
        if (m_pCallInfo->m_bLocalHold) {
            if (param)
                m_pCallInfo->SetMedia(*param);  // used when the call is resumed
            m_pCallInfo->SendHoldMsg(true);
        } else {
            m_pSession->OnSubSessionChanged(m_pSession);
            StartTalkBySIPMsgParam(msg);
        }
    }
    EnterTalk();
    m_pCallInfo->SendActionURL(AU_ESTABLISHED, nullptr);
    if (!m_pCallInfo->m_bLocalHold)
        Sessions().ShowActiveCall(m_pSession);
    return true;
}

void CConnectingRoutine::EnterTalk()
{
    m_pSession->EnterRoutine(ROUTINE_TALKING);
    Core().ExitOtherModule();
}

bool CConnectingRoutine::OnRemoteHold(msgObject& msg)
{
    if (msg.lParam == 1) {
        m_pCallInfo->SetRemoteHold(true, recordOf<VOICE_PARAM>(msg));
        EnterTalk();
        if (!m_pCallInfo->m_bLocalHold) {
            StartTalk();
            Sessions().ShowActiveCall(m_pSession);
        }
    }
    return true;
}

bool CConnectingRoutine::OnFail(msgObject& msg)
{
    constexpr int kBusyHere = 486;
    if (msg.lParam == kBusyHere)
        m_pCallInfo->SendActionURL(AU_REMOTE_BUSY, nullptr);
    StopTalk();                                 // early media may be playing
    const bool picksUp = m_pCallInfo->m_eCallOutType == CALLOUT_PICKUP ||
                         m_pCallInfo->m_options.m_iBLFIndex != -1;          // no auto redial: nothing left to pick up
    if (!Core().RetryEmergencyCall(m_pSession, static_cast<int>(msg.lParam)))
        ProcessAfterCallFinished({CALL_END_FAILED, GetCodeShowInfo(msg)}, !picksUp, true, true);
    return true;
}

bool CConnectingRoutine::OnReplaced(msgObject& msg)
{
    ReplaceRemoteInfo(msg);
    StopTalk();
    m_pCallInfo->m_iCallID = static_cast<int>(msg.lParam);
    StartTalk();
    return true;
}

bool CConnectingRoutine::OnFinished(msgObject& msg)
{
    ProcessAfterCallFinished({CALL_END_FAILED, textOf(msg)}, false, false, true);
    return true;
}

bool CConnectingRoutine::OnCalleeID(msgObject& msg)
{
    const auto* callee = recordOf<sipua_user_info_t>(msg);
    if (!callee)
        return false;
    if (memcmp(callee, &m_tLastCalleeID, sizeof *callee) == 0) {
        app_log(MODULE_TALK, 6, "PHONE_MSG_CALLEE_ID Same Sip Info\n");
        return true;
    }
    m_tLastCalleeID = *callee;
    const bool changed = ReplaceRemoteInfo(msg);
    if (configParser_GetConfigInt("ContactDisplayFirst") == 0 && callee->display[0])
        return true;
    if (changed)
        Core().DelayUpdateUI(400);              // a search may have found the contact's name by then
    return false;
}

bool CConnectingRoutine::OnActionEvent(const DataUI2Logic& action)
{
    switch (action.eAction) {
        case TALK_ACTION_CANCEL:
            m_pCallInfo->SendActionURL(AU_CANCEL_CALL_OUT, nullptr);
            CallCompletion_UnsubscribeByCallId(m_pCallInfo->m_iCallID);
            Core().OnCallCancelled(*m_pSession);
            m_pSession->HangUp();
            return true;
        case TALK_ACTION_TRAN:
            if (!IsForTransfer())
                return false;
            m_pSession->TranCurrentSession();
            return true;
        case TALK_ACTION_MUTE:                  // the far end may hear the room before it answers
            return m_pSession->OnMuteKey();
        default:
            return false;
    }
}

bool CConnectingRoutine::ProcessChannelKey(int key)
{
    if (IsChannelKeyToExit(key))
        Core().OnCallCancelled(*m_pSession);
    return CBaseRoutine::ProcessChannelKey(key);
}

// The key that placed the call cancels it.
bool CConnectingRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    if (!IsCallKey(key->GetDsskeyType()))
        return false;
    m_pSession->HangUp();
    return true;
}

bool CConnectingRoutine::ProcessBeforeCallOut(const std::string&, CAccount*)
{
    Core().ShowInfo(-1);                        // only one call can be placed at a time
    return false;
}

bool CConnectingRoutine::IsForTransfer() const { return m_pSession->GetSponsorSession(SPONSOR_TRAN) != nullptr; }

TalkScreenRecord CConnectingRoutine::GetDataToUI()
{
    m_tDataConnect.m_bTransfer = IsForTransfer();
    m_tDataConnect.m_pCallInfo = m_pCallInfo;
    m_tDataConnect.m_bTLSEncrypt = m_pCallInfo->IsTLSEncrypt();
    m_tDataConnect.m_iSessionState = m_pSession->GetSessionState();
    return &m_tDataConnect;
}

SESSION_STATE CConnectingRoutine::GetHostSessionState()
{
    return IsForTransfer() ? SESSION_CONNECTING_TRAN : SESSION_CONNECTING;
}
