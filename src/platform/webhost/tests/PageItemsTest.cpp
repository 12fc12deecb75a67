/*
 * Filters one page with three level lists and compares the whole result, so text around the items
 * must survive too.
 */
#include "PageItems.h"
#include <gtest/gtest.h>

TEST(PageItems, Items_are_left_out_without_read_permission_and_disabled_without_write_permission)
{
    // Item b holds a nested div, whose end tag must not end the item. The select stands outside
    // and stays enabled, and the item "unknown" has no level, so it is dropped.
    const std::string page =
        R"(<p>1<p data-item="a">2<b>3</b></p>4<div data-item="b"><div><input name="x"></div>5</div>)"
        R"(<select name="y"></select><i data-item="unknown">6</i>7)";
    const struct { const char *levels, *user, *part; } kCases[] = {
        {"a=&amp;b=0", "user",
         R"(<p>1<p data-item="a">2<b>3</b></p>4<div data-item="b"><div><input name="x"></div>5</div>)"
         R"(<select name="y"></select>7)"},
        {"a=2&amp;b=2", "user", R"(<p>14<select name="y"></select>7)"},
        {"a=1$b=02", "var",
         R"(<p>1<p data-item="a">2<b>3</b></p>4<div data-item="b"><div><input name="x" disabled></div>5)"
         R"(</div><select name="y"></select>7)"},
    };
    for (const auto& each : kCases)
        EXPECT_EQ(FilterByPermissions(page, each.levels, each.user), each.part);
}
