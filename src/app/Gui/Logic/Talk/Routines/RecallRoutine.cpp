#include "RecallRoutine.h"
#include "Account.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "messageData.h"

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
    m_pSession->HoldSession(false);
    return true;
}

void CRecallRoutine::RefuseIncomingCall() { m_pSession->HangUp(); }

bool CRecallRoutine::OnSIPMsg(msgObject& msg)
{
    switch (msg.id) {
        case PHONE_MSG_CALL_REMOTE_HOLD:
            m_pCallInfo->SetRemoteHold(msg.lParam != 0, recordOf<VOICE_PARAM>(msg));
            return true;
        case PHONE_MSG_CALL_ESTABLISHED:        // new media
        case PHONE_MSG_CALL_SESSION_PROGRESS:
            if (const auto* media = recordOf<VOICE_PARAM>(msg))
                m_pCallInfo->SetMedia(*media);
            return true;
        case PHONE_MSG_CALL_REPLACED:
            ReplaceCall(msg);
            return true;
        case PHONE_MSG_CALL_FAIL:
        case PHONE_MSG_CALL_FINISHED:
            m_pSession->Close();
            return true;
        case PHONE_MSG_CALL_BE_TRANSFERED:      // refused until the user has answered the recall
            GetBindAccount()->CallHangUp(static_cast<int>(msg.lParam));
            return false;
        default:
            return false;
    }
}
