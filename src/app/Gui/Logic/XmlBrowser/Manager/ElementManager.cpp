#include "ElementManager.h"
#include <algorithm>
#include "Kinds/ElementKinds.h"
#include "LoadActions.h"
#include "XMLBrowserLoadMng.h"
#include "XMLBrowserManager.h"
#include "screenscriptui.h"
#include "trace.h"

CElementManager::CElementManager(CXMLBrowserManager& browser) : m_browser(browser) {}
CElementManager::~CElementManager() = default;
CElementManager* CElementManager::GetInstance() { return &CXMLBrowserManager::GetInstance()->Elements(); }

bool CElementManager::LoadElement(const char* name, int options)
{
    return m_browser.Loads().LoadFile(name, options, LOAD_FILE_XML, -1, nullptr);
}

bool CElementManager::LoadImage(int elementId, const char* name, int options, const CompressImgParam* param)
{
    return m_browser.Loads().LoadFile(name, options, LOAD_FILE_IMAGE, elementId, param);
}

std::unique_ptr<CElementBase> CElementManager::CreateElementIns(XML_ELEMENT_TYPE type)
{
    const ElementKind* kind = findElementKind(type);
    return kind ? kind->create(m_browser) : nullptr;
}

std::unique_ptr<CElementBase> CElementManager::CreateElement(XMLParseData* object, bool isPushed)
{
    if (!object)
        return nullptr;
    std::unique_ptr<CElementBase> element = CreateElementIns(object->kind);
    if (element)
        element->InitData(object, isPushed);
    else
        app_log(MODULE_XML_BROWSER, 6, "Create XMLElement Failed !\n");
    return element;
}

constexpr unsigned kSamePushMs = 300;           // objects pushed within this time belong together

bool CElementManager::OnLoadFile(int options, int, XMLParseData* object)
{
    std::shared_ptr<CElementBase> element = CreateElement(object, options & LOAD_OPT_PUSHED);
    if (!(options & LOAD_OPT_PARSE) || !element) {
        app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: create element object failed .\n");
        return false;
    }
    const auto shown = std::dynamic_pointer_cast<CElementHaveUIBase>(element);
    const bool isPushed = options & LOAD_OPT_PUSHED;
    if (shown)
        AddElement(shown);
    else if (isPushed)
        DeleteOthers(nullptr, kSamePushMs);     // pushed commands are meant for the phone, not for an open page
    element->AfterCreate();
    if (shown)
        m_browser.UpdateWnd();
    if (shown && isPushed)
        DeleteOthers(shown.get(), kSamePushMs);
    return true;
}

bool CElementManager::OnLoadFile(int options, int elementId, XBActionData picture)
{
    if (!(options & (LOAD_OPT_COMPRESS | LOAD_OPT_DOWNLOAD)))
        return false;
    if (!GetElement(elementId)) {
        app_log(MODULE_XML_BROWSER, 4, elementId == -1 ? "Invalid element load task.\n" : "Cant find element !\n");
        return false;
    }
    OnAction(elementId, options & LOAD_OPT_COMPRESS ? XB_ACTION_COMPRESS_DONE : XB_ACTION_DOWNLOAD_DONE, picture);
    return true;
}

static std::shared_ptr<CElementHaveUIBase> Find(const VNList<std::shared_ptr<CElementHaveUIBase>>& stack, int id)
{
    const auto at =
        std::find_if(stack.begin(), stack.end(), [=](const auto& element) { return element->GetID() == id; });
    return at == stack.end() ? nullptr : *at;
}

bool CElementManager::OnAction(int elementId, XB_ACTION_TYPE action, XBActionData data)
{
    const std::shared_ptr<CElementHaveUIBase> element = Find(m_stack, elementId);
    bool reserved = false, refresh = false;
    if (!element || !element->OnAction(action, data, reserved, refresh))
        return false;
    if (refresh)
        m_browser.Redraw();
    return true;
}

// The stack

void CElementManager::AddElement(std::shared_ptr<CElementHaveUIBase> element)
{
    app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: add element [0x%X]\n", element->GetID());
    m_stack.push_back(element);
}

bool CElementManager::RemoveElement(int id)
{
    for (auto at = m_stack.begin(); at != m_stack.end(); ++at)
        if ((*at)->GetID() == id) {
            app_log(MODULE_XML_BROWSER, 6, "XMLBrowser: remove element [0x%X]\n", id);
            m_stack.erase(at);
            break;
        }
    return true;
}

bool CElementManager::DeleteElement(int id)
{
    const std::shared_ptr<CElementHaveUIBase> element = Find(m_stack, id);
    if (!element)
        return false;
    element->BeforeDestroy();
    RemoveElement(id);
    if (m_stack.size() == 0)
        m_browser.OnDeleteElement(id);
    return true;
}

// Keeps forms that the user is filling in.
void CElementManager::DeleteOthers(const CElementHaveUIBase* kept, unsigned age)
{
    XmlBrowserUI_KeepInput();
    std::vector<int> others;
    for (const auto& element : m_stack)
        if (element.get() != kept && !element->HasInput() && element->GetAge() >= age)
            others.push_back(element->GetID());
    const int top = GetTopElementID();
    for (const int id : others)
        DeleteElement(id);
    if (GetTopElementID() != top)
        m_browser.Redraw();
}

int CElementManager::DeleteAllElement()
{
    while (m_stack.size() > 0)
        DeleteElement(GetTopElementID());
    return -1;
}

CElementHaveUIBase* CElementManager::GetElement(int id) const { return Find(m_stack, id).get(); }
int CElementManager::GetTopElementID() const { return m_stack.size() > 0 ? m_stack.back()->GetID() : -1; }

bool CElementManager::GetToUIData(XMLLogicToUIData& data) const
{
    if (data.elementID == -1)
        data.elementID = GetTopElementID();
    const CElementHaveUIBase* element = GetElement(data.elementID);
    if (!element)
        return false;
    data.kind = element->GetType();
    data.data = element->GetData();
    data.view = &element->GetView();
    data.isPushed = element->IsPushed();
    return true;
}

bool CElementManager::IsFormBeingFilledIn() const
{
    if (!XmlBrowserUI_IsOnTop())
        return false;
    XmlBrowserUI_KeepInput();
    const CElementHaveUIBase* form = GetElement(GetTopElementID());
    return form && form->HasInput();
}
