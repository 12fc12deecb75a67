#include "absent.h"

#include "AccessManager.h"

CAccessManager* CAccessManager::GetInstance()
{
    static auto* const instance = new CAccessManager;
    return instance;
}

bool CAccessManager::ProcessMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CAccessManager::SetPermissions(bool allow)
{
    Absent(__func__);
}

void CAccessManager::ClearDelayNotifyFlag()
{
    Absent(__func__);
}
