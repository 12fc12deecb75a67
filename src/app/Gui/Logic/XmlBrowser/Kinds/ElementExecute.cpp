#include "absent.h"

#include "ElementKinds.h"
#include "Elements.h"

const ElementKind kExecuteKind{};

bool CElementExecute::AfterCreate()
{
    Absent(__func__);
    return {};
}
