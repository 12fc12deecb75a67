#include "absent.h"

#include "SCAStatusManager.h"

void CSCAStatusManager::InitBSSCAManager(int accountId)
{
    Absent(__func__);
}

bool CSCAStatusManager::ParseSCANotify(const std::string& text)
{
    Absent(__func__);
    return {};
}

BLF_STATUS_CODE CSCAStatusManager::GetStatusByIndex(int index) const
{
    Absent(__func__);
    return {};
}

int CSCAStatusManager::GetFirstFreeIndex()
{
    Absent(__func__);
    return {};
}

void CSCAStatusManager::SetFreeIndex(int index)
{
    Absent(__func__);
}

const SCA_Info* CSCAStatusManager::GetFirstInfoByStatus(BLF_STATUS_CODE status) const
{
    Absent(__func__);
    return {};
}

const SCA_Info* CSCAStatusManager::GetScaInfoByIndex(int index) const
{
    Absent(__func__);
    return {};
}

bool CSCAStatusManager::BeShowSharedCalls() const
{
    Absent(__func__);
    return {};
}

const SCA_CallIn_Info* CSCAStatusManager::GetCallInInfoByIndex(int index) const
{
    Absent(__func__);
    return {};
}

void CSCAStatusManager::AddCallInInfo(int index, const std::string& displayName, const std::string& uri)
{
    Absent(__func__);
}

void CSCAStatusManager::UpDateCallInList()
{
    Absent(__func__);
}

BLF_STATUS_CODE CSCAStatusManager::GetHighSCAStatus() const
{
    Absent(__func__);
    return {};
}
