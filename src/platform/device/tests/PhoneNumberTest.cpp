#include "PhoneNumber.h"
#include <gtest/gtest.h>

TEST(PhoneNumber, Is_the_same_however_it_is_written)
{
    const struct { const char *a, *b; bool same; } cases[] = {
        {"+49 (30) 12-34", "+49301234", true}, {"0170/55.5", "0170 555", true},  {"*77#", "*77#", true},
        {"0171555", "171555", false},          {"ann.lee-2", "annlee2", false},  {"ann-2", "ann-2", true},
        {"", "", false},                       {"-", "", false},               {"10.0.0.1", "10001", false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(IsSameNumber(c.a, c.b), c.same) << c.a;
}
