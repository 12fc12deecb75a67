/*
 * Opens, redraws, and closes the browser's dialog, which is found by its name in the UI manager.
 * Pages are opened only while the logic has an object to show and the keypad is not locked. The
 * data fetched here serves just for that check and is not handed to the dialog.
 */
#include "XMLBrowserUIManager.h"
#include "DlgXMLBrowser.h"
#include "KeyGuard.h"
#include "MsgBox.h"
#include "UIManager.h"
#include "XMLObjects.h"
#include "screenscript.h"
#include "trace.h"

constexpr char kDialog[] = "CDlgXMLBrowser";

CXMLBrowserUIManager* GetXBUIManagerInstance()
{
    static CXMLBrowserUIManager manager;
    return &manager;
}

bool CXMLBrowserUIManager::IsLocked()
{
    constexpr int kModule = 3;
    return !keyGuard_IsEnableModuld(kModule, nullptr);
}

void CXMLBrowserUIManager::UpdateXMLBrowserWnd()
{
    XMLLogicToUIData data;
    if (!xmlbrowser_GetData(data) || IsLocked())
        return;
    // Open message boxes go first, so that none stays in front of the new page.
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    auto* dialog = dynamic_cast<CDlgXMLBrowser*>(UIManager_CreatePrivateDlg(kDialog, kDialog));
    if (!dialog) {
        app_log(MODULE_XML_SCREENS, 3, "Create XML Browser Dialog error!\n");
        return;
    }
    // A dialog already on top does not come up again, so it has to be told to draw the new object.
    if (dialog == UIManager_GetTopWindow())
        dialog->Redraw();
    else
        UIManager_UpdateWnd(dialog);            // it draws itself when it comes up
}

void CXMLBrowserUIManager::KeepInput()
{
    // Looks the dialog up without creating it; when none is open, there is no input to keep.
    if (auto* dialog = dynamic_cast<CDlgXMLBrowser*>(UIManager_GetPrivateDlg(kDialog)))
        dialog->KeepInput();
}

void CXMLBrowserUIManager::OpenBelowPages()
{
    XMLLogicToUIData data;
    // Puts the browser under the phone pages, so the page the user is working in stays in front.
    if (xmlbrowser_GetData(data) && !IsLocked())
        UIManager_PutBelowPages(UIManager_CreatePrivateDlg(kDialog, kDialog));
}

void CXMLBrowserUIManager::ExitXMLBrowserDlg()
{
    if (CBaseDialog* dialog = UIManager_GetPrivateDlg(kDialog))
        UIManager_PutPrivateDlg(dialog);
}
