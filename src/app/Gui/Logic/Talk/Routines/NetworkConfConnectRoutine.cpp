#include "absent.h"

#include "NetworkConfConnectRoutine.h"

void CNetworkConfConnectRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CNetworkConfConnectRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CNetworkConfConnectRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}
