#include "absent.h"

#include "UIRegionMenus.h"

CUIRegionMenuBase::CUIRegionMenuBase()
{
    Absent(__func__);
}

int CUIRegionMenuBase::GetCurrentItem() const
{
    Absent(__func__);
    return {};
}

void CUIRegionMenuBase::OnNextPage()
{
    Absent(__func__);
}

void CUIRegionMenuBase::OnLastPage()
{
    Absent(__func__);
}

bool CUIRegionMenuBase::OnRegionKey(int key)
{
    Absent(__func__);
    return {};
}

void CUIRegionMenuBase::ShowTitle(const TitledAttr& attr, int listBottom)
{
    Absent(__func__);
}

void CUIRegionMenuBase::OnClickItem(int index)
{
    Absent(__func__);
}

void CUIRegionMenuBase::OnCurrentItemChange(int index)
{
    Absent(__func__);
}

void CUIRegionTextMenu::Update(const XBData* data)
{
    Absent(__func__);
}

bool CUIRegionTextMenu::RegionBaseKeypadHook(int key, bool pressed)
{
    Absent(__func__);
    return {};
}

void CUIRegionTextMenu::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const
{
    Absent(__func__);
}

void CUIRegionDirectory::Update(const XBData* data)
{
    Absent(__func__);
}

bool CUIRegionDirectory::OnRegionKey(int key)
{
    Absent(__func__);
    return {};
}

void CUIRegionDirectory::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const
{
    Absent(__func__);
}
