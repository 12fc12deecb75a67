#include "absent.h"

#include "DlgZeroNetworkWANPort.h"

CDlgZeroNetworkWANPort::CDlgZeroNetworkWANPort(QWidget* parent) : CNetworkPage(parent)
{
    Absent(__func__);
}

void CDlgZeroNetworkWANPort::SetMode(int mode)
{
    Absent(__func__);
}

bool CDlgZeroNetworkWANPort::LoadPageData()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkWANPort::IsStatusChanged()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkWANPort::IsInputDataValid(InputDataErrorInfo& info)
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkWANPort::SavePageData()
{
    Absent(__func__);
    return {};
}

void CDlgZeroNetworkWANPort::InitData()
{
    Absent(__func__);
}

void CDlgZeroNetworkWANPort::AddPageContent()
{
    Absent(__func__);
}

void CDlgZeroNetworkWANPort::OnCmbBoxTypeChanged(int nIndex)
{
    Absent(__func__);
}

void CDlgZeroNetworkWANPort::GetCurrentPageData(NetworkWanStaticIpData& data) const
{
    Absent(__func__);
}

void CDlgZeroNetworkWANPort::GetCurrentPageData(NetworkWanPppoeData& data) const
{
    Absent(__func__);
}

void CDlgZeroNetworkWANPort::SetCurrentPageData(const NetworkWanTypeData& data)
{
    Absent(__func__);
}

void CDlgZeroNetworkWANPort::SetCurrentPageData(const NetworkWanStaticIpData& data)
{
    Absent(__func__);
}

void CDlgZeroNetworkWANPort::SetCurrentPageData(const NetworkWanPppoeData& data)
{
    Absent(__func__);
}

bool CDlgZeroNetworkWANPort::ComparePageData(const NetworkWanStaticIpData& a, const NetworkWanStaticIpData& b)
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkWANPort::ComparePageData(const NetworkWanPppoeData& a, const NetworkWanPppoeData& b)
{
    Absent(__func__);
    return {};
}
