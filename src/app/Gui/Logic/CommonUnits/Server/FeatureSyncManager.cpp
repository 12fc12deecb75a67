#include "absent.h"

#include "FeatureSyncManager.h"

namespace NS_CU {

CFeatureSyncManager::CFeatureSyncManager()
{
    Absent(__func__);
}

CFeatureSyncManager::~CFeatureSyncManager()
{
    Absent(__func__);
}

bool CFeatureSyncManager::PostSyncMessageToServer(int syncType, int accountId, const ForwardType* forward)
{
    Absent(__func__);
    return {};
}

int CFeatureSyncManager::OnConfigChange(const msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CFeatureSyncManager::OnSipMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CFeatureSyncManager::MyParseSyncFromXmlData(msgObject& msg)
{
    Absent(__func__);
}

bool CFeatureSyncManager::MySyncAccount(CAccount* account, int syncType, const ForwardType* forward)
{
    Absent(__func__);
    return {};
}

}
