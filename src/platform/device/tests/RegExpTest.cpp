#include "regExp.h"

#include <string>
#include <gtest/gtest.h>

TEST(RegExp, Matches_the_whole_text)
{
    const struct {
        const char *pattern, *text;
        int result;
    } cases[] = {{"9(\\d+)", "9123", 0}, {"9\\d", "9123", 1}, {"", "", 0}, {"9(", "9(", 1}, {"1.3", "123", 0}};
    for (const auto& each : cases)
        EXPECT_EQ(regExp_IsMatchedExact(each.pattern, each.text), each.result) << each.pattern;
    EXPECT_EQ(regExp_IsMatchedExact("(([0-9]|x)+)*", std::string(4096, '1').c_str()), 0);
    EXPECT_EQ(regExp_IsMatchedExact("(([0-9]|x)+)*", std::string(1000000, '1').c_str()), 1);
}

TEST(RegExp, Replaces_the_match_and_keeps_the_buffer_on_failure)
{
    const struct {
        const char *pattern, *text, *replacement;
        int size, result;
        const char* buffer;
    } cases[] = {
        {"9(\\d+)", "9123", "0049$1", 16, 0, "0049123"},
        {"(.*)", "123", "9$1", 16, 0, "9123"},
        {"(\\d)(\\d+)", "123", "$10$2", 16, 0, "1023"},         // group 1, a 0, group 2
        {"2", "123", "$$", 16, 0, "1$$3"},
        {"4", "123", "x", 16, 0, "123"},
        {"1", "123", "111", 6, 0, "11123"},
        {"1", "123", "111", 5, 1, "old"},
        {"(", "123", "x", 16, 1, "old"},
    };
    for (const auto& each : cases) {
        char buffer[16] = "old";
        EXPECT_EQ(regExp_Replace(each.pattern, each.text, each.replacement, buffer, each.size) != 0, each.result != 0);
        EXPECT_STREQ(buffer, each.buffer) << each.pattern;
    }
}
