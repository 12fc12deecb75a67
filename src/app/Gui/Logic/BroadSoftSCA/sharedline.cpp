/*
 * Gives other code plain functions for the shared lines. Apart from bsSCA_NewBSSCACall, which just
 * returns its argument, they pass the request to the CSCAManager singleton or to the status
 * manager it holds for the account. No state is kept here.
 */
#include "sharedline.h"
#include "CallInfo.h"
#include "SCAManager.h"
#include "trace.h"

static CSCAManager& Manager() { return *CSCAManager::GetInstance(); }
static CSCAStatusManager& Line(int accountId) { return Manager().GetManagerByAccount(accountId); }

void bsSCA_Init() { Manager().Init(); }
void bsSCA_SeizeLine(CCallInfo* call, bool seize) { Manager().SeizeLine(call, seize); }

bool bsSCA_BeNeedToSeizeLine(int accountId, int index)
{
    const BLF_STATUS_CODE status = Line(accountId).GetStatusByIndex(index);
    // An alerting appearance lies below active in the enum, so a call that only rings still needs
    // its line seized.
    const bool need = status < CN_BLF_STATUS_SCA_ACTIVE || status > CN_BLF_STATUS_SCA_BRIDGE_HELD;
    app_log(MODULE_SHARED_LINES, 6, "SCA eStatus (%d) Need Seize Line [%d] !\n", status, need);
    return need;
}

int bsSCA_GetFirstFreeIndex(int accountId) { return Line(accountId).GetFirstFreeIndex(); }
int bsSCA_GetIndexOfCaller(const CCallInfo& call) { return Line(call.GetAccountID()).GetIndexOfCaller(call); }

int bsSCA_GetFirstIndexByStatus(BLF_STATUS_CODE status, int accountId)
{
    const SCA_Info* info = Line(accountId).GetFirstInfoByStatus(status);
    // 0 can stand for "none" because appearances count from 1.
    return info ? info->index : 0;
}

bool bsSCA_GetLineIndexCallInfo(int accountId, int index, std::string& displayName, std::string& uri)
{
    return Line(accountId).GetLineIndexCallInfo(index, displayName, uri);
}

// Null if no caller is remembered. The pointer leads into the manager's own map, so it must not be
// kept once that entry may be erased.
const SCA_CallIn_Info* bsSCA_GetCallInData(int accountId, int index)
{
    return Line(accountId).GetCallInInfoByIndex(index);
}
CAccount* bsSCA_NewBSSCACall(CAccount* account) { return account; }
void bsSCA_UpdateLightInfo(int accountId) { Line(accountId).UpDateLightInfo(); }
bool bsSCA_ShowSCAStatus(int accountId) { return Manager().ShowSCAStatus(accountId); }
