#include "UIRegionMenus.h"
#include "FrmTextMenu.h"
#include "InputHook.h"
#include "UIKernel.h"
#include "screenscript.h"

constexpr int kTitleHeight = 34;

CUIRegionMenuBase::CUIRegionMenuBase() : m_title(new CTextMenuItem(this)), m_list(new CFrmTextMenu(this))
{
    m_title->setAlignment(Qt::AlignCenter);
    m_title->setFocusPolicy(Qt::NoFocus);
    connect(m_list, &CFrmTextMenu::ClickItem, this, [this](int index) { OnClickItem(index); });
    connect(m_list, &CFrmTextMenu::CurrentItemChange, this, [this](int index) { OnCurrentItemChange(index); });
    connect(m_list, &CFrmTextMenu::PageChanged, this, [this](int page, int pages) { OnPageChanged(page, pages); });
}

void CUIRegionMenuBase::ShowTitle(const TitledAttr& attr, int listBottom)
{
    m_title->SetTextWrap(attr.titleWrap);
    m_title->SetTextContent(toQString(attr.title));
    m_title->SetLabLength(width());
    m_title->UpdateDiaplay();
    const int top = attr.title.empty() ? 0 : std::min(std::max(m_title->height(), kTitleHeight), height() / 2);
    m_title->setFixedSize(width(), top);
    m_list->setGeometry(0, top, width(), listBottom - top);
}

int CUIRegionMenuBase::GetCurrentItem() const { return m_list->GetCurrentIndex(); }
bool CUIRegionMenuBase::OnRegionKey(int key) { return m_list->ProcessKey(key); }
void CUIRegionMenuBase::OnClickItem(int) { emit RegionAction(REGION_ITEM_CHOSEN); }
void CUIRegionMenuBase::OnCurrentItemChange(int) { emit RegionAction(REGION_ITEM_CHANGED); }

void CUIRegionMenuBase::OnNextPage()
{
    m_list->SetFocusItem(0);
    m_list->OnNextPage();
}

void CUIRegionMenuBase::OnLastPage()
{
    m_list->SetFocusItem(0);
    m_list->OnLastPage();
}

// Text menu

void CUIRegionTextMenu::Update(const XBData* data)
{
    const auto* menu = dynamic_cast<const XBTextMenuData*>(data);
    if (!menu)
        return;
    ShowTitle(menu->attr, height());
    List().SetData(menu);
    SetScreen(menu->attr, menu->softkeys);
}

void CUIRegionTextMenu::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const
{
    FillSoftkeys(keys, {XB_SOFTKEY_EXIT, XB_SOFTKEY_NO_URI, XB_SOFTKEY_NO_URI, XB_SOFTKEY_SELECT});
}

bool CUIRegionTextMenu::RegionBaseKeypadHook(int key, bool pressed)
{
    if (!pressed)
        return false;
    if (key == PHONE_KEY_HANDFREE || key == PHONE_KEY_OFF_HOOK)
        return ProcessKey(key);
    return key == PHONE_KEY_REDIAL && IsLocked();
}

// Directory

void CUIRegionDirectory::Update(const XBData* data)
{
    const auto* directory = dynamic_cast<const XBDirectoryData*>(data);
    if (!directory)
        return;
    ShowTitle(directory->attr, height());
    List().SetData(directory);
    SetScreen(directory->attr, directory->softkeys);
}

void CUIRegionDirectory::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const
{
    FillSoftkeys(keys, {XB_SOFTKEY_DIAL, XB_SOFTKEY_PREVIOUS, XB_SOFTKEY_NEXT, XB_SOFTKEY_EXIT});
}

bool CUIRegionDirectory::OnRegionKey(int key)
{
    if (key != '*' && key != '#')
        return CUIRegionMenuBase::OnRegionKey(key);
    const int item = GetCurrentItem();
    xmlbrowser_OnAction(GetElementID(), XB_ACTION_STAR_POUND, &item);
    return true;
}
