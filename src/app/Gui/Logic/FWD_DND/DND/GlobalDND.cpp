#include "GlobalDND.h"
#include "AwayBridge.h"
#include "configParser.h"

bool CGlobalDND::ReloadConfig()
{
    return m_data.SetDNDData(configParser_GetConfigInt("DndStatus") != 0,
                             configParser_GetConfigString("DndOnCode").c_str(),
                             configParser_GetConfigString("DndOffCode").c_str());
}

bool CGlobalDND::SaveDNDData(int)
{
    configParser_SetConfigInt("DndStatus", m_data.IsOn());
    configParser_SetConfigString("DndOnCode", m_data.GetCodes().GetOnCode().c_str());
    configParser_SetConfigString("DndOffCode", m_data.GetCodes().GetOffCode().c_str());
    return true;
}

bool CGlobalDND::Switch(int account, bool on, bool save)
{
    if (!m_data.SetDNDData(on, nullptr, nullptr))
        return false;
    if (save)
        SaveDNDData(account);
    return true;
}

int CGlobalDND::ProcessDNDKeyPress()
{
    Switch(NS_FD_EI::DefaultAccountID(), !m_data.IsOn(), true);
    return 1;
}
