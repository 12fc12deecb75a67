#include "absent.h"

#include "UIRegionTexts.h"

bool CUIRegionTextBase::OnRegionKey(int key)
{
    Absent(__func__);
    return {};
}

CUIRegionTextScreen::CUIRegionTextScreen()
{
    Absent(__func__);
}

CUIRegionTextScreen::~CUIRegionTextScreen()
{
    Absent(__func__);
}

void CUIRegionTextScreen::Update(const XBData* data)
{
    Absent(__func__);
}

CDlgFormattedTextScreen::CDlgFormattedTextScreen()
{
    Absent(__func__);
}

void CDlgFormattedTextScreen::Update(const XBData* data)
{
    Absent(__func__);
}
