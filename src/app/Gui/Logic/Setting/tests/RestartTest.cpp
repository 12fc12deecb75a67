#include <gtest/gtest.h>
#include "AccountManager.h"
#include "GuiThread.h"
#include "Recorded.h"
#include "ResetAndRebootController.h"
#include "SessionManager.h"
#include "etlIni.h"

static int g_registrations;                     // of all lines
void CAccountManager::RefreshAllLineState() { ++g_registrations; }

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

TEST(Restart, Waits_for_the_end_of_a_call_that_has_begun_meanwhile_with_all_lines_registered)
{
    const GuiThread gui;
    static int notices;
    const CMessageHandlers messages{
        {BROAD_MSG_BEFORE_REBOOT, BROAD_MSG_BEFORE_REBOOT, [](msgObject&) { ++notices; return 0; }}};
    etlSetRegistryInt("/config/system/system.ini", "sipServerOptions", "UnregisterOnReboot", 1);
    EXPECT_TRUE(NS_SETTING::CResetAndRebootController::GetInstance()->RebootNow(2));
    CSingleSession* const call = CSessionManager::GetInstance()->NewSession();
    EXPECT_TRUE(GuiThread::Until([] { return g_registrations == 1; }));
    EXPECT_EQ(Recorded("reboot"), Lines{});
    call->MakeRoom();
    EXPECT_TRUE(GuiThread::Until([] { return Recorded("reboot") == Lines{"reboot 2"}; }));
    EXPECT_EQ(notices, 2);
}
