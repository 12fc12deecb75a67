#include "RingbackRoutine.h"
#include "CallFunctions.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "messageData.h"
#include "trace.h"

void CRingbackRoutine::BeforeRoutineDestroy()
{
    StopRingbackTone();
    m_pCallInfo->m_bRingbackType2 = m_pCallInfo->m_bEarlyMedia = false;
}

void CRingbackRoutine::OnFocusEvent(bool focused)
{
    app_log(MODULE_TALK, 6, "CRingbackRoutine::OnFocusEvent[%d]\n", focused);
    if (focused)
        PlayRingbackTone();
    else
        StopRingbackTone();
}

void CRingbackRoutine::RefreshRoutine()
{
    if (!m_pCallInfo->m_bEarlyMedia)
        PlayRingbackTone();
}

void CRingbackRoutine::PlayRingbackTone()
{
    if (m_pCallInfo->m_bLocalHold)
        return;
    if (m_pCallInfo->m_bEarlyMedia) {
        StartTalk();
        return;
    }
    int strategy = m_pCallInfo->m_bTalkStarted ? configParser_GetConfigInt("ToneStrategy") : 1;
    if (strategy < 1 || strategy > 3)
        strategy = 1;
    voice_PlayTone(m_pCallInfo->m_bRingbackType2 ? TONE_RINGBACK_ALTERNATIVE : TONE_RINGBACK, 0, CHANNEL_AUTO,
                   strategy);
}

void CRingbackRoutine::StopRingbackTone()
{
    if (!m_pCallInfo->m_bEarlyMedia)
        voice_StopTone(TONE_ANY);
}

bool CRingbackRoutine::OnSIPMsg(msgObject& msg)
{
    if (msg.id != PHONE_MSG_CALL_RINGBACK)
        return CConnectingRoutine::OnSIPMsg(msg);
    // Only an emergency call can still be ringing while another call is active.
    const bool isBesideTalk = !m_pSession->GetHostSession() && Sessions().GetActiveSession();
    if (m_pCallInfo->m_bLocalHold || isBesideTalk) {            // the tone or early media waits until that is over
        m_pCallInfo->m_bEarlyMedia = msg.lParam == 1;
        if (const auto* param = recordOf<VOICE_PARAM>(msg))
            m_pCallInfo->SetMedia(*param);
    } else {
        ProcessRingbackSIPMsg(msg);
    }
    return true;
}

// Hanging up may transfer the call on hold to this one.
bool CRingbackRoutine::ProcessChannelKey(int key)
{
    if (!IsChannelKeyToExit(key) || !IsForTransfer() || configParser_GetConfigInt("OnhookAttendTranSwitch") == 0)
        return CConnectingRoutine::ProcessChannelKey(key);
    m_pSession->TranByHangingUp();
    KeepChannelForOthers();
    return true;
}

// Voice menus may play before the call is answered.
bool CRingbackRoutine::TakesDigits() const { return m_pCallInfo->m_bEarlyMedia && m_pCallInfo->m_bTalkStarted; }

bool CRingbackRoutine::ProcessFuncKey(int key, const std::string&, bool&)
{
    if (TakesDigits())
        SendDTMF(key);
    return true;
}

SESSION_STATE CRingbackRoutine::GetHostSessionState()
{
    return IsForTransfer() ? SESSION_RINGBACK_TRAN : SESSION_RINGBACK;
}

// The call continues while the user looks at an incoming one.
bool CRingbackRoutine::CanBeSetAsNoFocused() { return Sessions().IsSessionExist<CRingingRoutine>(nullptr, false); }
