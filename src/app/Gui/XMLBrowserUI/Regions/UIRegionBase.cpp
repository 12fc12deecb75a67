#include "absent.h"

#include "UIRegionBase.h"

CUIRegionBase::CUIRegionBase()
{
    Absent(__func__);
}

CUIRegionBase::~CUIRegionBase()
{
    Absent(__func__);
}

bool CUIRegionBase::eventFilter(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}

bool CUIRegionBase::RegionBaseKeypadHook(int key, bool pressed)
{
    Absent(__func__);
    return {};
}

bool CUIRegionBase::IsSoftkey(int key)
{
    Absent(__func__);
    return {};
}

bool CUIRegionBase::IsProcessInTalk(int key)
{
    Absent(__func__);
    return {};
}

void CUIRegionBase::SetDefaultSoftkey(VNVector<SoftkeyParam>& keys) const
{
    Absent(__func__);
}

void CUIRegionBase::FillSoftkeys(VNVector<SoftkeyParam>& keys, std::initializer_list<XB_SOFTKEY_TYPE> types)
{
    Absent(__func__);
}

void CUIRegionBase::SetScreen(const ScreenAttr& attr, const VNVector<SoftkeyParam>& softkeys)
{
    Absent(__func__);
}

void CUIRegionBase::SetSoftkey(const VNVector<SoftkeyParam>& keys)
{
    Absent(__func__);
}

bool CUIRegionBase::OnKeyPress(QObject* object, QEvent* event)
{
    Absent(__func__);
    return {};
}

bool CUIRegionBase::ProcessKey(int key)
{
    Absent(__func__);
    return {};
}
