#include "absent.h"

#include "ParkNotifyRoutine.h"

CParkNotifyRoutine::CParkNotifyRoutine() : CBaseRoutine(ROUTINE_STATE{})
{
    Absent(__func__);
}

void CParkNotifyRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CParkNotifyRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CParkNotifyRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CParkNotifyRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CParkNotifyRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CParkNotifyRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CParkNotifyRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CParkNotifyRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CParkNotifyRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

void CParkNotifyRoutine::RetrievePark()
{
    Absent(__func__);
}

void CParkNotifyRoutine::PalyNotifyAlert()
{
    Absent(__func__);
}
