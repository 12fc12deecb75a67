#include "sharedline.h"
#include "SCAManager.h"

static CSCAManager& Manager() { return *CSCAManager::GetInstance(); }

void bsSCA_Init() { Manager().Init(); }
void bsSCA_SeizeLine(CCallInfo* call, bool seize) { Manager().SeizeLine(call, seize); }
bool bsSCA_BeNeedToSeizeLine(int accountId, int index) { return Manager().BeNeedToSeizeLine(accountId, index); }
int bsSCA_GetFirstFreeIndex(int accountId) { return Manager().GetFirstFreeIndex(accountId); }
int bsSCA_GetIndexOfCaller(const CCallInfo& call) { return Manager().GetIndexOfCaller(call); }
int bsSCA_GetFirstIndexByStatus(BLF_STATUS_CODE status, int accountId)
{
    return Manager().GetFirstIndexByStatus(status, accountId);
}
bool bsSCA_GetLineIndexCallInfo(int accountId, int index, std::string& displayName, std::string& uri)
{
    return Manager().GetLineIndexCallInfo(accountId, index, displayName, uri);
}
const SCA_CallIn_Info* bsSCA_GetCallInData(int accountId, int index)
{
    return Manager().GetCallInData(accountId, index);
}
CAccount* bsSCA_NewBSSCACall(CAccount* account) { return account; }
void bsSCA_UpdateLightInfo(int accountId) { Manager().UpdateLightInfo(accountId); }
bool bsSCA_ShowSCAStatus(int accountId) { return Manager().ShowSCAStatus(accountId); }
