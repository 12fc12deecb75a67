#include "DialogManager.h"
#include <algorithm>
#include <iterator>
#include <utility>
#include "BaseDialog.h"
#include "MainWnd.h"
#include "MsgBox.h"
#include "PopupBox.h"
#include "StyleUI.h"

using CreateProc = CBaseDialog* (*)();

static std::map<std::string, CreateProc>& DialogClasses()
{
    static auto* const classes = new std::map<std::string, CreateProc>;
    return *classes;
}

void CDialogFactory::RegisterDialog(const char* className, CreateProc create) { DialogClasses()[className] = create; }

CDialogManager* CDialogManager::GetInstance()
{
    static auto* const manager = new CDialogManager;
    return manager;
}

CBaseDialog* CDialogManager::Find(const std::string& dialogName) const
{
    const auto [first, end] = m_dialogs.equal_range(dialogName);
    return first == end ? nullptr : std::prev(end)->second;
}

bool CDialogManager::Has(int windowType) const
{
    return std::any_of(m_stack.begin(), m_stack.end(),
                       [=](const CBaseDialog* dialog) { return dialog->m_windowType == windowType; });
}

bool CDialogManager::IsOpen(const CBaseDialog* dialog) const
{
    return std::any_of(m_dialogs.begin(), m_dialogs.end(), [=](const auto& entry) { return entry.second == dialog; });
}

// One with something that its user has entered stays for him: who wants to show something else there gets another.
CBaseDialog* CDialogManager::Create(const std::string& className, const std::string& dialogName)
{
    const std::string& name = dialogName.empty() ? className : dialogName;
    if (CBaseDialog* dialog = Find(name); dialog && !dialog->WaitsBelowCall())
        return dialog;
    const auto dialogClass = DialogClasses().find(className);
    CBaseDialog* dialog = dialogClass == DialogClasses().end() ? nullptr : dialogClass->second();
    if (!dialog)
        return nullptr;
    dialog->setParent(GetMainWndInstance(), Qt::SubWindow);
    dialog->setObjectName(QString::fromStdString(name));
    m_dialogs.emplace(name, dialog);
    dialog->Init();
    return Find(name);
}

void CDialogManager::BringUp(CBaseDialog* dialog)
{
    if (!IsOpen(dialog))
        return;
    m_stack.erase(std::remove(m_stack.begin(), m_stack.end(), dialog), m_stack.end());
    m_stack.push_back(dialog);
    ShowTop();
}

void CDialogManager::PutBelowPages(CBaseDialog* dialog)
{
    if (!IsOpen(dialog) || std::count(m_stack.begin(), m_stack.end(), dialog) > 0)
        return;
    const auto home = std::find_if(m_stack.rbegin(), m_stack.rend(), [](const CBaseDialog* below) {
        return below->m_windowType == WINDOW_IDLE || below->m_windowType == WINDOW_TALK;
    });
    m_stack.insert(home.base(), dialog);
    ShowTop();
}

void CDialogManager::Close(CBaseDialog* dialog)
{
    if (!IsOpen(dialog))
        return;
    TakeOff(dialog);
    Bury(dialog);
    ShowTop();
}

// The idle and the talk screen stay, and what goes on below a call, such as the wizard. What a dialog does on its way
// out may close others, or come here again.
void CDialogManager::ReturnToIdle()
{
    const auto closes = [](const CBaseDialog* dialog) {
        return dialog->m_windowType != WINDOW_IDLE && dialog->m_windowType != WINDOW_TALK &&
               dialog->m_windowType != WINDOW_WIZARD && !dialog->WaitsBelowCall();
    };
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    for (;;) {
        const auto dialog = std::find_if(m_stack.rbegin(), m_stack.rend(), closes);
        if (dialog == m_stack.rend())
            break;
        CBaseDialog* leaving = *dialog;
        TakeOff(leaving);
        leaving->OnReturnToIdle();
        Bury(leaving);
    }
    std::stable_partition(m_stack.begin(), m_stack.end(),
                          [](const CBaseDialog* dialog) { return dialog->m_windowType != WINDOW_TALK; });
    ShowTop();
}

void CDialogManager::TakeOff(CBaseDialog* dialog)
{
    const auto entry = std::find_if(m_dialogs.begin(), m_dialogs.end(),
                                    [=](const auto& candidate) { return candidate.second == dialog; });
    m_dialogs.erase(entry);
    m_stack.erase(std::remove(m_stack.begin(), m_stack.end(), dialog), m_stack.end());
    if (m_told == dialog)
        TellThatItGaveWay();
}

void CDialogManager::Bury(CBaseDialog* dialog)
{
    dialog->Uninit();
    Hide(dialog);
    m_closed.push_back(dialog);
    DeleteClosedSoon();
}

void CDialogManager::Hide(CBaseDialog* dialog)
{
    if (m_shown == dialog)
        m_shown = nullptr;
    if (isChildOf(GetMainWndInstance()->focusWidget(), dialog))
        GetMainWndInstance()->setFocus();       // hiding would else move the focus inside the dialog
    dialog->hide();
}

void CDialogManager::ShowTop()
{
    CBaseDialog* top = Top();
    if (m_shown && m_shown != top)
        Hide(m_shown);
    m_shown = top;
    GetMainWndInstance()->ShowDialog(top);
    TellWhoIsOnTop();
}

// Each dialog hears true and false in turn, also when OnFocusChanged brings up or closes dialogs.
void CDialogManager::TellWhoIsOnTop()
{
    while (m_told != Top()) {
        if (m_told) {
            TellThatItGaveWay();
        } else {
            m_told = Top();
            if (m_told->m_windowType == WINDOW_TALK)
                MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);     // a note of a page would take the keys of a call
            m_told->OnFocusChanged(true);
        }
    }
}

void CDialogManager::TellThatItGaveWay()
{
    CBaseDialog* before = std::exchange(m_told, nullptr);
    CPopupBox::CloseThoseOf(before);
    before->OnFocusChanged(false);
}

void CDialogManager::DeleteClosedSoon()
{
    struct Undertaker : QObject {
        ~Undertaker() override { CDialogManager::GetInstance()->DeleteClosed(); }
    };
    if (!m_closed.empty())
        (new Undertaker)->deleteLater();        // Qt waits with it until the running functions have returned
}

void CDialogManager::DeleteClosed()
{
    if (CPopupBox::RunningCalls() > 0)          // a closed dialog may wait for one; the end of the last call comes here
        return;
    for (CBaseDialog* dialog : std::exchange(m_closed, {}))
        delete dialog;
}
