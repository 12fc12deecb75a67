#include "RecallRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"

void CRecallRoutine::AfterRoutineCreate(const RoutineData& data)
{
    if (const auto* target = std::get_if<std::string>(&data))
        m_dataRing.m_strFWDDisplay = *target;
    OpenRingChannel();
    GetIncomingCallRing(nullptr);
    GetCallWaitingToneType(nullptr);
    BeginWaitingTone();
}

bool CRecallRoutine::AnswerIncomingCall(bool switchChannel, CALL_AV_TYPE)
{
    voice_StopRing();
    if (switchChannel && Sessions().IsAllSessionRinging())
        voice_SwitchChannel(m_eAnswerChannel);
    m_bAnswered = true;
    Core().ProcessBeforeAnswerCall(m_pSession);
    m_pSession->EnterRoutine(ROUTINE_TALKING);
    m_pSession->HoldSession(false, HT_NORMAL, false);
    return true;
}

void CRecallRoutine::RefuseIncomingCall() { m_pSession->HangUp(); }

void CRecallRoutine::EndCall() { CBaseRoutine::EndCall(); }

bool CRecallRoutine::OnSIPMsg(msgObject& msg, bool&)
{
    if (msg.id != PHONE_MSG_CALL_FINISHED)
        return false;
    m_pSession->Close();
    return true;
}
