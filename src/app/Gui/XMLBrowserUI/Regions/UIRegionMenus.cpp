#include "UIRegionMenus.h"
#include "FrmTextMenu.h"
#include "screenscript.h"

CUIRegionMenuBase::CUIRegionMenuBase() : m_list(new CFrmTextMenu(this))
{
    connect(m_list, &CFrmTextMenu::ClickItem, this, [this](int index) { OnClickItem(index); });
    connect(m_list, &CFrmTextMenu::CurrentItemChange, this, [this](int index) { OnCurrentItemChange(index); });
    connect(m_list, &CFrmTextMenu::PageChanged, this, [this](int page, int pages) { OnPageChanged(page, pages); });
}

template <class Data> void CUIRegionMenuBase::Show(const Data* list)
{
    if (!list)
        return;
    const int top = ShowTitle(list->attr);
    m_list->setGeometry(0, top, width(), height() - top);
    m_list->SetData(list);
    SetScreen(list->attr, list->softkeys);
}

int CUIRegionMenuBase::GetCurrentItem() const { return m_list->GetCurrentIndex(); }
void CUIRegionMenuBase::SetCurrentItem(int item) { m_list->ShowItem(item); }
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

void CUIRegionTextMenu::Update(const XBData* data) { Show(dynamic_cast<const XBTextMenuData*>(data)); }

void CUIRegionTextMenu::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const
{
    FillSoftkeys(keys, {XB_SOFTKEY_EXIT, XB_SOFTKEY_NO_URI, XB_SOFTKEY_NO_URI, XB_SOFTKEY_SELECT});
}

// Directory

void CUIRegionDirectory::Update(const XBData* data) { Show(dynamic_cast<const XBDirectoryData*>(data)); }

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
