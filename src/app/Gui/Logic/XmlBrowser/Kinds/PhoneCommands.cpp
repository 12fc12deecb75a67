#include "PhoneCommands.h"
#include <algorithm>
#include "CallLog.h"
#include "ContactGeneralModel.h"
#include "KeyGuard.h"
#include "ResetAndRebootController.h"
#include "callcore.h"
#include "keypanel.h"

bool talklogic_CallOut(const char* number, const char* name, int accountId)
{
    return talkLogic_CallOut(number, name, accountId, nullptr);
}

bool talklogic_SessionExist() { return talkLogic_SessionExist(false); }

static DssKeyLogicData RecordOf(DSSKEYINFO key)
{
    DssKeyLogicData record;
    dsskey_GetDataForUI(key.ModuleType(), key.KeyIndex(), record, key.ExpIndex());
    return record;
}

int dsskey_GetDsskeyType(int key, int) { return std::max(RecordOf(key).eDKType, DSSKEY_NA); }

int dsskey_GetDsskeyLine(int key, int)
{
    const DssKeyLogicData record = RecordOf(key);
    return record.eDKType == DSSKEY_LINE ? record.iLineIndex : -1;
}

void keyPadLock_LockAndNotify() { keyGuard_Lock(true); }
void keyPadLock_UnLock() { keyGuard_Lock(false); }

static auto* Machine() { return NS_SETTING::CResetAndRebootController::GetInstance(); }
void xmlBrowser_Reboot() { Machine()->RebootNow(1); }
void commonAPI_ResetFactory() { Machine()->ResetNow(3); }

static auto* Calls() { return NS_CALLLOG::CCallLogModel::GetInstance(); }
void xmlBrowser_RemoveAllHistory() { Calls()->RemoveAllLogsByClickAction("OpenSubPage(call_log_1)"); }
void xmlBrowser_RemoveDailHistory() { Calls()->RemoveAllLogsByClickAction("OpenSubPage(call_log_2)"); }

void xmlBrowser_ClearDirectory()                // local_contact_0 is the whole phonebook, 1 the blacklist
{
    NS_DIRECTORY::CContactGeneralModel::GetInstance()->RemoveAllContactsByClickAction("OpenSubPage(local_contact_0)");
}
