#include "absent.h"

#include "screenscriptui.h"

void XmlBrowserUI_Init()
{
    Absent(__func__);
}

void XmlBrowserUI_UpdateWnd()
{
    Absent(__func__);
}

void XmlBrowserUI_ExitXBDlg(int, bool)
{
    Absent(__func__);
}

void XmlBrowserUI_ShowMessage(XB_TIP_TYPE tip, unsigned ms)
{
    Absent(__func__);
}

void XmlBrowserUI_DestroyMessage()
{
    Absent(__func__);
}

bool XmlBrowserUI_IsPopuping()
{
    Absent(__func__);
    return {};
}

bool XMLBrowserLogicMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}
