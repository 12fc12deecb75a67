/*
 * Asks the server to add a talking call to this conference: the call is marked as a member, then
 * both call ids go to the SIP client thread.
 */
#include "NetworkConfRoutine.h"
#include "Account.h"
#include "Sessions/SingleSession.h"

// The server ends the call that was added.
void CNetworkConfRoutine::AddToConf(CSingleSession* session)
{
    const auto* talk = routineOf<CTalkRoutine>(session);
    if (!talk || talk->GetRoutineState() != ROUTINE_TALKING || !GetBindAccount())
        return;
    session->GetCallInfo()->m_bInNetworkConf = true;
    GetBindAccount()->PostSIPClientThreadMsg(SIP_REQ_CONFERENCE_ADD, m_pCallInfo->m_iCallID,
                                             session->GetCallInfo()->m_iCallID);
}
