#include "XMLBrowserUIManager.h"
#include "DlgXMLBrowser.h"
#include "KeyGuard.h"
#include "MsgBox.h"
#include "UIManager.h"
#include "XMLObjects.h"
#include "screenscript.h"
#include "trace.h"

constexpr char kDialog[] = "CDlgXMLBrowser";
constexpr int kGuardedModule = 3;

CXMLBrowserUIManager* GetXBUIManagerInstance()
{
    static CXMLBrowserUIManager manager;
    return &manager;
}

void CXMLBrowserUIManager::UpdateXMLBrowserWnd()
{
    XMLLogicToUIData data;
    if (!xmlbrowser_GetData(data) || !keyGuard_IsEnableModuld(kGuardedModule, nullptr))
        return;
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    auto* dialog = dynamic_cast<CDlgXMLBrowser*>(UIManager_CreatePrivateDlg(kDialog, kDialog));
    if (!dialog) {
        app_log(MODULE_XML_SCREENS, 3, "Create XML Browser Dialog error!\n");
        return;
    }
    dialog->SetData(&data);
    UIManager_UpdateWnd(dialog);
    dialog->UpdateUI(data);
}

void CXMLBrowserUIManager::ExitXMLBrowserDlg()
{
    if (CBaseDialog* dialog = UIManager_GetPrivateDlg(kDialog))
        UIManager_PutPrivateDlg(dialog);
}
