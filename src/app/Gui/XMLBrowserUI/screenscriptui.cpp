/*
 * Offers the browser's screens to the rest of the program as free functions, which forward to the
 * UI manager and the message manager. XmlBrowserUI_Init has to run before the first page is shown,
 * because it registers the dialog under the name by which the UI manager creates it.
 */
#include "screenscriptui.h"
#include "DlgXMLBrowser.h"
#include "KeyGuard.h"
#include "UIManager.h"
#include "XBMessageManager.h"
#include "XMLBrowserUIManager.h"
#include "screenscript.h"

void XmlBrowserUI_Init()
{
    CDialogFactory::RegisterDialog("CDlgXMLBrowser", CDlgXMLBrowser::CreateInstance);
    keyGuard_SetUnlockProc([] { xmlbrowser_HideXmlBrowser(false); });           // shows pages that arrived meanwhile
}

void XmlBrowserUI_UpdateWnd()
{
    // The loading tip goes before the page it announced appears.
    XmlBrowserUI_DestroyMessage();
    GetXBUIManagerInstance()->UpdateXMLBrowserWnd();
}

void XmlBrowserUI_ComeBack()
{
    // If the user is in a phone page, the browser returns beneath it; otherwise it comes to the
    // front, as with a new page.
    if (UIManager_IsInPage() && !XmlBrowserUI_IsOnTop())
        GetXBUIManagerInstance()->OpenBelowPages();
    else
        XmlBrowserUI_UpdateWnd();
}

void XmlBrowserUI_ExitXBDlg(int, bool)
{
    GetXBUIManagerInstance()->ExitXMLBrowserDlg();
    XmlBrowserUI_DestroyMessage();
}

void XmlBrowserUI_ShowMessage(XB_TIP_TYPE tip, unsigned ms)
{
    // A tip that arrives while the phone is locked is dropped, not kept for later.
    if (!CXMLBrowserUIManager::IsLocked())
        GetXBMessageManager()->ShowMessage(tip, ms);
}

void XmlBrowserUI_DestroyMessage() { GetXBMessageManager()->DestroyMessage(); }

void XmlBrowserUI_KeepInput() { GetXBUIManagerInstance()->KeepInput(); }
// With no top window the cast gives null, hence false.
bool XmlBrowserUI_IsOnTop() { return dynamic_cast<CDlgXMLBrowser*>(UIManager_GetTopWindow()); }

bool XmlBrowserUI_IsPopuping()
{
    const CBaseDialog* top = UIManager_GetTopWindow();
    // Goes by the window type, whereas XmlBrowserUI_IsOnTop goes by the dialog's class.
    return top && top->m_windowType == WINDOW_XML_BROWSER;
}

bool XMLBrowserLogicMessage(msgObject& msg) { return GetXBUIManagerInstance()->OnMyModeMessage(msg); }
