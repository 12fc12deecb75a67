#include "BLAConnectingRoutine.h"
#include "Account.h"
#include "Sessions/SingleSession.h"
#include "TalklogicManager.h"
#include "sharedline.h"
#include "trace.h"

void CBLAConnectingRoutine::AfterRoutineCreate(const RoutineData& data)
{
    const auto* param = std::get_if<BLAConnect_Param>(&data);
    if (!param)
        return;
    m_tBLAConnectParam = *param;
    SetRemoteInfo();
    if (!CheckBLA())
        return;
    if (BeNeedSeizeLine())
        bsSCA_SeizeLine(m_pCallInfo, true);     // then waits for the server
    else
        CallOut();
}

bool CBLAConnectingRoutine::BeNeedSeizeLine() const
{
    return bsSCA_BeNeedToSeizeLine(m_pCallInfo->GetAccountID(), m_pCallInfo->m_iBLAIndex);
}

void CBLAConnectingRoutine::SetRemoteInfo()
{
    SipUserInfo& remote = m_pCallInfo->m_tRemoteInfo;
    remote.m_strNumber = m_tBLAConnectParam.m_strNumber;
    remote.m_strDisplayName = m_tBLAConnectParam.m_strName;
    if (remote.m_strDisplayName.empty())
        remote.m_strDisplayName = CTalklogicManager::GetNameFromContact(remote.m_strNumber);
}

bool CBLAConnectingRoutine::CheckBLA()
{
    if (m_pCallInfo->GetBLAType() != BLA_APPEARANCES || !m_pCallInfo->m_bCheckBLA || m_pCallInfo->m_bBLASeized)
        return true;
    int& index = m_pCallInfo->m_iBLAIndex;
    if (index == 0)
        index = bsSCA_GetFirstFreeIndex(m_pCallInfo->GetAccountID());
    app_log(MODULE_TALK, 6, "first free index (%d)\n", index);
    if (index == 0)
        SetInvalidBLATimer();
    return index != 0;
}

bool CBLAConnectingRoutine::OnSIPMsg(msgObject& msg)
{
    if (msg.id != PHONE_MSG_BLA_SEIZE_LINE || !m_pCallInfo->m_bBLASeized)
        return false;
    if (msg.lParam)
        CallOut();
    else
        ShowInvalidBLA();
    return true;
}

bool CBLAConnectingRoutine::OnTimer(uintptr_t timerId)
{
    if (!m_iInvalidBLATimer.Is(timerId))
        return false;
    ShowInvalidBLA();
    return true;
}

void CBLAConnectingRoutine::CallOut()
{
    const BLAConnect_Param& wanted = m_tBLAConnectParam;
    CallEnd failure;
    if (Core().CallOut(m_pCallInfo, wanted.m_strNumber, wanted.m_strName, failure, &wanted.m_tCallOutParam)) {
        m_pSession->EnterRoutine(ROUTINE_CONNECTING);
        return;
    }
    bsSCA_SeizeLine(m_pCallInfo, false);
    app_log(MODULE_TALK, 4, "[Warning] CBLAConnectingRoutine::CallOut failed!\n");
    m_pSession->EnterRoutine(ROUTINE_FINISHED, failure);
}
