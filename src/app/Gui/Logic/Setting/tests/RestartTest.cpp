#include <gtest/gtest.h>
#include "AccountManager.h"
#include "GuiThread.h"
#include "Recorded.h"
#include "ResetAndRebootController.h"
#include "SessionManager.h"
#include "etlIni.h"

static int g_registrations;                     // of all lines
void CAccountManager::RefreshAllLineState() { ++g_registrations; }

TEST(Restart, A_restart_gives_the_lines_time_to_unregister_without_blocking_the_screens)
{
    const GuiThread gui;
    etlSetRegistryInt("/config/system/system.ini", "sipServerOptions", "UnregisterOnReboot", 1);
    auto& page = *NS_SETTING::CResetAndRebootController::GetInstance();
    EXPECT_TRUE(page.RebootNow(2));
    EXPECT_TRUE(page.RebootNow(1));             // a restart is already under way
    EXPECT_EQ(Recorded("reboot"), Lines{});
    Lines restarts;
    GuiThread::Until([&] {
        if (restarts.empty())
            restarts = Recorded("reboot");
        return !restarts.empty();
    });
    EXPECT_EQ(restarts, Lines{"reboot 2"});
}

TEST(Restart, A_call_that_begins_before_the_restart_postpones_it_and_registers_the_lines_again)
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
    call->CloseForNextCall();
    EXPECT_TRUE(GuiThread::Until([] { return Recorded("reboot") == Lines{"reboot 2"}; }));
    EXPECT_EQ(notices, 2);
}
