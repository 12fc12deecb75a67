/*
 * Puts the top dialog, the title, the soft keys and the line keys together in one window.
 * ShowDialog places a dialog and gives it the focus; DrawSoftkey then fills title and soft keys
 * from the top dialog, or the soft keys from an open message box. Each redraw ends in
 * UpdateGuards, which tells the press guards what OK, Cancel and typed characters would now do.
 * Whoever changes a dialog's title or soft keys must therefore call DrawSoftkey.
 */
#include "MainWnd.h"
#include <QLineEdit>
#include <algorithm>
#include <utility>
#include "BaseDialog.h"
#include "InputHook.h"
#include "InputMethod.h"
#include "LineKeyPanel.h"
#include "PopupBox.h"
#include "SoftKeyBar.h"
#include "Theme.h"
#include "TitleBar.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "standin.h"

static QRect AreaOf(int windowType)
{
    if (windowType == WINDOW_IMAGE)
        return {0, 0, 480, 272};
    return windowType == WINDOW_XML_BROWSER ? RECT_XMLBrowser : RECT_ZERO;
}

CMainWnd* GetMainWndInstance()
{
    static auto* const window = new CMainWnd;
    return window;
}

CMainWnd::CMainWnd()
    : m_title(new CTitleBar(this)), m_softKeys(new CSoftKeyBar(this)), m_lineKeys(new CLineKeyPanel(this))
{
    setWindowTitle("Phone");
    setFixedSize(480, 340);
    m_title->setGeometry(0, 0, 480, 34);
    // The soft keys end at 232 + 40 = 272, the lower edge of the phone's screen; the line keys
    // fill the other 68 pixels.
    m_softKeys->setGeometry(0, 232, 480, 40);
    m_lineKeys->setGeometry(0, 272, 480, 68);
}

void CMainWnd::ShowDialog(CBaseDialog* dialog)
{
    if (dialog) {
        dialog->setPalette(dialog->m_windowType == WINDOW_XML_BROWSER ? theme::BrowserPalette() : QPalette());
        dialog->setGeometry(AreaOf(dialog->m_windowType));
        dialog->stackUnder(m_softKeys);                 // and so under open message boxes
        dialog->show();
        if (dialog != UIManager_GetTopWindow())         // show() has closed or covered the dialog
            return;
        // The child that last had the focus in this dialog gets it back; without one, the dialog
        // itself takes the keys.
        QWidget* focus = dialog->focusWidget();
        (focus ? focus : dialog)->setFocus();
        if (auto* edit = qobject_cast<QLineEdit*>(focus))
            inputMethod_BeginEdit(edit);                // Qt selects the text: the next key would replace it
    }
    DrawSoftkey();
}

void CMainWnd::DrawSoftkey(CBaseDialog* dialog)
{
    CBaseDialog* top = UIManager_GetTopWindow();
    if (dialog && dialog != top)
        return;
    CPopupBox* box = CPopupBox::Top();
    m_title->SetTitle(top ? top->m_title : QString());
    m_title->ShowClock(!UIManager_IsInIdle());
    m_softKeys->setVisible(box || (top && top->IsShowSoftkey()));
    // A box hides the dialog's soft keys, but the title above remains the dialog's.
    const auto keys = box ? box->Keys() : top ? top->m_softkeys : std::vector<CSoftKeyBarData>();
    m_softKeys->ShowKeys(keys, top, box);

    const std::string name = top ? top->objectName().toStdString() : "";
    // Redrawing the same dialog records nothing. An empty name is stored as well, so a dialog that
    // returns after an empty screen is recorded again.
    if (!name.empty() && name != m_recorded)
        standin_record("window %s", name.c_str());
    m_recorded = name;
    UpdateGuards(top, keys);
}

// Only coloured soft keys and the answers to a message box are actions. All others are harmless.
void CMainWnd::UpdateGuards(const CBaseDialog* top, const std::vector<CSoftKeyBarData>& keys)
{
    const bool isBox = CPopupBox::Top();
    const std::string name = top ? top->objectName().toStdString() : "";
    const std::string subject = top && !top->m_subject.empty() ? top->m_subject : name;
    const bool isKnown = !isBox && top && !top->m_okAction.empty();
    // What OK stands for: the dialog's own action if it names one, else that of the first soft
    // key. For a box, it is always the first key.
    const std::string action = isKnown ? top->m_okAction : keys.empty() ? "" : keys.front().action;
    // A key without a label does not count, so OK is then harmless unless a press action says
    // otherwise.
    const auto ok = std::find_if(keys.begin(), keys.end(), [&](const CSoftKeyBarData& key) {
        return key.action == action && !key.label.isEmpty();
    });
    // The box's action is part of the text, so that a box opening over an unchanged dialog also
    // counts as a new screen.
    const std::string shown = subject + (isBox ? action : ""), front = name + " " + shown;
    const bool acts = ok != keys.end() && (ok->type != SOFTKEY_PLAIN || isBox);
    const CPressAction okAction = ok == keys.end() ? CPressAction() : ok->pressAction;
    // On further pages of soft keys, and under a box, Cancel does not have the dialog's special
    // meaning.
    const CPressAction cancelAction = top && !isBox && m_softKeys->IsFirstPage() ? top->m_cancelAction : CPressAction();
    const CPressAction plainOK(front + " " + action, acts ? CPressAction::ACTS : CPressAction::HARMLESS);
    const CPressAction plainCancel(front, CPressAction::HARMLESS);
    inputHook_GuardOf(PHONE_KEY_OK).SetAction(okAction.what.empty() ? plainOK : okAction);
    inputHook_GuardOf(PHONE_KEY_CANCEL).SetAction(cancelAction.what.empty() ? plainCancel : cancelAction);
    m_screenGuard.SetAction(subject);
    // Emitted last, so that receivers find the guards already set for the new screen.
    if (std::exchange(m_shown, shown) != shown)
        emit ScreenChanged();
}

void CMainWnd::DisplayIMESoftkey(QWidget* edit)
{
    CBaseDialog* top = UIManager_GetTopWindow();
    if (!top)
        return;
    // Changes the dialog's stored key, not just the drawn one, so the name survives later redraws.
    for (CSoftKeyBarData& key : top->m_softkeys)
        if (key.action == "IME")
            key.label = qGetIMETitle(edit);
    DrawSoftkey();
}

void CMainWnd::SwitchNextIMEName(QWidget* edit)
{
    inputMethod_Next(edit);
    DisplayIMESoftkey(edit);
}

void CMainWnd::SetTimerLock(bool) {}
void CMainWnd::SetCheckTimerActive(bool) {}

void CMainWnd::SetStatusText(const QString& text)
{
    // Behind all dialogs, so a page that covers the title hides it again after ShowNotice had
    // raised it.
    m_title->lower();
    m_title->SetStatus(text);
}

void CMainWnd::ShowNotice(const QString& text)
{
    m_title->SetStatus(text);
    m_title->stackUnder(m_softKeys);                    // and so under open message boxes
}

void CMainWnd::SetClock(const QString& time) { m_title->SetClock(time); }
