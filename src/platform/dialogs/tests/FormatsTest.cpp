/*
 * Checks the validation of input with one accepted and one rejected text per case.
 */
#include <gtest/gtest.h>
#include "InputMethod.h"

TEST(Formats, Input_is_validated_by_the_type_of_its_field)
{
    const struct { EDIT_TYPE type; const char *valid, *invalid; } cases[] = {
        {EDIT_TYPE_PASSWORD, "a b~", "p\xc3\xa4ss"},
        {EDIT_TYPE_IPV4, "0.10.200.255", "1.2.3.256"},
        {EDIT_TYPE_IPV4, "10.0.0.1", "10.0.0.1 "},
        {EDIT_TYPE_IPV6, "fe80::1", "fe80:::1"},
        {EDIT_TYPE_IPV4_MASK, "255.255.254.0", "255.0.255.0"},
        {EDIT_TYPE_IPV4_MASK, "255.255.255.255", "0.0.0.0"},
        {EDIT_TYPE_IPV6_PREFIX, "128", "129"},
        {EDIT_TYPE_IPV6_PREFIX, "1", "0"},
        {EDIT_TYPE_NUMBER, "007", "-7"},
        {EDIT_TYPE_NUMBER, "0", ""},
    };
    for (const auto& c : cases) {
        EXPECT_TRUE(CCheckFormat::IsFormatValid(QString::fromUtf8(c.valid), c.type)) << c.valid;
        EXPECT_FALSE(CCheckFormat::IsFormatValid(QString::fromUtf8(c.invalid), c.type)) << c.invalid;
    }
}
