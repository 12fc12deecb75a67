#include "absent.h"

#include "NetworkPages.h"

CDlgZeroNetworkX_Mode::CDlgZeroNetworkX_Mode(QWidget* parent) : CNetworkPage(parent)
{
    Absent(__func__);
}

bool CDlgZeroNetworkX_Mode::LoadPageData()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkX_Mode::IsStatusChanged()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkX_Mode::IsInputDataValid(InputDataErrorInfo& info)
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkX_Mode::SavePageData()
{
    Absent(__func__);
    return {};
}

void CDlgZeroNetworkX_Mode::InitData()
{
    Absent(__func__);
}

void CDlgZeroNetworkX_Mode::OnCmbBoxX_ModeCurrentIndexChanged(int nIndex)
{
    Absent(__func__);
}

void CDlgZeroNetworkX_Mode::GetCurrentPageData(Network802Dot1xData& data) const
{
    Absent(__func__);
}

void CDlgZeroNetworkX_Mode::SetCurrentPageData(const Network802Dot1xData& data)
{
    Absent(__func__);
}

bool CDlgZeroNetworkX_Mode::ComparePageData(const Network802Dot1xData& a, const Network802Dot1xData& b)
{
    Absent(__func__);
    return {};
}
