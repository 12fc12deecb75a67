/*
 * Takes an incoming call from its first ring until it is answered, refused or times out. On
 * creation the routine picks the audio channel, starts the time limit and rings, unless the call
 * is answered automatically. Answering stops the ring and the timers and accepts the call, and the
 * confirmation then moves the session on to the talking routine. Refusing first tries to forward
 * the call as busy, and what came of that decides whether EndCall still sends a refusal. The two
 * screen flags set by Show also select the data that GetDataToUI hands out.
 */
#include "RingingRoutine.h"
#include <algorithm>
#include <climits>
#include "Account.h"
#include "ActionUR.h"
#include "Bluetooth.h"
#include "CallFunctions.h"
#include "SessionManager.h"
#include "TalkRoutine.h"
#include "TalklogicManager.h"
#include "awaymode.h"
#include "configParser.h"
#include "messageData.h"
#include "trace.h"

void CRingingRoutine::AfterRoutineCreate(const RoutineData& data)
{
    // The data may hold something other than a caller. The caller is then null, and the steps that
    // need one are skipped.
    const auto* given = std::get_if<const sipua_ext_user_info_t*>(&data);
    const sipua_ext_user_info_t* const caller = given ? *given : nullptr;
    OpenRingChannel();
    SetAutoRefuseCallTimer();
    m_bSilenced = m_iRingVolume == 0;
    if (caller) {
        GetFWDDisplay(*caller);
        GetIncomingCallPic(*caller);
    }
    // A call that is answered automatically gets no ring, waiting tone or forward timer. The
    // refuse timer set above is already running, and AnswerIncomingCall cancels it.
    if (!ProcessAutoAnswer(caller))
        BeginRing(caller);
}

void CRingingRoutine::BeginRing(const sipua_ext_user_info_t* caller)
{
    SetIntercomToneTimer();
    GetIncomingCallRing(caller);
    GetCallWaitingToneType(caller);
    BeginWaitingTone();
    SetFWDTimer();
    SetAutoIgnoreTimer();
    if (caller)
        Bluetooth_CallIn(textOf(caller->user).c_str());
}

void CRingingRoutine::OpenRingChannel()
{
    // With a call in progress, its tones and its channel must stay as they are.
    if (!Sessions().IsAllSessionRinging())
        return;
    voice_StopTone(TONE_ANY);
    voice_SwitchChannel(CHANNEL_RING);
}

void CRingingRoutine::BeforeRoutineDestroy()
{
    voice_StopRing();
    // Ringing calls share the waiting tone, so it goes on if one of them still needs it.
    if (!Sessions().IsSessionExist<CRingingRoutine>(m_pSession, false) || !Sessions().IsNeedPlayCallWaitingTone())
        StopCallWaitingTone();
    CancelIntercomToneTimer();
    m_pRingFileAction.reset();
}

void CRingingRoutine::Show(bool forwardEntry, bool callInfo)
{
    // The flags are set before the screen changes, since GetDataToUI reads them to choose the
    // record. Entry of a target takes precedence if both are set.
    m_bInPreFWD = forwardEntry;
    m_bInCallInfo = callInfo;
    m_pSession->ChangeUI(forwardEntry ? "CDlgDialingUI" : callInfo ? "CDlgACDCallInfo" : "CDlgRingingUI");
}

// The records are members of this routine, so the pointers hold only while it exists. They are
// filled in again at each request.
TalkScreenRecord CRingingRoutine::GetDataToUI()
{
    if (m_bInPreFWD) {
        m_dataDial.eDialType = DIAL_TYPE_FORWARD;
        m_dataDial.strNumber = m_strFWDTarget;
        m_dataDial.pCallInfo = m_pCallInfo;
        return &m_dataDial;
    }
    if (m_bInCallInfo) {
        m_callCenterInfo.m_pCallInfo = m_pCallInfo;
        return &m_callCenterInfo;
    }
    m_dataRing.m_bRecall = GetRoutineState() == ROUTINE_RECALL;
    m_dataRing.m_bSilence = BeShowSilence();
    m_dataRing.m_pCallInfo = m_pCallInfo;
    return &m_dataRing;
}

