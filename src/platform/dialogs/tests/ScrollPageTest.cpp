/*
 * Checks that a scroll page keeps its child within bounds when keys, focus or a new size move it.
 */
#include "ScreenTest.h"

class ScrollPage : public ScreenTest {};

TEST_F(ScrollPage, Scrolls_no_further_than_the_ends_of_its_content)
{
    QWidget screen;
    CR7XScrollPage page(&screen);
    page.setGeometry(0, 34, 480, 198);
    QWidget child;
    child.resize(460, 400);
    page.SetChildPage(&child, 0, true);
    screen.show();
    // The lowest position is 198 - 400 = -202. Right moves by a page, and -30 - 198 stops there;
    // Left then gives -202 + 198 = -4.
    const struct { int key, y; } steps[] = {
        {PHONE_KEY_UP, 0}, {PHONE_KEY_DOWN, -30}, {PHONE_KEY_RIGHT, -202}, {PHONE_KEY_LEFT, -4}, {PHONE_KEY_UP, 0},
    };
    for (const auto& step : steps) {
        EXPECT_TRUE(page.ProcessPhonekey(step.key));
        EXPECT_EQ(child.y(), step.y);
    }
    EXPECT_FALSE(page.ProcessPhonekey(PHONE_KEY_OK));
    // The focused part ends at 220 + 30 = 250, so 198 - 250 = -52 just shows it.
    page.OnChildPageFocusWgtChange({10, 220, 200, 30});
    EXPECT_EQ(child.y(), -52);
    page.AutoResizeByHeight(100, 0);
    EXPECT_EQ(page.geometry(), QRect(0, 132, 480, 100));

    child.resize(460, 120);                     // another text
    EXPECT_EQ(child.y(), -20);

    child.setParent(nullptr);                   // borrowed by another page
    EXPECT_TRUE(page.ProcessPhonekey(PHONE_KEY_DOWN));
    EXPECT_EQ(child.y(), -20);
}
