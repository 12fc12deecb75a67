#include "absent.h"

#include "UIRegionImageScreen.h"

CUIRegionImageScreen::CUIRegionImageScreen()
{
    Absent(__func__);
}

void CUIRegionImageScreen::Update(const XBData* data)
{
    Absent(__func__);
}

bool CUIRegionImageScreen::OnRegionKey(int key)
{
    Absent(__func__);
    return {};
}

void CUIRegionImageScreen::DrawImage(IMAGE_MODE mode, const ImageItem* image)
{
    Absent(__func__);
}

QRect CUIRegionImageScreen::ImageLabGeometry(const QSize& size, const ImageItem* image) const
{
    Absent(__func__);
    return {};
}

void CUIRegionImageScreen::OnDelayMessageBox()
{
    Absent(__func__);
}
