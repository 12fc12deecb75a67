#include "GlobalDND.h"
#include "AwayBridge.h"
#include "configParser.h"

bool CGlobalDND::ReloadConfig()
{
    return m_tData.SetDNDData(configParser_GetConfigInt("DndStatus") != 0,
                              configParser_GetConfigString("DndOnCode").c_str(),
                              configParser_GetConfigString("DndOffCode").c_str());
}

bool CGlobalDND::SaveDNDData(int)
{
    configParser_SetConfigInt("DndStatus", m_tData.IsOn());
    configParser_SetConfigString("DndOnCode", m_tData.GetCodes().GetOnCode().c_str());
    configParser_SetConfigString("DndOffCode", m_tData.GetCodes().GetOffCode().c_str());
    return true;
}

bool CGlobalDND::Switch(int account, bool on, bool save)
{
    if (!m_tData.SetDNDData(on, nullptr, nullptr))
        return false;
    if (save)
        SaveDNDData(account);
    return true;
}

int CGlobalDND::ProcessDNDKeyPress()
{
    Switch(NS_FD_EI::DefaultAccountID(), !m_tData.IsOn(), true);
    return 1;
}
