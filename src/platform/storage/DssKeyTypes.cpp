/*
 * Finds key types in kKeyTypes by name and decides which may be offered, while a check at compile
 * time keeps the table complete.
 */
#include "DssKeyTypes.h"
#include <algorithm>
#include "configParser.h"

static constexpr bool HasAllTypes()
{
    for (int type = DSSKEY_NA; type < DSSKEY_TYPES; ++type)
        if (!FindRow(kKeyTypes, type))
            return false;
    return std::size(kKeyTypes) == DSSKEY_TYPES;
}
static_assert(HasAllTypes(), "each DssKey_Type has one row in kKeyTypes");

bool IsKeyTypeOffered(DssKey_Type type, KEY_TRAIT where)
{
    // A type with the trait OF_SERVER also needs "BSFTActive" to be other than 0.
    return HasTrait(type, where) && (!HasTrait(type, OF_SERVER) || configParser_GetConfigInt("BSFTActive") != 0);
}

const KeyType* FindKeyTypeByName(const std::string& name)
{
    const auto* found = std::find_if(std::begin(kKeyTypes), std::end(kKeyTypes),
                                     [&](const KeyType& type) { return name == type.name; });
    return name.empty() || found == std::end(kKeyTypes) ? nullptr : found;
}
