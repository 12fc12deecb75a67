#include "UIManager.h"
#include <algorithm>
#include <iterator>
#include <map>
#include <utility>
#include <vector>
#include "BaseDialog.h"
#include "KeyGuard.h"
#include "MainWnd.h"
#include "MsgBox.h"
#include "PopupBox.h"
#include "StyleUI.h"

using CreateProc = CBaseDialog* (*)();

static std::map<std::string, CreateProc> g_classes;
static std::multimap<std::string, CBaseDialog*> g_dialogs;      // if several share a name, the last one counts
static std::vector<CBaseDialog*> g_stack;       // open dialogs; the last one is on top
static std::vector<CBaseDialog*> g_closed;
static CBaseDialog* g_shown = nullptr;
static CBaseDialog* g_notifiedTop = nullptr;    // the last one that got OnFocusChanged(true)

void CDialogFactory::RegisterDialog(const char* className, CreateProc create) { g_classes[className] = create; }

void UIManager_Init() { keyGuard_Start(); }
void UIManager_SetMainWnd(CMainWnd*) {}         // there is only one

// ---- Queries

CBaseDialog* UIManager_GetTopWindow() { return g_stack.empty() ? nullptr : g_stack.back(); }

CBaseDialog* UIManager_GetPrivateDlg(const std::string& dialogName)
{
    const auto [first, end] = g_dialogs.equal_range(dialogName);
    return first == end ? nullptr : std::prev(end)->second;
}

static bool Exists(const CBaseDialog* dialog)
{
    return std::any_of(g_dialogs.begin(), g_dialogs.end(), [=](const auto& entry) { return entry.second == dialog; });
}

bool UIManager_IsOpen(int windowType)
{
    return std::any_of(g_stack.begin(), g_stack.end(),
                       [=](const CBaseDialog* dialog) { return dialog->m_windowType == windowType; });
}

static bool IsOnTop(int windowType)
{
    const CBaseDialog* top = UIManager_GetTopWindow();
    return top && top->m_windowType == windowType;
}

bool UIManager_IsInIdle() { return IsOnTop(WINDOW_IDLE); }
bool UIManager_IsInTalk() { return IsOnTop(WINDOW_TALK); }
bool UIManager_IsInPage() { return UIManager_GetTopWindow() && !UIManager_IsInIdle() && !UIManager_IsInTalk(); }
bool LogicUIManager_IsTopWndIdle() { return IsOnTop(WINDOW_IDLE); }
bool LogicUIManager_IsTopWndZero() { return IsOnTop(WINDOW_WIZARD); }

// ---- Which dialog shows

static void Hide(CBaseDialog* dialog)
{
    if (g_shown == dialog)
        g_shown = nullptr;
    if (isChildOf(GetMainWndInstance()->focusWidget(), dialog))
        GetMainWndInstance()->setFocus();       // otherwise hiding moves the focus inside the dialog
    dialog->hide();
}

static void NotifyNoLongerOnTop()
{
    CBaseDialog* before = std::exchange(g_notifiedTop, nullptr);
    CPopupBox::CloseBoxesOf(before);
    before->OnFocusChanged(false);
}

// Each dialog gets true and false alternately, even if OnFocusChanged itself opens or closes dialogs.
static void NotifyTopDialog()
{
    while (g_notifiedTop != UIManager_GetTopWindow()) {
        if (g_notifiedTop) {
            NotifyNoLongerOnTop();
        } else {
            g_notifiedTop = UIManager_GetTopWindow();
            if (g_notifiedTop->m_windowType == WINDOW_TALK)
                MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);     // a page's message box would block the call's keys
            g_notifiedTop->OnFocusChanged(true);
        }
    }
}

static void ShowTop()
{
    CBaseDialog* top = UIManager_GetTopWindow();
    if (g_shown && g_shown != top)
        Hide(g_shown);
    g_shown = top;
    GetMainWndInstance()->ShowDialog(top);
    NotifyTopDialog();
}

// ---- Opening

