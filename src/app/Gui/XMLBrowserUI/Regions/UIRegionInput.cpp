#include "absent.h"

#include "UIRegionInput.h"

CUIRegionInput::CUIRegionInput()
{
    Absent(__func__);
}

void CUIRegionInput::Update(const XBData* data)
{
    Absent(__func__);
}

int CUIRegionInput::GetCurrentItem() const
{
    Absent(__func__);
    return {};
}

XBPageData CUIRegionInput::GetPageData() const
{
    Absent(__func__);
    return {};
}

bool CUIRegionInput::OnRegionKey(int key)
{
    Absent(__func__);
    return {};
}

void CUIRegionInput::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const
{
    Absent(__func__);
}

void CUIRegionInput::LineEditFocusChange()
{
    Absent(__func__);
}
