// The open dialogs, by name. The manager owns them. A closed dialog is hidden and removed at once, but deleted later by
// the event loop, once all MsgBox_PopupMessageBox calls have returned. So a dialog may close itself. GUI thread.
#pragma once
#include <string>

class CBaseDialog;
class CMainWnd;

void UIManager_Init();
void UIManager_SetMainWnd(CMainWnd* mainWnd);

// The dialog of that name, or a new one, hidden. An empty name stands for the class name; null for an unknown class.
CBaseDialog* UIManager_CreatePrivateDlg(const std::string& className, const std::string& dialogName);
CBaseDialog* UIManager_GetPrivateDlg(const std::string& dialogName);
void UIManager_PutPrivateDlg(CBaseDialog* dialog);          // closes the dialog; the one below comes up
void UIManager_DeleteClosedSoon();              // for MsgBox_PopupMessageBox, which calls it at its end

// Shows the main window and brings the dialog to the top; null only shows the window.
void UIManager_UpdateWnd(CBaseDialog* dialog);
CBaseDialog* UIManager_GetTopWindow();
// Opens the dialog below the pages in front, so that the end of a call does not cover what the user is doing.
void UIManager_PutBelowPages(CBaseDialog* dialog);
bool UIManager_IsInPage();                      // neither idle nor talk screen

void UIManager_ReturnToIdle(bool);              // closes message boxes, and dialogs that do not stay open below a call
bool UIManager_IsOpen(int windowType);          // whether a dialog of that WINDOW_TYPE is open, on top or covered
bool UIManager_IsInIdle();
bool UIManager_IsInTalk();
bool LogicUIManager_IsTopWndIdle();
bool LogicUIManager_IsTopWndZero();             // the start-up wizard

// ---- Not called in this phone

void UIManager_SetTopWindow(CBaseDialog* dialog);           // like UIManager_UpdateWnd