// Reuses the open dialog of this name. If that one holds unsaved input, makes a second one.
CBaseDialog* UIManager_CreatePrivateDlg(const std::string& className, const std::string& dialogName)
{
    const std::string& name = dialogName.empty() ? className : dialogName;
    if (CBaseDialog* dialog = UIManager_GetPrivateDlg(name); dialog && !dialog->WaitsBelowCall())
        return dialog;
    const auto dialogClass = g_classes.find(className);
    CBaseDialog* dialog = dialogClass == g_classes.end() ? nullptr : dialogClass->second();
    if (!dialog)
        return nullptr;
    dialog->setParent(GetMainWndInstance(), Qt::SubWindow);
    dialog->setObjectName(QString::fromStdString(name));
    g_dialogs.emplace(name, dialog);
    dialog->Init();
    return UIManager_GetPrivateDlg(name);
}

void UIManager_UpdateWnd(CBaseDialog* dialog)
{
    GetMainWndInstance()->show();
    GetMainWndInstance()->activateWindow();
    if (!Exists(dialog))
        return;
    g_stack.erase(std::remove(g_stack.begin(), g_stack.end(), dialog), g_stack.end());
    g_stack.push_back(dialog);
    ShowTop();
}

void UIManager_SetTopWindow(CBaseDialog* dialog) { UIManager_UpdateWnd(dialog); }

void UIManager_PutBelowPages(CBaseDialog* dialog)
{
    if (!Exists(dialog) || std::count(g_stack.begin(), g_stack.end(), dialog) > 0)
        return;
    const auto home = std::find_if(g_stack.rbegin(), g_stack.rend(), [](const CBaseDialog* below) {
        return below->m_windowType == WINDOW_IDLE || below->m_windowType == WINDOW_TALK;
    });
    g_stack.insert(home.base(), dialog);
    ShowTop();
}

// ---- Closing

static void RemoveFromStack(CBaseDialog* dialog)
{
    const auto entry = std::find_if(g_dialogs.begin(), g_dialogs.end(),
                                    [=](const auto& candidate) { return candidate.second == dialog; });
    g_dialogs.erase(entry);
    g_stack.erase(std::remove(g_stack.begin(), g_stack.end(), dialog), g_stack.end());
    if (g_notifiedTop == dialog)
        NotifyNoLongerOnTop();
}

static void DeleteClosed()
{
    if (CPopupBox::CountRunning() > 0)          // a closed dialog may wait for a box; this runs again when that ends
        return;
    for (CBaseDialog* dialog : std::exchange(g_closed, {}))
        delete dialog;
}

void UIManager_DeleteClosedSoon()
{
    struct DelayedDeletion : QObject {
        ~DelayedDeletion() override { DeleteClosed(); }
    };
    if (!g_closed.empty())
        (new DelayedDeletion)->deleteLater();   // Qt deletes it after the running functions have returned
}

static void DeleteSoon(CBaseDialog* dialog)
{
    dialog->Uninit();
    Hide(dialog);
    g_closed.push_back(dialog);
    UIManager_DeleteClosedSoon();
}

void UIManager_PutPrivateDlg(CBaseDialog* dialog)
{
    if (!Exists(dialog))
        return;
    RemoveFromStack(dialog);
    DeleteSoon(dialog);
    ShowTop();
}

// Keeps the idle screen, the talk screen and what stays open below a call, such as the wizard. OnReturnToIdle may close
// other dialogs or call this function again.
void UIManager_ReturnToIdle(bool)
{
    const auto closes = [](const CBaseDialog* dialog) {
        return dialog->m_windowType != WINDOW_IDLE && dialog->m_windowType != WINDOW_TALK &&
               dialog->m_windowType != WINDOW_WIZARD && !dialog->WaitsBelowCall();
    };
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    for (;;) {
        const auto dialog = std::find_if(g_stack.rbegin(), g_stack.rend(), closes);
        if (dialog == g_stack.rend())
            break;
        CBaseDialog* leaving = *dialog;
        RemoveFromStack(leaving);
        leaving->OnReturnToIdle();
        DeleteSoon(leaving);
    }
    std::stable_partition(g_stack.begin(), g_stack.end(),
                          [](const CBaseDialog* dialog) { return dialog->m_windowType != WINDOW_TALK; });
    ShowTop();
}
