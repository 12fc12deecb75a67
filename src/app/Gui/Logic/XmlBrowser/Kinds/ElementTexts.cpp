#include "absent.h"

#include "ElementKinds.h"
#include "Elements.h"

const ElementKind kTextScreenKind{};

const ElementKind kFormattedTextKind{};

bool CElementTextScreen::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    Absent(__func__);
    return {};
}

bool CElementFormattedText::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    Absent(__func__);
    return {};
}
