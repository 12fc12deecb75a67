#include "absent.h"

#include "SCAStatusManager.h"

bool CSCAStatusManager::IsSessionExistBySCAAccount() const
{
    Absent(__func__);
    return {};
}

CBaseSession* CSCAStatusManager::GetSessionBySCAStatus(BLF_STATUS_CODE status) const
{
    Absent(__func__);
    return {};
}

void CSCAStatusManager::UpDateLightInfo()
{
    Absent(__func__);
}

void CSCAStatusManager::ProcessCallParkNotif(bool parked) const
{
    Absent(__func__);
}

BLF_STATUS_CODE CSCAStatusManager::GetHighSCAStatusInPhone() const
{
    Absent(__func__);
    return {};
}

int CSCAStatusManager::GetLightTypeByStatus(BLF_STATUS_CODE status) const
{
    Absent(__func__);
    return {};
}

void CSCAStatusManager::LightCtrlSCADsskey(CDssKeyLine* key, BLF_STATUS_CODE status) const
{
    Absent(__func__);
}
