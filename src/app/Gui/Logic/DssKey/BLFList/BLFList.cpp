#include "absent.h"

#include "BLFList.h"
#include "DssKeyManager.h"
#include "KeyMessages.h"
#include "KeySets/DssKeyModule.h"

void CDssKeyManager::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

void CDssKeyManager::UpDateBlfListRemoteStatus(int accountId, const CBLFListParse* list)
{
    Absent(__func__);
}

void CDssKeyManager::ResetBlfListByLineId(int accountId)
{
    Absent(__func__);
}

void CDssKeyManager::OnBlfListUpdate(msgObject& msg)
{
    Absent(__func__);
}

void BLFList_RegisterMSGHandler()
{
    Absent(__func__);
}

bool CLocalFileOperation::Read()
{
    Absent(__func__);
    return {};
}

void BLFList_PostKeyStatusUpdateMsg(int accountId, const CBLFListParse* list)
{
    Absent(__func__);
}

std::string BLFList_GetNameFromContact(const std::string& number)
{
    Absent(__func__);
    return {};
}

std::string GetBlfListValues(int kind, int expIndex)
{
    Absent(__func__);
    return {};
}

int OnQueryBlflist(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int OnBlfConfigChange(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int BLFList_OnNetworkException(msgObject& msg)
{
    Absent(__func__);
    return {};
}
