/*
 * Walks the table of key types and checks that their trait flags agree with the key classes that
 * exist for them.
 */
#include <gtest/gtest.h>
#include "DssKeyBindSession.h"
#include "Keys/DssKeyKinds.h"

TEST(KeyTypes, Every_key_type_on_offer_has_a_class_and_calling_types_can_be_bound_to_a_call)
{
    for (const KeyType& type : kKeyTypes) {
        if (type.traits & ON_KEYS)
            EXPECT_TRUE(findDssKeyKind(type.id)) << type.caption;
        if (type.traits & CALLS)
            EXPECT_TRUE(dynamic_cast<CDssKeyBindSession*>(newDssKeyOf(type.id).get())) << type.caption;
    }
}
