#include "absent.h"

#include "BLAConnectingRoutine.h"

void CBLAConnectingRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

bool CBLAConnectingRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBLAConnectingRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBLAConnectingRoutine::CheckBLA()
{
    Absent(__func__);
    return {};
}

bool CBLAConnectingRoutine::BeNeedSeizeLine()
{
    Absent(__func__);
    return {};
}

void CBLAConnectingRoutine::SetRemoteInfo()
{
    Absent(__func__);
}

void CBLAConnectingRoutine::CallOut(const std::string& number, const std::string& name, const CallOut_Param* param)
{
    Absent(__func__);
}
