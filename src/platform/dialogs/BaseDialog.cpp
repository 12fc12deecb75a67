/*
 * Gives screens neutral defaults, so that a page overrides only what it needs. Title and soft keys
 * are kept in the dialog, and the main window draws them.
 */
#include "BaseDialog.h"
#include <QKeyEvent>
#include "MainWnd.h"

// QDialog turns flags without a window type into a separate window; Qt::SubWindow prevents that.
CBaseDialog::CBaseDialog(QWidget* parent, Qt::WindowFlags flags)
    : QDialog(parent ? parent : GetMainWndInstance(), flags & Qt::WindowType_Mask ? flags : flags | Qt::SubWindow)
{
    setAutoFillBackground(true);
}

void CBaseDialog::Init() {}
void CBaseDialog::Uninit() {}
void CBaseDialog::SetData(void*) {}
void CBaseDialog::OnReturnToIdle() {}
bool CBaseDialog::WaitsBelowCall() const { return false; }
void CBaseDialog::OnFocusChanged(bool) {}
bool CBaseDialog::IsShowSoftkey() { return true; }
bool CBaseDialog::OnAction(const QString&) { return false; }
bool CBaseDialog::eventFilter(QObject*, QEvent*) { return false; }
void CBaseDialog::keyPressEvent(QKeyEvent* event) { event->ignore(); }

void CBaseDialog::InitSoftKeyData() { m_softkeys.assign(4, {}); }

void CBaseDialog::SetTitle(const QString& title)
{
    m_title = title;
    GetMainWndInstance()->DrawSoftkey(this);
}
