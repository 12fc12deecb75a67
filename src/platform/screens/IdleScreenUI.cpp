/*
 * Gives the idle screen's functions bodies that only pass their own name to Absent and ignore
 * their arguments. GetInstance is the exception and returns a real object.
 */
#include "absent.h"

#include "CustomNotify.h"
#include "IdleScreenUI.h"

void Idle_RegisterDlgClass()
{
    Absent(__func__);
}

void IdleScreenUI_UpdateXMLBrowser(VNList<CustomNotify>& lines)
{
    Absent(__func__);
}

void IdleScreenUI_PopupNetWorkMessage()
{
    Absent(__func__);
}

void IdleScreenUI_PopupMissCall()
{
    Absent(__func__);
}

void IdleScreenUI_PopupVoiceMailMessageBox()
{
    Absent(__func__);
}

void IdleScreenUI_PopupNewMessage()
{
    Absent(__func__);
}

void IdleScreenUI_PopupCallForward()
{
    Absent(__func__);
}

void IdleScreenUI_PopupRemoteFailedMissionMessage()
{
    Absent(__func__);
}

void IdleScreenUI_PopupRemoteControlMessage()
{
    Absent(__func__);
}

void IdleScreenUI_PopupHoteDeskBaseMessage()
{
    Absent(__func__);
}

void IdleScreenUI_OpenMainMenu()
{
    Absent(__func__);
}

void IdleScreenUI_SwitchDefaultAccount(bool forward)
{
    Absent(__func__);
}

namespace NS_IDLESCREEN {

CIdleScreenController* CIdleScreenController::GetInstance()
{
    // Created at the first call and not deleted, so the pointer stays valid until the process has
    // ended.
    static auto* const instance = new CIdleScreenController;
    return instance;
}

void CIdleScreenController::ClearPopupFlag(int statusId)
{
    // __func__ holds just "ClearPopupFlag", without the class or namespace.
    Absent(__func__);
}

}
