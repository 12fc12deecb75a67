#include "startwiseui.h"
#include <QCoreApplication>
#include "DlgStartwise.h"
#include "MainWnd.h"
#include "UIManager.h"
#include "trace.h"

constexpr char kDialog[] = "CDlgStartwise";

void Startwise_RegisterDlgClass() { CDialogFactory::RegisterDialog(kDialog, CDlgStartwise::CreateInstance); }

bool Startwise_OpenDlg(const std::string& page, bool repaint)
{
    auto* dialog = dynamic_cast<CDlgStartwise*>(UIManager_CreatePrivateDlg(kDialog, ""));
    if (!dialog) {
        app_log(MODULE_WIZARD_SCREENS, 3, "Open DlgStartwise Error!\n");
        return false;
    }
    dialog->SetPageType(page);
    UIManager_UpdateWnd(dialog);
    if (repaint) {
        GetMainWndInstance()->repaint();
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
    return true;
}

bool Startwise_Destroy()
{
    UIManager_ReturnToIdle(false);
    return true;
}
