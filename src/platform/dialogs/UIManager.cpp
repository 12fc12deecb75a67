#include "UIManager.h"
#include "BaseDialog.h"
#include "DialogManager.h"
#include "KeyGuardTimer.h"
#include "MainWnd.h"

static CDialogManager* Dialogs() { return CDialogManager::GetInstance(); }

static bool IsOnTop(int windowType)
{
    const CBaseDialog* top = Dialogs()->Top();
    return top && top->m_windowType == windowType;
}

void UIManager_Init() { keyGuard_Start(); }
void UIManager_SetMainWnd(CMainWnd*) {}         // there is only one

CBaseDialog* UIManager_CreatePrivateDlg(const std::string& className, const std::string& dialogName)
{
    return Dialogs()->Create(className, dialogName);
}

CBaseDialog* UIManager_GetPrivateDlg(const std::string& dialogName) { return Dialogs()->Find(dialogName); }
void UIManager_PutPrivateDlg(CBaseDialog* dialog) { Dialogs()->Close(dialog); }
void UIManager_SetTopWindow(CBaseDialog* dialog) { UIManager_UpdateWnd(dialog); }

void UIManager_UpdateWnd(CBaseDialog* dialog)
{
    GetMainWndInstance()->show();
    GetMainWndInstance()->activateWindow();
    Dialogs()->BringUp(dialog);
}

CBaseDialog* UIManager_GetTopWindow() { return Dialogs()->Top(); }
void UIManager_PutBelowPages(CBaseDialog* dialog) { Dialogs()->PutBelowPages(dialog); }
bool UIManager_IsInPage() { return Dialogs()->Top() && !UIManager_IsInIdle() && !UIManager_IsInTalk(); }
void UIManager_ReturnToIdle(bool) { Dialogs()->ReturnToIdle(); }
bool UIManager_IsOpen(int windowType) { return Dialogs()->Has(windowType); }
bool UIManager_IsInIdle() { return IsOnTop(WINDOW_IDLE); }
bool UIManager_IsInTalk() { return IsOnTop(WINDOW_TALK); }
bool LogicUIManager_IsTopWndIdle() { return IsOnTop(WINDOW_IDLE); }
bool LogicUIManager_IsTopWndZero() { return IsOnTop(WINDOW_WIZARD); }
