/*
 * Checks which handlers a message reaches, in which order, and what happens when one of them
 * changes the list. Each handler appends its digit to g_calls, and the return values steer the
 * search: -1 from First passes the message on, 22 from Second becomes the result.
 */
#include <gtest/gtest.h>
#include <memory>
#include <string>
#include "etlMsgHandler.h"

static std::string g_calls;

static int Third(msgObject&)
{
    g_calls += "3";
    return 0;
}

static int Second(msgObject&)
{
    g_calls += "2";
    return 22;
}

static int First(msgObject& msg)
{
    g_calls += "1";
    if (msg.wParam == 1) {
        EtlMsgHandler_UnregisterMsgHandle(10, 20, Second);
        EtlMsgHandler_RegisterMsgHandle(10, 20, Third);
    }
    return -1;
}

namespace {
struct Guest : chMsgProcesser {
    int TryThreadMessage(msgObject&) override
    {
        g_calls += "gone";
        return 1;
    }
};
}

TEST(Handlers, Handlers_are_called_in_order_for_their_range_and_may_change_the_list)
{
    EXPECT_EQ(EtlMsgHandler_RegisterMsgHandle(10, 20, First), 1);
    EXPECT_EQ(EtlMsgHandler_RegisterMsgHandle(10, 20, Second), 1);
    EXPECT_EQ(EtlMsgHandler_RegisterMsgHandle(10, 20, Second), 0);
    chThreadLocal* gui = EtlMsgHandler_GuiThread();
    auto gone = std::make_unique<Guest>();
    // Both messages are queued before the thread is created. Had the one for the destroyed guest
    // survived, g_calls would contain "gone".
    gui->SendProxyMessage(20, 0, 0, gone.get());
    gone.reset();                                       // also drops its message
    EtlMsgHandler_NotifyApp(false, 20, 0, 0);           // kept until the thread runs
    ASSERT_TRUE(uCSystemShareHelpergetGlobalObject()->CreateLocalThread(gui));
    EXPECT_TRUE(gui->ProcessOne());
    EXPECT_EQ(g_calls, "12");

    // The range includes both ends: 20 was handled above and 10 is handled here, while 21 reaches
    // nobody.
    msgObject inside(10, 0, 0), outside(21, 0, 0), changing(15, 1, 0), after(15, 0, 0);
    EXPECT_EQ(gui->TryThreadMessage(inside), 22);
    EXPECT_EQ(gui->TryThreadMessage(outside), 0);
    g_calls.clear();
    EXPECT_EQ(gui->TryThreadMessage(changing), 0);      // the second is removed, the third only gets later messages
    gui->TryThreadMessage(after);
    // The changing message adds "1", the one after it "13".
    EXPECT_EQ(g_calls, "113");
    EXPECT_EQ(EtlMsgHandler_UnregisterMsgHandle(10, 20, Second), 0);
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(gui);
}
