/*
 * Shows the browser's tips in a message box, one replacing the other, and cancels the download
 * when the user turns away from a loading tip. ShowMessage only stores the tip and starts a short
 * timer; OnShowMessageTimeOut then opens the box and waits for its result. Further tips can arrive
 * during that wait, so the counters m_shown and m_boxes tell the calls apart.
 */
#include "XBMessageManager.h"
#include "BaseDialog.h"
#include "FindRow.h"
#include "Language.h"
#include "MsgBox.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "screenscript.h"
#include "screenscriptui.h"
#include "trace.h"

XBMessageManager* GetXBMessageManager()
{
    static auto* const manager = new XBMessageManager;
    return manager;
}

static QString Title() { return GetLanguageHelper()->TranslateText("Note"); }

XBMessageManager::XBMessageManager()
{
    // Opening the box from a timer lets ShowMessage return to its caller at once, although the box
    // call itself waits for the user.
    m_opening.setSingleShot(true);
    connect(&m_opening, &QTimer::timeout, this, [this] { OnShowMessageTimeOut(); });
}

void XBMessageManager::ShowMessage(XB_TIP_TYPE tip, unsigned time)
{
    DestroyMessage();
    // Numbers the requests, so that a waiting OnShowMessageTimeOut can see that its tip was
    // replaced.
    ++m_shown;
    m_tip = tip;
    m_time = time;
    m_opening.start(1);
}

void XBMessageManager::DestroyMessage()
{
    app_log(MODULE_XML_SCREENS, 6, "XMLBrowserMessageBox::DestroyMessage\n");
    // Drops a tip whose box has not opened yet; the removal below deals with one that has.
    m_opening.stop();
    if (m_boxes > 0)
        MsgBox_RemovePopupBox(Title(), POPUPBOX_REMOVED);
}

// A user who has opened a page of the phone no longer waits for the download. In a call or on the idle screen he does.
static bool IsPhonePageOpen()
{
    const CBaseDialog* top = UIManager_GetTopWindow();
    return top && top->m_windowType == WINDOW_PAGE;
}

void XBMessageManager::OnShowMessageTimeOut()
{
    app_log(MODULE_XML_SCREENS, 6, "XBMessageManager::OnShowMessageTimeOut()\n");
    // Copies are needed because ShowMessage may overwrite the members while the box is open.
    const XB_TIP_TYPE tip = m_tip;
    const unsigned shown = m_shown;
    const QString text = GetLanguageHelper()->TranslateText(toQString(GetNoteByType(tip)));
    // This is a count and not a flag because a newer box may open before this call has returned.
    ++m_boxes;
    const POPUPBOX_RESULT result = MsgBox_PopupMessageBox(Title(), text, POPUPBOX_WARNING, int(m_time), "", "");
    --m_boxes;
    const bool isReplaced = m_shown != shown;   // by a newer tip: the running download belongs to that one
    // The download is cancelled when the user cancels the box, or when the box is removed with a
    // phone page on top and no newer tip in its place. Removal by a call or a newer tip leaves it
    // running.
    if (result == POPUPBOX_CANCEL || (result == POPUPBOX_REMOVED && !isReplaced && IsPhonePageOpen()))
        ClickCancelActionByType(tip);
    else if (result == POPUPBOX_REMOVED)
        app_log(MODULE_XML_SCREENS, 6, "user Destroy message!\n");
}

void XBMessageManager::ClickCancelActionByType(XB_TIP_TYPE tip)
{
    // Only these two tips stand for a download in progress; closing another one has nothing to
    // cancel.
    if (tip != XB_TIP_LOADING && tip != XB_TIP_LOADING_IMAGE)
        return;
    app_log(MODULE_XML_SCREENS, 6, "XBMessageManager  xmlbrowser_CancelDownload\n");
    xmlbrowser_CancelDownload();
}

std::string XBMessageManager::GetNoteByType(XB_TIP_TYPE tip)
{
    static constexpr struct { XB_TIP_TYPE id; const char* text; } kNotes[] = {
        {XB_TIP_LOADING, "Loading, please wait..."},
        {XB_TIP_LOADING_IMAGE, "Loading image..."},
        {XB_TIP_LOADING_ERROR, "Loading error !"},
        {XB_TIP_IMAGE_ERROR, "Image load error !"},
        {XB_TIP_NO_FILE, "File do not exist !"},
        {XB_TIP_FILE_LAYOUT, "File layout error !"},
        {XB_TIP_INVALID_URI, "Invalid URI !"},
        {XB_TIP_FILE_TOO_LARGE, "File is too large !"},
        {XB_TIP_IMAGE_TOO_LARGE, "Image is too large !"},
        {XB_TIP_NO_NETWORK, "Net unavailable !"},
        {XB_TIP_TOO_MANY_ITEMS, "Items out of limit !"},
        {XB_TIP_NO_SUBMIT_URL, "No submit url !"},
        {XB_TIP_RESET, "Resetting..."},
        {XB_TIP_REBOOT, "Rebooting..."}};
    const auto* note = FindRow(kNotes, tip);
    // A tip without an entry still gives a text, so the box is never empty.
    return note ? note->text : "Unknown Error !";
}
