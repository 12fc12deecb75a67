#include "absent.h"

#include "ConnectingRoutine.h"

void CConnectingRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CConnectingRoutine::DestroyCallInfo()
{
    Absent(__func__);
}

void CConnectingRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CConnectingRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CConnectingRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CConnectingRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CConnectingRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CConnectingRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CConnectingRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CConnectingRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

TalkScreenRecord CConnectingRoutine::GetDataToUI()
{
    Absent(__func__);
    return {};
}

SESSION_STATE CConnectingRoutine::GetHostSessionState()
{
    Absent(__func__);
    return {};
}

bool CConnectingRoutine::CanBeSetAsNoFocused()
{
    Absent(__func__);
    return {};
}

void CConnectingRoutine::ProcessBeforeEnterTalk()
{
    Absent(__func__);
}
