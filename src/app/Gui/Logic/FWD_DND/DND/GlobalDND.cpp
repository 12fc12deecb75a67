#include "GlobalDND.h"
#include "Common/AwayBridge.h"

constexpr int kPhone = -1;

bool CGlobalDND::ReloadConfig() { return LoadDNDData(m_data, kPhone); }

bool CGlobalDND::SaveDNDData(int)
{
    StoreDNDData(m_data, kPhone);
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
