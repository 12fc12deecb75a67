/*
 * Joins the tables of the eight groups of keys into one list on first use, then finds a type's
 * entry there or creates its key; a type without an entry gets a plain CDssKey.
 */
#include "DssKeyKinds.h"
#include <algorithm>

static const DssKeyKinds& AllKinds()
{
    static const DssKeyKinds all = [] {
        DssKeyKinds joined;
        for (auto* kinds : {lineKeyKinds, blfKeyKinds, callKeyKinds, callParkKeyKinds, callFeatureKeyKinds,
                            menuKeyKinds, callCenterKeyKinds, urlKeyKinds})
            for (const DssKeyKind& kind : kinds())
                joined.push_back(kind);
        return joined;
    }();
    return all;
}

const DssKeyKind* findDssKeyKind(DssKey_Type type)
{
    const DssKeyKinds& all = AllKinds();
    const auto found = std::find_if(all.begin(), all.end(), [=](const DssKeyKind& kind) { return kind.type == type; });
    // The pointer stays valid because the static list never changes once built.
    return found == all.end() ? nullptr : &*found;
}

std::unique_ptr<CDssKey> newDssKeyOf(DssKey_Type type)
{
    const DssKeyKind* kind = findDssKeyKind(type);
    return kind ? kind->create() : std::make_unique<CDssKey>();
}
