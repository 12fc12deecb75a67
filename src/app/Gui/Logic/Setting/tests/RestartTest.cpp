#include <gtest/gtest.h>
#include "GuiThread.h"
#include "Recorded.h"
#include "ResetAndRebootController.h"
#include "etlIni.h"

TEST(Restart, Leaves_the_lines_time_to_unregister_while_the_screens_go_on)
{
    const GuiThread gui;
    etlSetRegistryInt("/config/system/system.ini", "sipServerOptions", "UnregisterOnReboot", 1);
    auto& page = *NS_SETTING::CResetAndRebootController::GetInstance();
    EXPECT_TRUE(page.RebootNow(2));
    EXPECT_TRUE(page.RebootNow(1));             // it is under way
    EXPECT_EQ(Recorded("reboot"), Lines{});
    Lines restarts;
    GuiThread::Until([&] {
        if (restarts.empty())
            restarts = Recorded("reboot");
        return !restarts.empty();
    });
    EXPECT_EQ(restarts, Lines{"reboot 2"});
}
