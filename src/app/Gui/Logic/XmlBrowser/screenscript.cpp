#include "absent.h"

#include "screenscript.h"

void xmlbrowser_Init()
{
    Absent(__func__);
}

void xmlbrowser_Enter(const char* url, bool exitOthers)
{
    Absent(__func__);
}

void xmlbrowser_HideXmlBrowser(bool keepHidden)
{
    Absent(__func__);
}

bool xmlbrowser_ParseFile(const char* path)
{
    Absent(__func__);
    return {};
}

bool xmlbrowser_OnAction(int elementId, XB_ACTION_TYPE action, XBActionData data)
{
    Absent(__func__);
    return {};
}

bool xmlbrowser_GetData(XMLLogicToUIData& data)
{
    Absent(__func__);
    return {};
}

bool xmlbrowser_CancelDownload()
{
    Absent(__func__);
    return {};
}

void xmlbrowser_Exit()
{
    Absent(__func__);
}

void xmlbrowser_SetDefaultIcon(EXMLBrowserDefaultIconType kind, const std::string& path)
{
    Absent(__func__);
}

std::string xmlbrowser_GetDefaultIcon(EXMLBrowserDefaultIconType kind)
{
    Absent(__func__);
    return {};
}

void xmlbrowser_LinekeyCallOut(int, bool)
{
    Absent(__func__);
}
