#include "absent.h"

#include "DssKeyKinds.h"

std::unique_ptr<CDssKey> newDssKeyOf(DssKey_Type type)
{
    const DssKeyKind* kind = findDssKeyKind(type);
    return kind && kind->create ? kind->create() : std::make_unique<CDssKey>();
}

const DssKeyKind* findDssKeyKind(DssKey_Type type)
{
    Absent(__func__);
    return {};
}
