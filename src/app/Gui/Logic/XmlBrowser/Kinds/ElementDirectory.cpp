#include "absent.h"

#include "ElementKinds.h"
#include "Elements.h"

const ElementKind kDirectoryKind{};

bool CElementDirectory::OnAction(XB_ACTION_TYPE action, XBActionData data, bool& reserved, bool& refresh)
{
    Absent(__func__);
    return {};
}
