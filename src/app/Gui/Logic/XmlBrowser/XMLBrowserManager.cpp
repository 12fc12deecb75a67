/*
 * Creates the one browser object and ties it to its three helpers, for elements, loads and URIs.
 * Each helper is owned by the manager and holds a reference back to it, through which it reaches
 * the other two.
 */
#include "absent.h"

#include "ElementManager.h"
#include "URIProcesser.h"
#include "XMLBrowserLoadMng.h"
#include "XMLBrowserManager.h"

// The helpers receive *this while it is still being built, so their constructors may store the
// reference but must not use the other helpers through it.
CXMLBrowserManager::CXMLBrowserManager()
    : m_elements(std::make_unique<CElementManager>(*this)), m_loads(std::make_unique<CXMLBrowserLoadMng>(*this)),
      m_uris(std::make_unique<CURIProcesser>(*this))
{
}

CXMLBrowserManager::~CXMLBrowserManager() = default;

CXMLBrowserManager* CXMLBrowserManager::GetInstance()
{
    // Initialised on the first call. A helper constructor that called GetInstance would enter this
    // initialisation again, which is undefined behaviour.
    static auto* const browser = new CXMLBrowserManager;        // never destroyed: results may come until the very end
    return browser;
}

void CXMLBrowserManager::Init()
{
    Absent(__func__);
}

int CXMLBrowserManager::ProcessMSG(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CXMLBrowserManager::OnTimer(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CXMLBrowserManager::Enter(const char* url, bool exitOthers)
{
    Absent(__func__);
}

void CXMLBrowserManager::Exit()
{
    Absent(__func__);
}

bool CXMLBrowserManager::OnAction(int elementId, XB_ACTION_TYPE action, XBActionData data)
{
    Absent(__func__);
    return {};
}

bool CXMLBrowserManager::GetData(XMLLogicToUIData& data) const
{
    Absent(__func__);
    return {};
}

void CXMLBrowserManager::CancelDownLoad()
{
    Absent(__func__);
}

bool CXMLBrowserManager::IsAllowShowXML() const
{
    Absent(__func__);
    return {};
}

void CXMLBrowserManager::UpdateWnd()
{
    Absent(__func__);
}

void CXMLBrowserManager::OnDeleteElement(int elementId)
{
    Absent(__func__);
}

void CXMLBrowserManager::DestroyWnd()
{
    Absent(__func__);
}

void CXMLBrowserManager::ShowMessageBox(XB_TIP_TYPE tip, unsigned ms)
{
    Absent(__func__);
}

void CXMLBrowserManager::ExitMessageBox()
{
    Absent(__func__);
}

void CXMLBrowserManager::PlayBeep()
{
    Absent(__func__);
}

void CXMLBrowserManager::StopBeep()
{
    Absent(__func__);
}
