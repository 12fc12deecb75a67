/*
 * Opens a message box for a status item and runs the item's action when the user accepts. A
 * request is first handed to the event loop; Show then removes an older box for the item, waits
 * for the answer and clears the item's popup flag if the user gave one. Status ids without an
 * entry in kBoxes are ignored.
 */
#include "IdlePopups.h"
#include <QTimer>
#include <algorithm>
#include "FeatureUI.h"
#include "MainWnd.h"
#include "Menu.h"
#include "MsgBox.h"
#include "ScreenSaver.h"
#include "StatusItems.h"
#include "phonekit.h"
#include "prefs.h"

struct StatusBox {
    int statusId;
    // idlePopups_Close finds a box by its title alone, so a shared title would close another
    // item's box.
    const char* title;                          // no two are the same
    const char* text;                           // when the item has none
    const char* button;                         // "" without one
    // Must be set wherever button is not empty, since Show calls it on POPUPBOX_OK.
    void (*open)();
};

static void OpenCalls() { NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_CALL_LOG, 0, true); }

static const StatusBox kBoxes[] = {
    {STATUS_NETWORK_FAULT, "Network", "There is no network.", "", nullptr},
    {STATUS_MISSED_CALL, "Call history", "You missed a call.", "View", OpenCalls},
    {STATUS_VOICE_MAIL, "Voice mail", "You have new voice mail.", "Listen", [] { Setting_OnMsgKeyPress(); }},
    {STATUS_TEXT_MESSAGE, "Messages", "You have a new message.", "Read", [] { MessageUI_GotoInboxMessageDlg(true); }},
    {STATUS_FORWARDED_CALL, "Forwarded calls", "A call was forwarded.", "View", OpenCalls},
    {STATUS_REMOTE_PHONEBOOK, "Remote phonebook", "The phonebook could not be loaded.", "", nullptr},
};

static const StatusBox* BoxOf(int statusId)
{
    const auto* box = std::find_if(std::begin(kBoxes), std::end(kBoxes),
                                   [=](const StatusBox& candidate) { return candidate.statusId == statusId; });
    return box == std::end(kBoxes) ? nullptr : box;
}

static QString TextOf(const StatusBox& box)
{
    const PhoneStateData item = statusItem_Get(box.statusId);
    return item.text.empty() ? QString(box.text) : statusItem_Text(item);
}

static void Show(const StatusBox& box)
{
    idlePopups_Close(box.statusId);
    screenSaver_End();
    const int answer = MsgBox_PopupMessageBox(box.title, TextOf(box), POPUPBOX_NOTE, 0, box.button,
                                              box.open ? "Close" : "OK");
    // The box was taken away by idlePopups_Close and not answered, so the flag stays as it is.
    if (answer == POPUPBOX_REMOVED)
        return;
    CommonUnits_ClearPopupFlag(box.statusId);
    if (answer == POPUPBOX_OK)
        box.open();
}

void idlePopups_Show(int statusId)
{
    if (const StatusBox* box = BoxOf(statusId))
        QTimer::singleShot(0, GetMainWndInstance(), [box] { Show(*box); });
}

void idlePopups_Close(int statusId)
{
    if (const StatusBox* box = BoxOf(statusId))
        MsgBox_RemovePopupBox(box->title, POPUPBOX_REMOVED);
}
