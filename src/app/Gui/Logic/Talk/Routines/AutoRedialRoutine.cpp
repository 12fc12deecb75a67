#include "absent.h"

#include "AutoRedialRoutine.h"

void CAutoRedialRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CAutoRedialRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CAutoRedialRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CAutoRedialRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CAutoRedialRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CAutoRedialRoutine::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

bool CAutoRedialRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CAutoRedialRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}
