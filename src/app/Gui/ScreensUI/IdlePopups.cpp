#include "IdlePopups.h"
#include <algorithm>
#include <utility>
#include "BaseUI.h"
#include "FeatureUI.h"
#include "FindRow.h"
#include "KeyGuard.h"
#include "Menu.h"
#include "MsgBox.h"
#include "Pages/PageHelp.h"
#include "PopupBox.h"
#include "StatusItems.h"
#include "StoredList.h"
#include "VoiceMailController.h"
#include "phonekit.h"

struct StatusBox {
    int id;                                     // of the status item
    const char* title;
    const char* text;                           // shown if the item has no text
    const char* button;                         // "" without one
    void (*open)();
};

static void OpenCalls() { NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_CALL_LOG, 0, true); }

// Calls the voice mail of the only line with new messages, else opens the list of lines.
static void OpenVoiceMail()
{
    VoiceMailInfoListData lines;
    NS_SETTING::CVoiceMailController::GetInstance()->GetInfoList(&lines);
    int account = -1, place = 0, count = 0;
    for (const VoiceMailInfoData& mail : lines) {
        if (mail.unread > 0) {
            account = place;
            ++count;
        }
        ++place;
    }
    if (count == 1)
        SettingUI_VoiceMailCallOut(account);
    else
        BaseUI_CreateSubPage("voice_mail", 0);
}

static void ForgetDamage()
{
    SetDamageSeen();
    CommonUnits_RemoveStatus(STATUS_DAMAGED_LIST);
}

static void Restart()
{
    if (RestartPhone())
        CommonUnits_RemoveStatus(STATUS_RESTART);
}

static const StatusBox kBoxes[] = {
    {STATUS_NETWORK_FAULT, "Network", "There is no network.", "", nullptr},
    {STATUS_MISSED_CALL, "Call history", "You missed a call.", "View", OpenCalls},
    {STATUS_VOICE_MAIL, "Voice mail", "You have new voice mail.", "Listen", OpenVoiceMail},
    {STATUS_TEXT_MESSAGE, "Messages", "You have a new message.", "Read", [] { MessageUI_GotoInboxMessageDlg(true); }},
    {STATUS_FORWARDED_CALL, "Forwarded calls", "A call was forwarded.", "View", OpenCalls},
    {STATUS_REMOTE_PHONEBOOK, "Remote phonebook", "The phonebook could not be loaded.", "", nullptr},
    {STATUS_DAMAGED_LIST, "Damaged data", "", "Done", ForgetDamage},
    {STATUS_RESTART, "Network", "The new settings need a restart.", "Restart", Restart},
};

static CPopupBox* g_box = nullptr;
static QString g_shown;                         // status item, text and button of the box

static void Close()
{
    if (g_box)
        g_box->Close(POPUPBOX_REMOVED);
}

static void OnAnswer(const StatusBox& kind, int answer)
{
    std::exchange(g_box, nullptr)->deleteLater();
    if (answer == POPUPBOX_REMOVED)             // the box comes back with the idle screen
        return;
    CommonUnits_ClearPopupFlag(kind.id);
    if (answer == POPUPBOX_OK)
        kind.open();
    idlePopups_Update();
}

void idlePopups_Show(int statusId)
{
    const StatusBox* kind = FindRow(kBoxes, statusId);
    if (!kind)
        return;
    const PhoneStateData item = statusItem_Get(statusId);
    const QString text = item.text.empty() ? QString(kind->text) : statusItem_Text(item);
    const QString button = keyGuard_IsLock() ? "" : kind->button;
    const QString shown = QString::number(statusId) + text + "|" + button;
    if (g_box && g_shown == shown)
        return;
    Close();
    g_shown = shown;
    g_box = new CPopupBox(kind->title, text, button, kind->open ? "Close" : "OK");
    g_box->Open(0, [=](int answer) { OnAnswer(*kind, answer); });
}

void idlePopups_Update()
{
    const std::vector<PhoneStateData> items = statusItem_All();
    const auto news = std::find_if(items.begin(), items.end(), [](const PhoneStateData& item) {
        return item.popupState == POPUP_WAITING || item.popupState == POPUP_SHOWN;
    });
    if (news == items.end())
        Close();
    else
        CommonUnits_PopupStatus(news->id);
}
