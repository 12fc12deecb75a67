#pragma once
#include <string>

class CBaseDialog;
class CMainWnd;

void UIManager_Init();
void UIManager_SetMainWnd(CMainWnd* mainWnd);
CBaseDialog* UIManager_CreatePrivateDlg(const std::string& className, const std::string& dialogName);
CBaseDialog* UIManager_GetPrivateDlg(const std::string& dialogName);
void UIManager_PutPrivateDlg(CBaseDialog* dialog);
void UIManager_SetTopWindow(CBaseDialog* dialog);
void UIManager_UpdateWnd(CBaseDialog* dialog);
CBaseDialog* UIManager_GetTopWindow();
void UIManager_ReturnToIdle(bool);
bool UIManager_IsInIdle();
bool UIManager_IsInTalk();
bool LogicUIManager_IsTopWndIdle();
bool LogicUIManager_IsTopWndZero();
