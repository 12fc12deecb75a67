#include "PhoneNumber.h"
#include <gtest/gtest.h>

TEST(PhoneNumber, Numbers_match_regardless_of_their_notation)
{
    const struct { const char *a, *b; bool same; } cases[] = {
        {"+49 (30) 12-34", "+49301234", true}, {"0170/55.5", "0170 555", true},  {"*77#", "*77#", true},
        {"0171555", "171555", false},          {"ann.lee-2", "annlee2", false},  {"ann-2", "ann-2", true},
        {"030 1234\u2013567", "0301234567", true},
        {"\u202a+49\u00a030\u202c", "+4930", true},
        {"\u0661\u0661\u0662", "112", true},
        {"+49 (0)30 12-0", "+4930120", true},  {"+39 (0)6 12-0", "+3906120", true},
        {"(+49) (0)30 12", "+493012", true},
        {"030 (0)12", "03012", false},         {"j\u00f6rg\u20132", "j\u00f6rg-2", false},
        {"\xe2\x80", "", false},               {"", "", false},
        {"-", "", false},                      {"10.0.0.1", "10001", false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(IsSameNumber(c.a, c.b), c.same) << c.a;
}

TEST(PhoneNumber, An_international_number_is_found_by_its_national_form)
{
    for (const char* number : {"+49 (0)30 12", "+49 \uff080\uff0930 12"})
        EXPECT_NE(SearchedNumber(number).find("03012"), std::string::npos) << number;
}
