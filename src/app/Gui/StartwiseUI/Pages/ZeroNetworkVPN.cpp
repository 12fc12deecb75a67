#include "absent.h"

#include "NetworkPages.h"

CDlgZeroNetwork_VPN::CDlgZeroNetwork_VPN(QWidget* parent) : CNetworkPage(parent)
{
    Absent(__func__);
}

bool CDlgZeroNetwork_VPN::LoadPageData()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork_VPN::IsStatusChanged()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork_VPN::IsInputDataValid(InputDataErrorInfo& info)
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork_VPN::SavePageData()
{
    Absent(__func__);
    return {};
}

void CDlgZeroNetwork_VPN::InitData()
{
    Absent(__func__);
}

void CDlgZeroNetwork_VPN::GetCurrentPageData(NetworkVpnData& data) const
{
    Absent(__func__);
}

void CDlgZeroNetwork_VPN::SetCurrentPageData(const NetworkVpnData& data)
{
    Absent(__func__);
}
