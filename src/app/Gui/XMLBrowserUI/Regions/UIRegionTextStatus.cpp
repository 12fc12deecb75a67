#include "absent.h"

#include "UIRegionTextStatus.h"

CUIRegionTextStatus::CUIRegionTextStatus()
{
    Absent(__func__);
}

void CUIRegionTextStatus::Update(const XBData* data)
{
    Absent(__func__);
}

void CUIRegionTextStatus::SetWrapText(bool wrap)
{
    Absent(__func__);
}

void CUIRegionTextStatus::SetStatusFrameGeometry(const QRect& rect)
{
    Absent(__func__);
}

void CUIRegionTextStatus::showEvent(QShowEvent* event)
{
    Absent(__func__);
}
