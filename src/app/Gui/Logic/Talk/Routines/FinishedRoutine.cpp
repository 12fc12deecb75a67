#include "absent.h"

#include "FinishedRoutine.h"

void CFinishedRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CFinishedRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    Absent(__func__);
}

void CFinishedRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CFinishedRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CFinishedRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CFinishedRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CFinishedRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CFinishedRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CFinishedRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CFinishedRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

bool CFinishedRoutine::CreateNewDial(bool closeThis)
{
    Absent(__func__);
    return {};
}

void CFinishedRoutine::UnmuteWithoutTalk()
{
    Absent(__func__);
}
