/*
 * Shows one XML object at a time through a region widget chosen by the object's kind, and passes
 * what the user does on to the browser logic by element id. UpdateUI replaces the region; before
 * the old one goes, ClearData reports its selection and input, which come back later as the view
 * of the new data. Keys, soft keys and region signals end in xmlbrowser_OnAction, which may
 * replace the region during the call. A timer restarted by each key or mouse press emits QuitFrame
 * after inactivity.
 */
#include "XMLBrowserUIFrame.h"
#include <QEvent>
#include <QLineEdit>
#include <QTimer>
#include <algorithm>
#include <climits>
#include <utility>
#include "FindRow.h"
#include "InputMethod.h"
#include "MainWnd.h"
#include "Regions/UIRegionImageScreen.h"
#include "Regions/UIRegionInput.h"
#include "Regions/UIRegionMenus.h"
#include "Regions/UIRegionTextStatus.h"
#include "Regions/UIRegionTexts.h"
#include "screenscript.h"
#include "trace.h"

CXMLBrowserUIFrame::CXMLBrowserUIFrame(QWidget* parent) : QFrame(parent), m_quitTimer(new QTimer(this))
{
    connect(m_quitTimer, &QTimer::timeout, this, &CXMLBrowserUIFrame::OnQuitTimerTimeOut);
}

// Through ClearData the selection and input are reported before the frame goes.
CXMLBrowserUIFrame::~CXMLBrowserUIFrame() { ClearData(); }

// The region on the screen

template <class Region> static CUIRegionBase* Make() { return new Region; }

// Returns a new region that the caller has to give a parent, or null for a kind without an entry,
// which leaves the frame empty.
CUIRegionBase* CXMLBrowserUIFrame::CreateUIByType(XML_ELEMENT_TYPE kind)
{
    static constexpr struct { XML_ELEMENT_TYPE id; CUIRegionBase* (*make)(); } kRegions[] = {
        {XML_TEXT_MENU, Make<CUIRegionTextMenu>},
        {XML_TEXT_SCREEN, Make<CUIRegionTextScreen>},
        {XML_INPUT_SCREEN, Make<CUIRegionInput>},
        {XML_DIRECTORY, Make<CUIRegionDirectory>},
        {XML_STATUS, Make<CUIRegionTextStatus>},
        {XML_IMAGE_MENU, Make<CUIRegionImageScreen>},
        {XML_IMAGE_SCREEN, Make<CUIRegionImageScreen>},
        {XML_FORMATTED_TEXT_SCREEN, Make<CDlgFormattedTextScreen>}};
    if (const auto* region = FindRow(kRegions, kind))
        return region->make();
    app_log(MODULE_XML_SCREENS, 3, "CXMLBrowserUIFrame::CreateUIByType error\n");
    return nullptr;
}

void CXMLBrowserUIFrame::UpdateUI(const XMLLogicToUIData& data)
{
    app_log(MODULE_XML_SCREENS, 6, "CXMLBrowserUIFrame::UpdateUI\n");
    // This comes before data.view is read, because it reports the old region's input, and the view
    // that data points to may be updated by that report.
    ClearData();
    m_region = CreateUIByType(data.kind);
    if (!m_region)
        return;
    m_region->setParent(this);
    m_region->setGeometry(rect());
    connect(m_region, &CUIRegionBase::RegionAction, this, &CXMLBrowserUIFrame::OnRegionAction);
    // The id is set before Update, so that an action emitted while the region fills carries the
    // right one.
    m_region->SetElementID(data.elementID);
    m_region->Update(data.data);
    // The saved input and selection go in after Update has given the region its content. A
    // negative item means that no selection was saved.
    if (data.view) {
        m_region->SetPageData(data.view->entered);
        if (data.view->item >= 0)
            m_region->SetCurrentItem(data.view->item);
    }
    m_region->show();
    if (!m_region)                              // getting the focus may have closed the object
        return;
    app_log(MODULE_XML_SCREENS, 6, "XMLBrowser Quit Time(%d)\n", m_region->GetQuitTime());
    ReSetTimer(m_region->GetQuitTime());
}

