#include "absent.h"

#include "RoutineState.h"

const char* GetRoutineName(ROUTINE_STATE state)
{
    Absent(__func__);
    return {};
}

const char* GetDlgNameByRoutineState(ROUTINE_STATE state)
{
    Absent(__func__);
    return {};
}

CBaseRoutine* GetRoutineByState(ROUTINE_STATE state)
{
    Absent(__func__);
    return {};
}
