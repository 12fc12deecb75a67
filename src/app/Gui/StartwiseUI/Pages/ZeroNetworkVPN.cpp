/*
 * Turns the VPN on or off through a single choice box. The stored state is read anew for loading
 * and for comparing, so the page keeps no copy of its own.
 */
#include "NetworkPages.h"

static NS_SETTING::CNetworkController* Settings() { return NS_SETTING::CNetworkController::GetInstance(); }

CDlgZeroNetwork_VPN::CDlgZeroNetwork_VPN(QWidget* parent) : CNetworkPage(parent) { InitData(); }

void CDlgZeroNetwork_VPN::InitData()
{
    m_cmbActive = NewChoice();
    AddChoices(m_cmbActive, {{"Disabled", false}, {"Enabled", true}});
    // The page has one row that doesn't depend on the choice, so the list is built once and no
    // handler is needed.
    m_vecWidgetPair = {Row("VPN Active", m_cmbActive)};
}

void CDlgZeroNetwork_VPN::GetCurrentPageData(NetworkVpnData& data) const { data.on = GetValue(m_cmbActive); }
void CDlgZeroNetwork_VPN::SetCurrentPageData(const NetworkVpnData& data) { SetValue(m_cmbActive, data.on); }

bool CDlgZeroNetwork_VPN::LoadPageData()
{
    NetworkVpnData data;
    if (!Settings()->GetVpnData(&data))
        return false;
    SetCurrentPageData(data);
    return true;
}

bool CDlgZeroNetwork_VPN::IsStatusChanged()
{
    NetworkVpnData stored, shown;
    GetCurrentPageData(shown);
    // A failed read counts as unchanged, and SavePageData then writes nothing.
    return Settings()->GetVpnData(&stored) && stored.on != shown.on;
}

bool CDlgZeroNetwork_VPN::IsInputDataValid(InputDataErrorInfo& info)
{
    // The config file is required just for switching on; switching off works without it. There is
    // no field to correct here, hence the null pointer.
    return Check(!GetValue(m_cmbActive) || Settings()->IsOpenVPNConfigExist(),
                 "Please upload VPN config file firstly!", nullptr, info);
}

bool CDlgZeroNetwork_VPN::SavePageData()
{
    NetworkVpnData data;
    GetCurrentPageData(data);
    if (IsStatusChanged())
        Settings()->SetVpnData(data);
    return true;
}