// Sends the selected item and the entered values together with the id of their object, so the
// logic can tell which object they belong to.
static void ReportView(const CUIRegionBase& region)
{
    const XBView view = {region.GetCurrentItem(), region.GetPageData()};
    xmlbrowser_OnAction(region.GetElementID(), XB_ACTION_LEAVE, &view);
}

// Reports the view while the region stays open, unlike ClearData, which also closes it.
void CXMLBrowserUIFrame::KeepInput() const
{
    if (m_region)
        ReportView(*m_region);
}

void CXMLBrowserUIFrame::ClearData()
{
    StopTimer();
    if (!m_region)
        return;
    // The member is emptied first, so that a nested call caused by the report or by hiding finds
    // no region and returns.
    CUIRegionBase* region = std::exchange(m_region, nullptr);
    ReportView(*region);
    // A region that lives on until the event loop deletes it must not send further actions to this
    // frame.
    region->disconnect(this);
    region->hide();
    // Without a parent the region is not deleted together with the frame, which matters when the
    // destructor calls this from one of the region's own functions.
    region->setParent(nullptr);
    region->deleteLater();                      // one of its functions may still be running
}

const VNVector<SoftkeyParam>* CXMLBrowserUIFrame::GetCurrentUISoftkey() const
{
    return m_region ? m_region->GetSoftkey() : nullptr;
}

// What the user does

bool CXMLBrowserUIFrame::MyKeypadHook(int key, bool pressed)
{
    return m_region && m_region->RegionBaseKeypadHook(key, pressed);
}

bool CXMLBrowserUIFrame::eventFilter(QObject* object, QEvent* event)
{
    // Each press counts as activity and starts the full time again. With a quit time of 0 the call
    // does nothing, so no timer starts.
    if (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::KeyPress)
        RestartTimer(m_quitTime);
    return m_region && m_region->eventFilter(object, event);
}

void CXMLBrowserUIFrame::OnRegionAction(REGION_ACTION_TYPE action)
{
    if (!m_region)
        return;
    const int item = m_region->GetCurrentItem();
    if (action == REGION_ITEM_CHOSEN) {
        // OK may replace or close the region, so m_region is not touched after this call.
        xmlbrowser_OnAction(m_region->GetElementID(), XB_ACTION_OK, &item);
        return;
    }
    app_log(MODULE_XML_SCREENS, 6, "iCurrentItem(%d)\n", item);
    xmlbrowser_OnAction(m_region->GetElementID(), XB_ACTION_FOCUS, &item);
    // The soft keys can depend on the selected item, so they are asked for again after each change
    // of focus.
    emit ChangeSoftkey();
}

