// Joins an answered call with others, on the phone or on a server, or parks it.
#include "Account.h"
#include "NetworkConfRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "parking.h"
#include "trace.h"

// Asked of this call and, for a conference on a server, of the other one too. A call in a
// transfer, a page or a call held by the far end cannot join.
bool CTalkRoutine::IsAllowAddToConf()
{
    return !m_pSession->InTransfer() && !m_transfer && !m_pSession->BeMulticastPage() &&
           !m_pCallInfo->m_bRemoteHold;
}

bool CTalkRoutine::IsAllowConf()
{
    if (m_pCallInfo->m_eTalkState != TS_TALK || m_transfer || m_pSession->BeMulticastPage())
        return false;
    // With a single call, EstablishConf only opens the entry for a second party, so the conditions
    // for joining do not matter yet.
    if (Sessions().GetCallCount() == 1)
        return true;
    if (!IsAllowAddToConf())
        return false;
    // A conference on the phone cannot be set up beside one on a server.
    if (m_pCallInfo->GetConfType() != CONF_ON_SERVER)
        return !Sessions().IsSessionExist<CNetworkConfRoutine>(nullptr, false) && Sessions().IsAllowCreateLocalConf();
    // The server joins calls of one account only, and that account must have a conference address.
    auto* const other = dynamic_cast<CSingleSession*>(m_pSession->GetAnotherSession());
    return other && other->IsAllowAddToConf() && other->GetCallInfo()->m_pSipAccount == GetBindAccount() &&
           !GetBindAccount()->GetConfURI().empty();
}

// A single call leads to dialling a second party first. With two, the type of conference decides,
// and an existing server conference takes in the other call, whichever of the two it is.
void CTalkRoutine::EstablishConf()
{
    if (Sessions().GetCallCount() == 1) {
        EstablishNewDial(true);
        return;
    }
    auto* const other = dynamic_cast<CSingleSession*>(m_pSession->GetAnotherSession());
    auto* const talk = routineOf<CTalkRoutine>(other);
    if (!talk)
        return;
    if (m_pCallInfo->GetConfType() != CONF_ON_SERVER) {
        if (talk->GetRoutineState() == ROUTINE_TALKING)
            Sessions().EstablishLocalConf(m_pSession);
    } else if (auto* conference = dynamic_cast<CNetworkConfRoutine*>(talk)) {
        conference->AddToConf(m_pSession);
    } else if ((conference = dynamic_cast<CNetworkConfRoutine*>(this))) {
        conference->AddToConf(other);
    } else {
        EstablishNetworkConf(other);
    }
}

// The server opens a new call for the conference and ends these two.
void CTalkRoutine::EstablishNetworkConf(CSingleSession* other)
{
    CSingleSession* const conference = Sessions().NewSession();
    // Without a free session nothing has been changed yet, and both calls go on as they were.
    if (!conference)
        return;
    CCallInfo* const info = conference->GetCallInfo();
    info->m_pSipAccount = GetBindAccount();
    info->m_iCallID = Sessions().NewCallID();
    info->m_tRemoteInfo.m_strNumber = info->m_tRemoteInfo.m_strDisplayName = "Conference";
    // OnFinished reads this flag when the server ends the two calls, and treats their end
    // differently from that of a normal call.
    m_pCallInfo->m_bInNetworkConf = other->GetCallInfo()->m_bInNetworkConf = true;
    const int32_t joined[] = {other->GetCallInfo()->m_iCallID, m_pCallInfo->m_iCallID};
    GetBindAccount()->PostSIPClientThreadMsgEx(SIP_REQ_CONFERENCE, info->m_iCallID, 2, sizeof joined, joined);
    conference->EnterRoutine(ROUTINE_NETWORK_CONF);
    // The two calls are only hidden, as they exist until the server ends them.
    m_pSession->SetHide(true);
    other->SetHide(true);
    Sessions().SetFocusSession(conference);
}

// Park

void CTalkRoutine::EstablishPark()
{
    // Only opens the entry of a target. In this mode the next park or send action does the
    // parking.
    m_bParkMode = true;
    m_pSession->ChangeUI("CDlgDialingUI");
}

void CTalkRoutine::ExitPrePark()
{
    m_bParkMode = false;
    m_strParkTarget.clear();
    m_pSession->ChangeUI("CDlgTalkingUI");
}

void CTalkRoutine::Park(std::string target)
{
    // An empty target parks the call on the user's own registered name.
    if (target.empty() && GetBindAccount())
        target = GetBindAccount()->GetRegisterName();
    callPark_CallPark(m_pCallInfo->m_iCallID, target, m_pCallInfo->m_tRemoteInfo.m_strNumber,
                      m_pCallInfo->GetAccountID());
    // The entry closes without waiting for an answer. A refusal comes later through ParkFailed.
    ExitPrePark();
}

// Keeps the reason for the talking screen until the user's next action, when OnActionEvent clears
// it.
void CTalkRoutine::ParkFailed(const std::string& reason)
{
    app_log(MODULE_TALK, 6, "CTalkRoutine::ParkFailed[%s]\n", reason.c_str());
    m_tTalkingData.m_bParkFailed = true;
    m_tTalkingData.m_strParkFailedInfo = reason;
}

bool CTalkRoutine::ExitParkFailed()
{
    m_tTalkingData.m_bParkFailed = false;
    m_tTalkingData.m_strParkFailedInfo.clear();
    return true;
}
