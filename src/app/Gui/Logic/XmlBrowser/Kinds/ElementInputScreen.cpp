#include "absent.h"

#include "ElementKinds.h"
#include "Elements.h"

const ElementKind kInputScreenKind{};

bool CElementInputScreen::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    Absent(__func__);
    return {};
}

bool CElementInputScreen::Submit(const XBPageData* values)
{
    Absent(__func__);
    return {};
}

std::string CElementInputScreen::GetParamByIndex(int index) const
{
    Absent(__func__);
    return {};
}

std::string CElementInputScreen::GetSelectionByFocus(int index) const
{
    Absent(__func__);
    return {};
}

INPUT_FIELD_TYPE CElementInputScreen::GetCurrentType(int index) const
{
    Absent(__func__);
    return {};
}
