#include "NetworkConfConnectRoutine.h"
#include "Account.h"
#include "SessionManager.h"
#include "TalkRoutine.h"

bool CNetworkConfConnectRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    switch (msg.id) {
        case PHONE_MSG_CALL_RINGBACK:
            return true;
        case PHONE_MSG_CALL_ESTABLISHED:
        case PHONE_MSG_CALL_SESSION_PROGRESS:
            StartTalkBySIPMsgParam(msg, m_pCallInfo);
            if (m_pCallInfo->GetConfType() == CONF_ON_SERVER)
                m_pSession->EnterRoutine(ROUTINE_ATS_CONF);
            return true;
        case PHONE_MSG_CALL_FAIL:
            return OnFail(msg);
        default:
            return CConnectingRoutine::OnSIPMsg(msg, update);
    }
}

// The calls that were to join come back, and the one that asked for the conference talks on.
bool CNetworkConfConnectRoutine::OnFail(msgObject& msg)
{
    const int formerId = m_pSession->IsFocusedSession() ? m_pSession->GetLastSessionID() : -1;
    Sessions().ShowSessionAddToConf();
    bool unread = true;
    CConnectingRoutine::OnSIPMsg(msg, unread);
    if (auto* former = routineOf<CTalkRoutine>(Sessions().GetSession(formerId)))
        former->StartTalk(former->GetCallInfo());
    return true;
}