// Answer

bool CRingingRoutine::AnswerIncomingCall(bool switchChannel, CALL_AV_TYPE type)
{
    // A second answer, for instance by a key just after the handset, must not accept the call
    // twice.
    if (m_bAnswered)
        return false;
    CancelAutoAnswerTimer();
    CancelAutoRefuseCallTimer();
    CancelRefuseCallTimer();
    CancelFWDTimer();
    voice_StopRing();
    if (switchChannel && Sessions().IsAllSessionRinging())
        voice_SwitchChannel(m_eAnswerChannel);
    if (const CAccount* account = GetBindAccount()) {
        m_pCallInfo->SendActionURL(AU_ANSWER_NEW_IN_CALL, m_pSession);
        // Set before the other calls are held, so that an answer requested during these steps ends
        // at the check above.
        m_bAnswered = true;
        Sessions().HoldAllSession(m_pSession);
        Core().ProcessBeforeAnswerCall(m_pSession);
        account->AcceptCall(m_pCallInfo->m_iCallID, type == CALL_AV_DEFAULT ? account->GetDefaultCallMode() : type);
        Sessions().ShowActiveCall(m_pSession);
    }
    m_iAnswerTimer.Start(500);
    return true;
}

// Without a confirmation the session still enters the talking routine, but no media parameters are
// taken over here.
void CRingingRoutine::Established(msgObject* confirmation)
{
    voice_StopTone(TONE_ANY);
    voice_StopRing();
    if (confirmation)
        StartTalkBySIPMsgParam(*confirmation);
    m_pSession->EnterRoutine(ROUTINE_TALKING);
}

// Reject

void CRingingRoutine::RefuseIncomingCall()
{
    const CAccount* account = GetBindAccount();
    if (account && !m_bAnswered) {
        // Forwarding when busy is tried before refusing. The result is kept in m_forwarded,
        // because EndCall must not also refuse a call that was sent on.
        m_forwarded = Core().ProcessCallForward(m_pCallInfo->m_pSipAccount, m_pCallInfo->m_iCallID, FORWARD_BUSY);
        if (m_forwarded) {
            std::string target;
            fwd_GetCallForwardTarget(account->GetAccountId(), FORWARD_BUSY, target);
            LogForwarding(target);
            m_pCallInfo->SendActionURL(AU_FORWARD_INCOMING_CALL, m_pSession);
        } else {
            const bool talking = Sessions().IsSessionExist<CTalkRoutine>(nullptr, false);
            m_pCallInfo->SendActionURL(talking ? AU_REJECT_NEW_IN_CALL : AU_REJECT_INCOMING_CALL, m_pSession);
        }
    }
    m_pSession->HangUp();
}

// An answered call ends like any other. One that still rings gets the configured refusal code,
// unless it was forwarded.
void CRingingRoutine::EndCall()
{
    if (m_bAnswered)
        CBaseRoutine::EndCall();
    else if (GetBindAccount() && !m_forwarded)
        GetBindAccount()->PostSIPClientThreadMsg(SIP_REQ_REFUSE, m_pCallInfo->m_iCallID,
                                                 GetRefuseCode("NormalRefuseCode"));
}

void CRingingRoutine::SetAutoRefuseCallTimer()
{
    // The limit keeps the product within an int: at most 2147482 seconds give 2147482001 ms. Zero
    // or less means that the call is not refused by time.
    const int seconds = std::min(configParser_GetConfigInt("AutoRefuseTime"), INT_MAX / 1000 - 1);
    if (seconds > 0)
        m_iAutoRefuseTimer.Start(1000 * seconds + 1);
}

void CRingingRoutine::OnAutoRefuse()
{
    app_log(MODULE_TALK, 6, "TalkLogic: Refuse incoming call(timeout %d).\n",
            configParser_GetConfigInt("AutoRefuseTime"));
    // Marked as missed before refusing. If forwarding when busy takes the call after all,
    // LogForwarding changes the type to forwarded.
    m_pCallInfo->m_eCallType = CALL_TYPE_MISSED;
    RefuseIncomingCall();
}
