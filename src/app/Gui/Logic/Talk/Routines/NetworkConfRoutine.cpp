#include "absent.h"

#include "NetworkConfRoutine.h"

void CNetworkConfRoutine::AddToConf(CSingleSession* session)
{
    Absent(__func__);
}

void CNetworkConfRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CNetworkConfRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    Absent(__func__);
}

TalkScreenRecord CNetworkConfRoutine::GetDataToUI()
{
    Absent(__func__);
    return {};
}
