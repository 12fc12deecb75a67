#include <gtest/gtest.h>
#include "Idle/ProgrammableKeyManager.h"

TEST(SoftKeys, Each_type_that_is_offered_does_something)
{
    for (const KeyType& type : kKeyTypes)
        if (type.traits & ON_SOFT_KEYS)
            EXPECT_TRUE(NS_CU::FindKeyType(type.id)) << type.caption;
}
