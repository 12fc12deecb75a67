#include "absent.h"

#include "ElementKinds.h"
#include "Elements.h"

const ElementKind kConfigurationKind{};

bool CElementConfig::AfterCreate()
{
    Absent(__func__);
    return {};
}

void CElementConfig::ModifyConfig()
{
    Absent(__func__);
}
