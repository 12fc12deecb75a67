/*
 * Lets code that refers to the element manager link and create one, while the work itself is
 * absent: apart from the constructor and GetInstance, each member only reports its name to
 * Absent(). Results are the empty value of their type, so callers see false, 0 or a null pointer.
 */
#include "absent.h"

#include "ElementBase.h"
#include "ElementManager.h"
#include "XMLBrowserManager.h"

CElementManager::CElementManager(CXMLBrowserManager& browser) : m_browser(browser) {}

// The manager is reached through the browser manager, which hands out a reference; callers must
// not delete the pointer.
CElementManager* CElementManager::GetInstance() { return &CXMLBrowserManager::GetInstance()->Elements(); }

CElementManager::~CElementManager()
{
    Absent(__func__);
}

bool CElementManager::LoadElement(const char* name, int options)
{
    Absent(__func__);
    return {};
}

bool CElementManager::LoadImage(int elementId, const char* name, int options, const CompressImgParam* param)
{
    Absent(__func__);
    return {};
}

bool CElementManager::OnLoadFile(int options, int elementId, XMLParseData* object)
{
    // __func__ holds the bare name, so both overloads report the same "OnLoadFile".
    Absent(__func__);
    return {};
}

bool CElementManager::OnLoadFile(int options, int elementId, XBActionData picture)
{
    Absent(__func__);
    return {};
}

bool CElementManager::OnAction(int elementId, XB_ACTION_TYPE action, XBActionData data)
{
    Absent(__func__);
    return {};
}

bool CElementManager::DeleteElement(int id)
{
    Absent(__func__);
    return {};
}

int CElementManager::DeleteAllElement()
{
    Absent(__func__);
    return {};
}

CElementHaveUIBase* CElementManager::GetElement(int id) const
{
    Absent(__func__);
    // A null pointer, whatever the id, so callers have to check before using the element.
    return {};
}

int CElementManager::GetTopElementID() const
{
    Absent(__func__);
    return {};
}

bool CElementManager::GetToUIData(XMLLogicToUIData& data) const
{
    Absent(__func__);
    return {};
}

std::unique_ptr<CElementBase> CElementManager::CreateElement(XMLParseData* object)
{
    Absent(__func__);
    return {};
}

std::unique_ptr<CElementBase> CElementManager::CreateElementIns(XML_ELEMENT_TYPE kind)
{
    Absent(__func__);
    return {};
}

void CElementManager::AddElement(std::shared_ptr<CElementHaveUIBase> element)
{
    Absent(__func__);
}

bool CElementManager::RemoveElement(int id)
{
    Absent(__func__);
    return {};
}