void CXMLBrowserUIFrame::OnSoftkeyBtnClick(const SoftkeyParam& key)
{
    if (!m_region)
        return;
    // Both values are read before an action is sent, since the action may close the region.
    const int id = m_region->GetElementID(), item = m_region->GetCurrentItem();
    app_log(MODULE_XML_SCREENS, 6, "CXMLBrowserUIFrame::OnSoftkeyBtnClick eSoftkeyType(%d)\n", key.type);
    app_log(MODULE_XML_SCREENS, 6, "CXMLBrowserUIFrame::OnSoftkeyBtnClick GetElementID(%d)\n", id);
    // Carries the key's URI and the selected item, for URI keys and for all types that have no
    // case of their own.
    const XBUriAndFocus uri = {key.uri, item};
    switch (key.type) {
        case XB_SOFTKEY_EXIT: xmlbrowser_OnAction(id, XB_ACTION_EXIT, nullptr); break;
        case XB_SOFTKEY_SELECT: xmlbrowser_OnAction(id, XB_ACTION_SELECT, &item); break;
        case XB_SOFTKEY_DIAL: xmlbrowser_OnAction(id, XB_ACTION_DIAL, &item); break;
        case XB_SOFTKEY_SUBMIT: OnClickSoftKeySubmit(); break;
        case XB_SOFTKEY_PREVIOUS: xmlbrowser_OnAction(id, XB_ACTION_PREVIOUS, nullptr); break;
        case XB_SOFTKEY_NEXT: xmlbrowser_OnAction(id, XB_ACTION_NEXT, nullptr); break;
        case XB_SOFTKEY_DOT: OnClickSoftKeyDot(); break;
        case XB_SOFTKEY_BACKSPACE: OnClickSoftKeyBackSpace(); break;
        case XB_SOFTKEY_NEXTSPACE: OnClickSoftKeyNextSpace(); break;
        case XB_SOFTKEY_CHANGEMODE: OnClickSoftKeyChangeIME(); break;
        case XB_SOFTKEY_URI: xmlbrowser_OnAction(id, XB_ACTION_URI, &uri); break;
        default: xmlbrowser_OnAction(id, XB_ACTION_SOFTKEY, &uri);
    }
}

// Relies on the caller having checked m_region. The form's values go out under the same
// XB_ACTION_OK as a chosen menu item; the type of the data tells the two apart.
void CXMLBrowserUIFrame::OnClickSoftKeySubmit()
{
    const XBPageData values = m_region->GetPageData();
    xmlbrowser_OnAction(m_region->GetElementID(), XB_ACTION_OK, &values);
}

static QLineEdit* OpenEdit(const QWidget* frame)            // null when the focus is elsewhere
{
    auto* edit = qobject_cast<QLineEdit*>(frame->focusWidget());
    // A read-only field also gives null, so the editing soft keys cannot change it.
    return edit && !edit->isReadOnly() ? edit : nullptr;
}

void CXMLBrowserUIFrame::OnClickSoftKeyDot()
{
    // insert puts the text at the cursor and replaces a selection, as typing would.
    if (QLineEdit* edit = OpenEdit(this))
        edit->insert(".");
}

void CXMLBrowserUIFrame::OnClickSoftKeyNextSpace()
{
    if (QLineEdit* edit = OpenEdit(this))
        edit->insert(" ");
}

void CXMLBrowserUIFrame::OnClickSoftKeyBackSpace()
{
    if (QLineEdit* edit = OpenEdit(this))
        qOnBackspaceClicked(edit);
}

void CXMLBrowserUIFrame::OnClickSoftKeyChangeIME() { GetMainWndInstance()->SwitchNextIMEName(focusWidget()); }

// Timeout after inactivity

void CXMLBrowserUIFrame::ReSetTimer(int seconds)
{
    // Kept so that eventFilter can start the same time again. Zero or less means that the object
    // stays open without limit.
    m_quitTime = seconds;
    if (seconds > 0)
        RestartTimer(seconds);
    else
        StopTimer();
}

void CXMLBrowserUIFrame::RestartTimer(int seconds)
{
    // INT_MAX / 1000 is 2147483 seconds, nearly 25 days. A longer time, such as 3000000, is cut to
    // that, because its milliseconds would overflow an int.
    constexpr int kLongest = INT_MAX / 1000;    // a timer counts milliseconds
    app_log(MODULE_XML_SCREENS, 6, "CXMLBrowserUIFrame::RestartTimer(%d)\n", seconds);
    if (seconds > 0)
        m_quitTimer->start(std::min(seconds, kLongest) * 1000);
}

void CXMLBrowserUIFrame::StopTimer() { m_quitTimer->stop(); }

void CXMLBrowserUIFrame::OnQuitTimerTimeOut()
{
    // The timer repeats by default; stopping it makes one expiry emit QuitFrame once.
    StopTimer();
    emit QuitFrame();
}
