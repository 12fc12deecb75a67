#include "absent.h"

#include "DssKeyManager.h"
#include "DssKeyModule.h"

void CDssKeyManager::QueryBLFStatus()
{
    Absent(__func__);
}

void CDssKeyManager::ProcessRemoteStatus(msgObject& msg)
{
    Absent(__func__);
}

void CDssKeyManager::UpdateRemoteStatus()
{
    Absent(__func__);
}

void CDssKeyManager::ReSetRemoteStatus(bool)
{
    Absent(__func__);
}
