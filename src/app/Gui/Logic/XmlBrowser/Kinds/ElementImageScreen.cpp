#include "absent.h"

#include "ElementKinds.h"
#include "Elements.h"

const ElementKind kImageMenuKind{};

const ElementKind kImageScreenKind{};

bool CElementImageScreen::AfterCreate()
{
    Absent(__func__);
    return {};
}

void CElementImageScreen::BeforeDestroy()
{
    Absent(__func__);
}

bool CElementImageScreen::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    Absent(__func__);
    return {};
}

bool CElementImageScreen::DownloadImage()
{
    Absent(__func__);
    return {};
}

bool CElementImageScreen::OnDownloadDone(const char* file)
{
    Absent(__func__);
    return {};
}

bool CElementImageScreen::CompressImage(const CompressImgParam* param)
{
    Absent(__func__);
    return {};
}

bool CElementImageScreen::OnCompressDone(const CompressImgParam* param)
{
    Absent(__func__);
    return {};
}
