#include "absent.h"

#include "XMLBrowserUIManager.h"

void CXMLBrowserUIManager::UpdateXMLBrowserWnd()
{
    Absent(__func__);
}

void CXMLBrowserUIManager::ExitXMLBrowserDlg()
{
    Absent(__func__);
}

CXMLBrowserUIManager* GetXBUIManagerInstance()
{
    static auto* const instance = new CXMLBrowserUIManager;
    return instance;
}
