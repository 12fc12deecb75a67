#include "absent.h"

#include "NetworkPages.h"

CDlgZeroNetwork_VLAN::CDlgZeroNetwork_VLAN(QWidget* parent) : CNetworkPage(parent)
{
    Absent(__func__);
}

bool CDlgZeroNetwork_VLAN::LoadPageData()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork_VLAN::IsStatusChanged()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork_VLAN::IsInputDataValid(InputDataErrorInfo& info)
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetwork_VLAN::SavePageData()
{
    Absent(__func__);
    return {};
}

void CDlgZeroNetwork_VLAN::InitData()
{
    Absent(__func__);
}

void CDlgZeroNetwork_VLAN::OnCmbBoxEnableVLANChanged(int nIndex)
{
    Absent(__func__);
}

void CDlgZeroNetwork_VLAN::GetCurrentPageData(NetworkVlanData& data) const
{
    Absent(__func__);
}

void CDlgZeroNetwork_VLAN::SetCurrentPageData(const NetworkVlanData& data)
{
    Absent(__func__);
}

bool CDlgZeroNetwork_VLAN::ComparePageData(const NetworkVlanData& a, const NetworkVlanData& b)
{
    Absent(__func__);
    return {};
}
