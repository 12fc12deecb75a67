/*
 * Opens, queries and closes the setup wizard for the rest of the program. The dialog manager holds
 * the dialog under the name kDialog, and it is looked up there on each call, so no pointer is kept
 * here.
 */
#include "startwiseui.h"
#include "DlgStartwise.h"
#include "UIManager.h"
#include "trace.h"

constexpr char kDialog[] = "CDlgStartwise";

void Startwise_RegisterDlgClass() { CDialogFactory::RegisterDialog(kDialog, CDlgStartwise::CreateInstance); }

static CDlgStartwise* Wizard() { return dynamic_cast<CDlgStartwise*>(UIManager_GetPrivateDlg(kDialog)); }

bool Startwise_OpenDlg(const std::string& page)
{
    // Has to be asked before the dialog is created, as Wizard() would find it afterwards. A wizard
    // that was already open just changes its page.
    const bool isOpen = Wizard() != nullptr;
    auto* dialog = dynamic_cast<CDlgStartwise*>(UIManager_CreatePrivateDlg(kDialog, ""));
    if (!dialog) {
        app_log(MODULE_WIZARD_SCREENS, 3, "Open DlgStartwise Error!\n");
        return false;
    }
    dialog->SetPageType(page);
    if (!isOpen)
        UIManager_UpdateWnd(dialog);
    return true;
}

bool Startwise_HasChanges() { return Wizard() && Wizard()->HasChanges(); }

bool Startwise_Destroy()
{
    UIManager_PutPrivateDlg(Wizard());
    return true;
}
