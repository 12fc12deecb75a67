/*
 * Hosts the screens of the XML browser: it fetches the current screen, gives it to the frame that
 * draws it, and connects that frame with keys and soft keys. Redraw is the central path: it takes
 * the data, derives the window type, has the window laid out, and then updates the frame and its
 * soft keys. Soft keys cross the key bar as text, so ToUISoftkeyAction and ToLogicSoftkeyAction
 * must stay exact counterparts. The frame's data is dropped whenever the dialog loses the top
 * position and fetched again when it returns.
 */
#include "DlgXMLBrowser.h"
#include <QResizeEvent>
#include "InputHook.h"
#include "Language.h"
#include "MainWnd.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "XMLBrowserUIFrame.h"
#include "screenscript.h"
#include "trace.h"

constexpr char kChangeMode[] = "IME";           // the main window puts the name of the input method on this key

CDlgXMLBrowser::CDlgXMLBrowser()
{
    m_attributes |= 1;
    m_windowType = WINDOW_XML_BROWSER;
    InitData();
}

CBaseDialog* CDlgXMLBrowser::CreateInstance() { return new CDlgXMLBrowser; }

void CDlgXMLBrowser::InitData()
{
    m_frame = new CXMLBrowserUIFrame(this);
    m_frame->setGeometry(0, 0, RECT_XMLBrowser.width(), RECT_XMLBrowser.height());
    connect(m_frame, &CXMLBrowserUIFrame::QuitFrame, this, &CDlgXMLBrowser::OnXBFrameQuit);
    connect(m_frame, &CXMLBrowserUIFrame::ChangeSoftkey, this, qOverload<>(&CDlgXMLBrowser::UpdateSoftkey));
}

void CDlgXMLBrowser::Init() { inputHook_RegisterKeyPadHookProc(XMLKeypadHookCallbackFun); }

// Undoes Init: the hook must be given back with the same function that was registered.
void CDlgXMLBrowser::Uninit()
{
    inputHook_UnRegisterKeyPadHookProc(XMLKeypadHookCallbackFun);
    m_frame->ClearData();
}

void CDlgXMLBrowser::OnFocusChanged(bool onTop) { onTop ? Redraw() : m_frame->ClearData(); }

void CDlgXMLBrowser::Redraw()
{
    XMLLogicToUIData data;
    // With no screen left to show, the dialog gives itself back to the manager and must not touch
    // its frame afterwards.
    if (!xmlbrowser_GetData(data))
        return UIManager_PutPrivateDlg(this);
    SetData(&data);
    UIManager_UpdateWnd(this);                  // its area depends on the window type set above
    UpdateUI(data);
}

void CDlgXMLBrowser::SetData(void* data)
{
    const auto* object = static_cast<const XMLLogicToUIData*>(data);
    if (!object)
        return;
    if (object->isPushed)                       // the user did not request it: what he is typing is not meant for it
        m_subject = std::to_string(object->elementID);
    // The cast gives null for any other kind of screen, which then uses the normal window. A
    // full-screen picture gets the image window, and with it IsShowSoftkey turns false.
    const auto* picture = dynamic_cast<const XBImageScreenData*>(object->data);
    m_windowType = picture && picture->attr.mode == IMAGE_FULLSCREEN ? WINDOW_IMAGE : WINDOW_XML_BROWSER;
}

bool CDlgXMLBrowser::IsShowSoftkey() { return m_windowType == WINDOW_XML_BROWSER; }

void CDlgXMLBrowser::UpdateUI(const XMLLogicToUIData& data)
{
    app_log(MODULE_XML_SCREENS, 6, "CDlgXMLBrowser::UpdateUI\n");
    m_frame->UpdateUI(data);
    // Comes after the frame's update because the keys are taken from the screen the frame now
    // shows.
    UpdateSoftkey();
}

void CDlgXMLBrowser::KeepInput() { m_frame->KeepInput(); }

// The frame follows the dialog, whose area changes between the normal and the image window.
void CDlgXMLBrowser::resizeEvent(QResizeEvent* event)
{
    m_frame->setGeometry(QRect(QPoint(0, 0), event->size()));
}

// Keys

bool XMLKeypadHookCallbackFun(int key, bool pressed)
{
    // The hook is a plain function without an object, so it looks for the dialog on top. If that
    // is not an XML browser, the key is reported as not handled.
    auto* dialog = dynamic_cast<CDlgXMLBrowser*>(UIManager_GetTopWindow());
    return dialog && dialog->MyKeypadHook(key, pressed);
}

bool CDlgXMLBrowser::MyKeypadHook(int key, bool pressed) { return m_frame->MyKeypadHook(key, pressed); }
bool CDlgXMLBrowser::eventFilter(QObject* object, QEvent* event) { return m_frame->eventFilter(object, event); }

// Soft keys

void CDlgXMLBrowser::UpdateSoftkey()
{
    app_log(MODULE_XML_SCREENS, 6, "CDlgXMLBrowser::UpdateSoftkey\n");
    // A screen that supplies no list leaves the present keys in place.
    if (const VNVector<SoftkeyParam>* keys = m_frame->GetCurrentUISoftkey())
        UpdateSoftkey(*keys);
}

void CDlgXMLBrowser::UpdateSoftkey(const VNVector<SoftkeyParam>& keys)
{
    m_softkeys.clear();
    for (int i = 0; i < keys.size(); ++i) {
        const SoftkeyParam& key = keys[i];
        if (key.type == XB_SOFTKEY_MORE)        // the soft key bar adds "More" itself
            continue;
        CSoftKeyBarData button;
        button.action = ToUISoftkeyAction(key);
        button.label = GetLanguageHelper()->TranslateText(toQString(key.label));
        button.slot = SLOT(OnSoftKeyAction(qSoftButton*));
        button.receiver = this;
        m_softkeys.push_back(button);
    }
    // The keys are drawn first, because the name of the input method is then put on one of them.
    GetMainWndInstance()->DrawSoftkey(this);
    GetMainWndInstance()->DisplayIMESoftkey(focusWidget());
}

// Packs type and address into the one text a button can carry: type 3 with the address "a_b"
// becomes "3_a_b". Changing the input method has a fixed name instead, by which the main window
// finds the key.
std::string CDlgXMLBrowser::ToUISoftkeyAction(const SoftkeyParam& key)
{
    return key.type == XB_SOFTKEY_CHANGEMODE ? kChangeMode : std::to_string(key.type) + "_" + key.uri;
}

SoftkeyParam CDlgXMLBrowser::ToLogicSoftkeyAction(const std::string& action)
{
    if (action == kChangeMode)
        return {XB_SOFTKEY_CHANGEMODE, "", ""};
    // Splits at the first underscore, so further ones stay in the address: "3_a_b" gives type 3
    // and "a_b". atoi stops at the underscore by itself. The label is not carried and comes back
    // empty.
    const size_t end = action.find('_');
    if (end == std::string::npos)
        return {};
    return {static_cast<XB_SOFTKEY_TYPE>(atoi(action.c_str())), "", action.substr(end + 1)};
}

void CDlgXMLBrowser::OnSoftKeyAction(qSoftButton* button)
{
    app_log(MODULE_XML_SCREENS, 6, "CDlgXMLBrowser::OnSoftKeyAction\n");
    if (button)
        m_frame->OnSoftkeyBtnClick(ToLogicSoftkeyAction(button->GetActionText().toStdString()));
}

// The browser logic is ended before the dialog is given up, while this object is still there.
void CDlgXMLBrowser::OnXBFrameQuit()
{
    xmlbrowser_Exit();
    UIManager_PutPrivateDlg(this);
}
