#include "absent.h"

#include "sharedline.h"

void bsSCA_Init()
{
    Absent(__func__);
}

void bsSCA_SeizeLine(CCallInfo* call, bool seize)
{
    Absent(__func__);
}

bool bsSCA_BeNeedToSeizeLine(int accountId, int index)
{
    Absent(__func__);
    return {};
}

int bsSCA_GetFirstFreeIndex(int accountId)
{
    Absent(__func__);
    return {};
}

int bsSCA_GetFirstIndexByStatus(BLF_STATUS_CODE status, int accountId)
{
    Absent(__func__);
    return {};
}

bool bsSCA_GetLineIndexCallInfo(int accountId, int index, std::string& displayName, std::string& uri)
{
    Absent(__func__);
    return {};
}

const SCA_CallIn_Info* bsSCA_GetCallInData(int accountId, int index)
{
    Absent(__func__);
    return {};
}

CAccount* bsSCA_NewBSSCACall(CAccount* account)
{
    Absent(__func__);
    return {};
}

void bsSCA_UpdateLightInfo(int accountId)
{
    Absent(__func__);
}

bool bsSCA_ShowSCAStatus(int accountId)
{
    Absent(__func__);
    return {};
}
