#include "sharedline.h"
#include "SCAManager.h"

static CSCAManager& manager() { return *CSCAManager::GetInstance(); }

void bsSCA_Init() { manager().Init(); }
void bsSCA_SeizeLine(CCallInfo* call, bool seize) { manager().SeizeLine(call, seize); }
bool bsSCA_BeNeedToSeizeLine(int accountId, int index) { return manager().BeNeedToSeizeLine(accountId, index); }
int bsSCA_GetFirstFreeIndex(int accountId) { return manager().GetFirstFreeIndex(accountId); }
int bsSCA_GetIndexOfNewCall(int accountId) { return manager().GetIndexOfNewCall(accountId); }
int bsSCA_GetFirstIndexByStatus(BLF_STATUS_CODE status, int accountId)
{
    return manager().GetFirstIndexByStatus(status, accountId);
}
bool bsSCA_GetLineIndexCallInfo(int accountId, int index, std::string& displayName, std::string& uri)
{
    return manager().GetLineIndexCallInfo(accountId, index, displayName, uri);
}
const SCA_CallIn_Info* bsSCA_GetCallInData(int accountId, int index)
{
    return manager().GetCallInData(accountId, index);
}
CAccount* bsSCA_NewBSSCACall(CAccount* account) { return account; }
void bsSCA_UpdateLightInfo(int accountId) { manager().UpdateLightInfo(accountId); }
bool bsSCA_ShowSCAStatus(int accountId) { return manager().ShowSCAStatus(accountId); }
