#include "IdleScreenUI.h"
#include <QTimer>
#include "AccountManager.h"
#include "BaseUI.h"
#include "IdlePopups.h"
#include "IdleScreen.h"
#include "KeyGuard.h"
#include "MainWnd.h"
#include "MsgBox.h"
#include "UIManager.h"
#include "callcore.h"
#include "etlMsgHandler.h"
#include "guestlogin.h"
#include "lines.h"
#include "messages.h"
#include "phonekit.h"

static const char* const kIdleScreen = "CDlgIdleScreen";

static CIdleScreen* Screen() { return static_cast<CIdleScreen*>(UIManager_GetPrivateDlg(kIdleScreen)); }

static int OnChange(msgObject&)
{
    if (Screen())
        Screen()->Refresh();
    return 0;
}

void Idle_RegisterDlgClass()
{
    CDialogFactory::RegisterDialog(kIdleScreen, CIdleScreen::CreateInstance);
    static const CMessageHandlers messages{
        {PHONESTATE_TOP_LIST_CHANGED, PHONESTATE_VOICEMAIL_TEXT, OnChange},
        {DEFAULT_ACCOUNT_CHANGED,     ACCOUNT_STATUS_CHANGED,    OnChange},
        {BROAD_MSG_CONFIG_CHANGE,     BROAD_MSG_CONFIG_CHANGE,   OnChange},
    };
}

void IdleScreenUI_UpdateXMLBrowser(VNList<CustomNotify>& lines)
{
    if (Screen())
        Screen()->ShowServerLines({lines.begin(), lines.end()});
}

// ---- Boxes and questions

void IdleScreenUI_PopupNetWorkMessage() { idlePopups_Show(STATUS_NETWORK_FAULT); }
void IdleScreenUI_PopupMissCall() { idlePopups_Show(STATUS_MISSED_CALL); }
void IdleScreenUI_PopupVoiceMailMessageBox() { idlePopups_Show(STATUS_VOICE_MAIL); }
void IdleScreenUI_PopupNewMessage() { idlePopups_Show(STATUS_TEXT_MESSAGE); }
void IdleScreenUI_PopupCallForward() { idlePopups_Show(STATUS_FORWARDED_CALL); }
void IdleScreenUI_PopupRemoteFailedMissionMessage() { idlePopups_Show(STATUS_REMOTE_PHONEBOOK); }
void IdleScreenUI_PopupDamagedList() { idlePopups_Show(STATUS_DAMAGED_LIST); }
void IdleScreenUI_PopupRestart() { idlePopups_Show(STATUS_RESTART); }

void IdleScreenUI_PopupRemoteControlMessage()
{
    QTimer::singleShot(0, GetMainWndInstance(), [] {
        if (!accessCtr_NeedRequest() || talkLogic_SessionExist(false) || keyGuard_IsLock())
            return;                             // the idle screen asks when it comes up again
        accessCtr_ClearDelayNotifyFlag();
        accessCtr_SetPermissions(
            MsgBox_Ask("Remote control", "Another device wants to control this phone.", "Allow"));
    });
}

void IdleScreenUI_PopupHoteDeskBaseMessage()
{
    QTimer::singleShot(0, GetMainWndInstance(), [] {
        if (MsgBox_Ask("Hot desking", "Remove the lines, calls and messages of the last user?", "Remove"))
            HotDesk_ClearAccount();
    });
}

namespace NS_IDLESCREEN {

CIdleScreenController* CIdleScreenController::GetInstance()
{
    static auto* const instance = new CIdleScreenController;
    return instance;
}

void CIdleScreenController::ClearPopupFlag(int statusId)
{
    CommonUnits_ClearPopupFlag(statusId);
    idlePopups_Update();
}

}

// ---- Others

void IdleScreenUI_OpenMainMenu() { BaseUI_CreateSubPage("main_menu", 0); }

void IdleScreenUI_SwitchDefaultAccount(bool forward)
{
    CAccountManager* lines = CAccountManager::GetInstance();
    const int count = acc_AccountNum();
    for (int step = 1; step < count; ++step) {
        const int id = (lines->GetDefaultAccountID() + (forward ? step : count - step)) % count;
        const CAccount* line = lines->GetAccountByAccountId(id);
        if (line && line->IsAccountUsable())
            return lines->SaveDefaultAccount(id);
    }
}
