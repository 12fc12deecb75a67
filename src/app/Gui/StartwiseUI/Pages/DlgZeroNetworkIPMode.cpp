#include "DlgZeroNetworkIPMode.h"
#include <algorithm>
#include "DlgZeroNetworkWANPort.h"

CDlgZeroNetworkIPMode::CDlgZeroNetworkIPMode(QWidget* parent) : CNetworkPage(parent) { InitData(); }

void CDlgZeroNetworkIPMode::InitData()
{
    m_ipv4Page = new CDlgZeroNetworkWANPort(this);
    m_ipv6Page = new CDlgZeroNetworkWANPort(this);
    m_ipv4Page->SetMode(0);
    m_ipv6Page->SetMode(1);
    m_cmbMode = NewChoice();
    AddChoices(m_cmbMode, {{"IPv4", IP_ADDR_IPV4}, {"IPv6", IP_ADDR_IPV6}, {"IPv4 & IPv6", IP_ADDR_BOTH}});

    for (CNetworkPage* page : {m_ipv4Page, m_ipv6Page})
        connect(page, &CNetworkPage::ReLayout, this, [this](CBaseDialog* sender) { OnWANTypeChanged(sender); });
    connect(m_cmbMode, &QComboBox::currentIndexChanged, this, [this](int index) { OnCmbBoxModeChanged(index); });
}

std::vector<CDlgZeroNetworkWANPort*> CDlgZeroNetworkIPMode::ShownPages() const
{
    switch (GetValue(m_cmbMode)) {
        case IP_ADDR_IPV4: return {m_ipv4Page};
        case IP_ADDR_IPV6: return {m_ipv6Page};
        default: return {m_ipv4Page, m_ipv6Page};
    }
}

void CDlgZeroNetworkIPMode::DoReLayout()
{
    m_ipv4Page->hideWidget();
    m_ipv6Page->hideWidget();
    m_vecWidgetPair = {Row("IP Mode", m_cmbMode)};
    for (const CDlgZeroNetworkWANPort* page : ShownPages())
        m_vecWidgetPair += page->m_vecWidgetPair;
}

void CDlgZeroNetworkIPMode::OnCmbBoxModeChanged(int)
{
    DoReLayout();
    emit ReLayout(this, 0);
}

void CDlgZeroNetworkIPMode::OnWANTypeChanged(CBaseDialog* pDlg)
{
    DoReLayout();
    int row = 1;                                // row of the WAN type
    if (pDlg == m_ipv6Page && GetValue(m_cmbMode) == IP_ADDR_BOTH)
        row += int(m_ipv4Page->m_vecWidgetPair.size());
    emit ReLayout(this, row);
}

bool CDlgZeroNetworkIPMode::LoadPageData()
{
    m_loadedMode = NS_SETTING::CNetworkController::GetInstance()->GetStoredIPMode();
    SetValue(m_cmbMode, m_loadedMode);
    m_ipv4Page->LoadPageData();
    m_ipv6Page->LoadPageData();
    DoReLayout();
    return true;
}

bool CDlgZeroNetworkIPMode::IsStatusChanged()
{
    const auto pages = ShownPages();
    return GetValue(m_cmbMode) != m_loadedMode ||
           std::any_of(pages.begin(), pages.end(), [](auto* page) { return page->IsStatusChanged(); });
}

bool CDlgZeroNetworkIPMode::IsInputDataValid(InputDataErrorInfo& info)
{
    const auto pages = ShownPages();
    return std::all_of(pages.begin(), pages.end(), [&](auto* page) { return page->IsInputDataValid(info); });
}

bool CDlgZeroNetworkIPMode::SavePageData()
{
    if (const int mode = GetValue(m_cmbMode); mode != m_loadedMode) {
        NS_SETTING::CNetworkController::GetInstance()->SetWanIPMode(mode);
        m_loadedMode = mode;
    }
    const auto pages = ShownPages();
    return std::all_of(pages.begin(), pages.end(), [](auto* page) { return page->SavePageData(); });
}
