#include "NetworkConfConnectRoutine.h"
#include "Account.h"
#include "CallFunctions.h"
#include "SessionManager.h"
#include "TalkRoutine.h"

bool CNetworkConfConnectRoutine::OnSIPMsg(msgObject& msg)
{
    switch (msg.id) {
        case PHONE_MSG_CALL_RINGBACK:
            return true;
        case PHONE_MSG_CALL_ESTABLISHED:
        case PHONE_MSG_CALL_SESSION_PROGRESS:
            StartTalkBySIPMsgParam(msg);
            m_joined = m_pCallInfo->GetConfType() == CONF_ON_SERVER;
            if (m_joined)
                m_pSession->EnterRoutine(ROUTINE_ATS_CONF);
            return true;
        default:
            return CConnectingRoutine::OnSIPMsg(msg);
    }
}

// If the user hangs up, the call that asked for the conference is put on hold.
bool CNetworkConfConnectRoutine::ProcessChannelKey(int key)
{
    m_resumeOnFailure = !IsChannelKeyToExit(key);
    return CConnectingRoutine::ProcessChannelKey(key);
}

// If there is no conference, shows the calls again that were to join it.
void CNetworkConfConnectRoutine::BeforeRoutineDestroy()
{
    if (m_joined)
        return;
    Sessions().ShowSessionAddToConf();
    auto* const former = routineOf<CTalkRoutine>(Sessions().GetSession(m_pSession->GetLastSessionID()));
    if (former && !m_resumeOnFailure)
        former->HoldRoutine(true);
}
