/*
 * Gives settings pages defaults that report success and no changes, and one list, m_pFrame, which
 * shows the rows and handles the keys that reach the page's event filter.
 */
#include "BaseSubPage.h"
#include "UIKernel.h"

CDlgBaseSubPage::CDlgBaseSubPage(QWidget* parent) : CBaseDialog(parent), m_pFrame(new CFrameSetting(this, true, true))
{
    m_pFrame->SetRect(0, 0, RECT_ZERO.width(), RECT_ZERO.height());
}

bool CDlgBaseSubPage::LoadPageData() { return true; }
bool CDlgBaseSubPage::IsStatusChanged() { return false; }
bool CDlgBaseSubPage::SavePageData() { return true; }
void CDlgBaseSubPage::ReturnAllEdit() {}
void CDlgBaseSubPage::UninstallAllIME() {}
bool CDlgBaseSubPage::IsInputDataValid(InputDataErrorInfo&) { return true; }

bool CDlgBaseSubPage::eventFilter(QObject* object, QEvent* event) { return m_pFrame->eventFilter(object, event); }

// Hands the rows straight to the list and leaves m_vecWidgetPair as it is.
void CDlgBaseSubPage::AddWidget(const QVector<QWidgetPair>& rows, bool, bool)
{
    m_pFrame->SetContent(rows, true, true);
}
