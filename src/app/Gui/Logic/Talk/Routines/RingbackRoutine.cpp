#include "absent.h"

#include "RingbackRoutine.h"

void CRingbackRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CRingbackRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    Absent(__func__);
}

void CRingbackRoutine::BeforeExit()
{
    Absent(__func__);
}

void CRingbackRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CRingbackRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingbackRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingbackRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingbackRoutine::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

SESSION_STATE CRingbackRoutine::GetHostSessionState()
{
    Absent(__func__);
    return {};
}

bool CRingbackRoutine::CanBeSetAsNoFocused()
{
    Absent(__func__);
    return {};
}

void CRingbackRoutine::ProcessBeforeEnterTalk()
{
    Absent(__func__);
}

void CRingbackRoutine::PlayRingbackTone()
{
    Absent(__func__);
}

void CRingbackRoutine::StopRingbackTone()
{
    Absent(__func__);
}
