#include "absent.h"

#include "ElementKinds.h"
#include "Elements.h"

const ElementKind kTextMenuKind{};

bool CElementTextMenu::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    Absent(__func__);
    return {};
}

void CElementTextMenu::UpdateURI(std::string& uri, int index) const
{
    Absent(__func__);
}
