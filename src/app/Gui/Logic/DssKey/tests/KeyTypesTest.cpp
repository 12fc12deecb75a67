#include <gtest/gtest.h>
#include "DssKeyBindSession.h"
#include "Keys/DssKeyKinds.h"

TEST(KeyTypes, What_is_offered_has_a_class_and_what_calls_can_hold_a_call)
{
    for (const KeyType& type : kKeyTypes) {
        if (type.traits & ON_KEYS)
            EXPECT_TRUE(findDssKeyKind(type.id)) << type.caption;
        if (type.traits & CALLS)
            EXPECT_TRUE(dynamic_cast<CDssKeyBindSession*>(newDssKeyOf(type.id).get())) << type.caption;
    }
}
