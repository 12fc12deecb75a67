#include "AutoRedialManager.h"
#include "TalklogicManager.h"
#include "configParser.h"

void CAutoRedialManager::LoadConfig()
{
    m_iRemainTimes = configParser_GetConfigInt("AutoRedialTimes");
    m_iInterval = configParser_GetConfigInt("AutoRedialInterval");
}

bool CAutoRedialManager::BeAllowAutoRedial() const { return configParser_GetConfigInt("AutoRedialSwitch") == 1; }

bool CAutoRedialManager::BeCountDownFinished()
{
    if (!BeAllowAutoRedial() || m_eStatus != AUTOREDIAL_COUNTDOWN || m_iRemainTimes > 0)
        return false;
    m_eStatus = AUTOREDIAL_IDLE;
    return true;
}

CAutoRedialManager* GetAutoRedialManagerInstance() { return &CTalklogicManager::GetInstance()->AutoRedial(); }
