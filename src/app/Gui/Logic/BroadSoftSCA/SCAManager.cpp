#include "absent.h"

#include "SCAManager.h"

CSCAManager* CSCAManager::GetInstance()
{
    static auto* const instance = new CSCAManager;
    return instance;
}

void CSCAManager::Init()
{
    Absent(__func__);
}

CSCAStatusManager* CSCAManager::GetManagerByAccount(int accountId)
{
    Absent(__func__);
    return {};
}

void CSCAManager::SeizeLine(CCallInfo* call, bool seize)
{
    Absent(__func__);
}

bool CSCAManager::BeNeedToSeizeLine(int accountId, int index)
{
    Absent(__func__);
    return {};
}

int CSCAManager::GetFirstFreeIndex(int accountId)
{
    Absent(__func__);
    return {};
}

void CSCAManager::SetFreeIndex(int index, int accountId)
{
    Absent(__func__);
}

BLF_STATUS_CODE CSCAManager::GetStatusByIndex(int index, int accountId)
{
    Absent(__func__);
    return {};
}

BLF_STATUS_CODE CSCAManager::GetCurrentSCAStatus(int accountId)
{
    Absent(__func__);
    return {};
}

int CSCAManager::GetFirstIndexByStatus(BLF_STATUS_CODE status, int accountId)
{
    Absent(__func__);
    return {};
}

bool CSCAManager::GetLineIndexCallInfo(int accountId, int index, std::string& displayName, std::string& uri)
{
    Absent(__func__);
    return {};
}

const SCA_CallIn_Info* CSCAManager::GetCallInData(int accountId, int index)
{
    Absent(__func__);
    return {};
}

CBaseSession* CSCAManager::GetSessionBySCAStatus(BLF_STATUS_CODE status, int accountId)
{
    Absent(__func__);
    return {};
}

void CSCAManager::UpdateLightInfo(int accountId)
{
    Absent(__func__);
}

bool CSCAManager::ShowSCAStatus(int accountId)
{
    Absent(__func__);
    return {};
}

void CSCAManager::FlashShowMenu(int accountId)
{
    Absent(__func__);
}

int CSCAManager::OnStatusInfo(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CSCAManager::OnAccountChange(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CSCAManager::ParseSCANotify(const std::string& text, int accountId)
{
    Absent(__func__);
    return {};
}
