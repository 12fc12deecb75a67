#include "absent.h"

#include "DlgZeroNetworkIPMode.h"

CDlgZeroNetworkIPMode::CDlgZeroNetworkIPMode(QWidget* parent) : CNetworkPage(parent)
{
    Absent(__func__);
}

bool CDlgZeroNetworkIPMode::LoadPageData()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkIPMode::IsStatusChanged()
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkIPMode::IsInputDataValid(InputDataErrorInfo& info)
{
    Absent(__func__);
    return {};
}

bool CDlgZeroNetworkIPMode::SavePageData()
{
    Absent(__func__);
    return {};
}

void CDlgZeroNetworkIPMode::InitData()
{
    Absent(__func__);
}

std::vector<CDlgZeroNetworkWANPort*> CDlgZeroNetworkIPMode::ShownPages() const
{
    Absent(__func__);
    return {};
}

void CDlgZeroNetworkIPMode::DoReLayout()
{
    Absent(__func__);
}

void CDlgZeroNetworkIPMode::OnCmbBoxModeChanged(int nIndex)
{
    Absent(__func__);
}

void CDlgZeroNetworkIPMode::OnWANTypeChanged(CBaseDialog* pDlg)
{
    Absent(__func__);
}
