#include "DlgZeroNetwork.h"
#include <algorithm>
#include <utility>
#include "BaseUI.h"
#include "DlgZeroNetworkIPMode.h"
#include "Language.h"
#include "MsgBox.h"
#include "NetworkPages.h"
#include "UIKernel.h"

CDlgZeroNetwork::CDlgZeroNetwork(QWidget* parent, std::function<void()> onFocusChanged)
    : QDialog(parent, Qt::SubWindow | Qt::FramelessWindowHint), m_pFrame(new CFrameSetting(this, false, true))
{
    hide();
    setGeometry(0, 0, RECT_ZERO.width(), RECT_ZERO.height());
    m_pFrame->SetRect(0, 0, RECT_ZERO.width(), RECT_ZERO.height());
    connect(m_pFrame, &CFrameSetting::CurrentIndexChanged, this, std::move(onFocusChanged));
    AddPage(new CDlgZeroNetworkIPMode(this));
    AddPage(new CDlgZeroNetwork_VLAN(this));
    AddPage(new CDlgZeroNetworkX_Mode(this));
    AddPage(new CDlgZeroNetwork_VPN(this));
}

void CDlgZeroNetwork::AddPage(CNetworkPage* page)
{
    m_pages.push_back(page);
    connect(page, &CNetworkPage::ReLayout, this, [this](CBaseDialog* sender, int row) { DoReLayout(sender, row); });
}

void CDlgZeroNetwork::Init()
{
    for (CNetworkPage* page : m_pages) {
        const QSignalBlocker oneLayoutForAll(page);
        page->LoadPageData();
    }
    DoReLayout(m_pages.front(), 0);
}

void CDlgZeroNetwork::DoReLayout(CBaseDialog* page, int row)
{
    m_rows.clear();
    int first = 0;
    for (const CNetworkPage* candidate : m_pages) {
        if (candidate == page)
            first = int(m_rows.size());
        m_rows += candidate->m_vecWidgetPair;
    }
    m_pFrame->SetContent(m_rows, false, true);
    m_pFrame->SetCurrentIndex(first + row, false);
}

bool CDlgZeroNetwork::IsStatusChanged() const
{
    return std::any_of(m_pages.begin(), m_pages.end(), [](CNetworkPage* page) { return page->IsStatusChanged(); });
}

bool CDlgZeroNetwork::CheckInputData()
{
    InputDataErrorInfo error;
    if (std::all_of(m_pages.begin(), m_pages.end(), [&](auto* page) { return page->IsInputDataValid(error); }))
        return true;
    SetErrorFocus(error.widget);
    MsgBox_PopupMessageBox(GetLanguageHelper()->TranslateText("Warning"),
                           GetLanguageHelper()->TranslateText(error.message), POPUPBOX_WARNING, 1000, "", "");
    return false;
}

void CDlgZeroNetwork::SetErrorFocus(QLineEdit* edit)
{
    const auto isItsRow = [=](const QWidgetPair& row) { return row.widget == edit; };
    const auto row = std::find_if(m_rows.begin(), m_rows.end(), isItsRow);
    if (!edit || row == m_rows.end())
        return;
    m_pFrame->SetCurrentIndex(int(row - m_rows.begin()), false);
    edit->end(false);
}

bool CDlgZeroNetwork::SaveNetworkData()
{
    if (IsStatusChanged() && !CheckInputData())
        return false;
    const auto save = [](CNetworkPage* page) {
        if (!page->IsStatusChanged())
            return true;
        if (!page->SavePageData())
            return false;
        GetNetworkChangeObjectInstance()->SetNetworkChangeFlag(true);
        return true;
    };
    return std::all_of(m_pages.begin(), m_pages.end(), save);
}

bool CDlgZeroNetwork::eventFilter(QObject* object, QEvent* event)
{
    return object && event && m_pFrame->eventFilter(object, event);
}
