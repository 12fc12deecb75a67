/*
 * Forwards plain function calls from the rest of the phone to the single browser object, adding
 * the rules for when a page may cover a call and when it has to step back.
 */
#include "screenscript.h"
#include "Manager/ElementManager.h"
#include "Manager/XMLBrowserLoadMng.h"
#include "Manager/XMLBrowserManager.h"
#include "UIManager.h"
#include "callcore.h"
#include "screenscriptui.h"
#include "trace.h"

static CXMLBrowserManager& Browser() { return *CXMLBrowserManager::GetInstance(); }

void xmlbrowser_Init() { Browser().Init(); }

void xmlbrowser_Enter(const char* url, bool exitOthers)
{
    // Set before the permission check below, so it holds even if that check ends the call.
    if (!talkLogic_IsSessionPlayingRing())
        Browser().CoverCall(true);
    if (!Browser().IsAllowShowXML())
        return;
    if (exitOthers && !talkLogic_SessionExist(false))
        UIManager_ReturnToIdle(false);
    // Must come before Enter, so that the first download can already match the login server.
    if (url)
        Browser().Loads().SetLoginServer(url);
    Browser().Enter(url, exitOthers);
}

void xmlbrowser_HideXmlBrowser(bool keepHidden)
{
    Browser().CoverCall(false);
    // The browser stays hidden, so only its message box is closed and no page is brought back.
    if (keepHidden)
        return Browser().ExitMessageBox();
    if (Browser().IsAllowShowXML())
        XmlBrowserUI_ComeBack();
}

// The file is not looked at; the answer only says whether pages may be shown.
bool xmlbrowser_ParseFile(const char*) { return Browser().IsAllowShowXML(); }

bool xmlbrowser_OnAction(int elementId, XB_ACTION_TYPE action, XBActionData data)
{
    app_log(MODULE_XML_BROWSER, 6, "XB_ATCION_TYPE(%d)\n", action);
    return Browser().OnAction(elementId, action, data);
}

bool xmlbrowser_GetData(XMLLogicToUIData& data) { return Browser().GetData(data); }

bool xmlbrowser_CancelDownload()
{
    Browser().CancelDownLoad();
    return true;
}

void xmlbrowser_Exit() { Browser().Exit(); }

void xmlbrowser_SetDefaultIcon(EXMLBrowserDefaultIconType, const std::string&) {}
std::string xmlbrowser_GetDefaultIcon(EXMLBrowserDefaultIconType) { return {}; }
void xmlbrowser_LinekeyCallOut(int, bool) {}
