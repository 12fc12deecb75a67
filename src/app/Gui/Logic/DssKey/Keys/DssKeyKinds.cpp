#include "DssKeyKinds.h"
#include <algorithm>

static const DssKeyKinds& AllKinds()
{
    static const DssKeyKinds all = [] {
        DssKeyKinds joined;
        for (auto* kinds : {lineKeyKinds, blfKeyKinds, callKeyKinds, callParkKeyKinds, callFeatureKeyKinds,
                                  menuKeyKinds, callCenterKeyKinds, urlKeyKinds})
            joined.insert(joined.end(), kinds().begin(), kinds().end());
        return joined;
    }();
    return all;
}

template <class Condition>
static const DssKeyKind* Find(Condition condition)
{
    const DssKeyKinds& all = AllKinds();
    const auto found = std::find_if(all.begin(), all.end(), condition);
    return found == all.end() ? nullptr : &*found;
}

const DssKeyKind* findDssKeyKind(DssKey_Type type)
{
    return Find([=](const DssKeyKind& kind) { return kind.type == type; });
}

DssKey_Type findDssKeyType(const std::string& name)
{
    const DssKeyKind* kind = Find([&](const DssKeyKind& candidate) { return name == candidate.name; });
    return kind ? kind->type : DSSKEY_NA;
}

std::unique_ptr<CDssKey> newDssKeyOf(DssKey_Type type)
{
    const DssKeyKind* kind = findDssKeyKind(type);
    return kind && kind->create ? kind->create() : std::make_unique<CDssKey>();
}
