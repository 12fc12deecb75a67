#include "absent.h"

#include "AutoRedialManager.h"
#include "Manager/TalklogicManager.h"

CAutoRedialManager* GetAutoRedialManagerInstance() { return &CTalklogicManager::GetInstance()->AutoRedial(); }

void CAutoRedialManager::LoadConfig()
{
    Absent(__func__);
}

bool CAutoRedialManager::BeAllowAutoRedial() const
{
    Absent(__func__);
    return {};
}

void CAutoRedialManager::StopAutoRedial(bool force)
{
    Absent(__func__);
}

bool CAutoRedialManager::BeCountDownFinished()
{
    Absent(__func__);
    return {};
}
