// The wizard without its screens: network, servers and provisioning program as a new phone may meet them.
#include <gmock/gmock.h>
#include <sys/mount.h>
#include "DeviceLib.h"
#include "FakeClock.h"
#include "FeatureUI.h"
#include "GuiThread.h"
#include "Recorded.h"
#include "Servers.h"
#include "configParser.h"
#include "etlIni.h"
#include "messages.h"
#include "startwise.h"
#include "startwiseui.h"

using testing::ElementsAre;

// Tests switch the network with this; the cable always counts as connected.
static bool g_hasNetwork;
static Lines g_pages;

int netIsCableConnected() { return 1; }
bool netGetWanIP(EtlText& address)
{
    address = "10.0.0.1";
    // The address is filled in either way, so only the result tells the wizard whether it has one.
    return g_hasNetwork;
}
bool Startwise_OpenDlg(const std::string& page)
{
    // A page opened twice in a row is recorded once, so the expected lists hold only real changes
    // of page.
    if (g_pages.empty() || g_pages.back() != page)
        g_pages.push_back(page);
    return true;
}
bool Startwise_HasChanges() { return false; }

class Wizard : public testing::Test {
protected:
    Wizard()
    {
        configParser_Init();
        // Gives a wait of 1 * 1 = 1 ms, which the first step of the fake clock already exceeds.
        configParser_SetConfigInt("RedirectWaitTimes", 1);
        configParser_SetConfigInt("RedirectDelayTime", 1);
        g_pages.clear();
        Recorded();
        // LaunchAutoP finds the program by this name, so a test must not start before it is there.
        EXPECT_TRUE(Eventually([] { return msgGetThreadByName("autoServer") != 0; }));
    }
    // The controllers outlive a test. This clears the stored server, login and bAutopNow for the
    // next one.
    ~Wizard() override { zero_Exit(); }

    static bool Reaches(const std::string& page)             // each try lets a second pass on the fake clock
    {
        return GuiThread::Until([&] {
            g_clock.Pass(1000, [](uintptr_t timer) { GuiThread::Hear(TM_TIMER, timer); });
            return !g_pages.empty() && g_pages.back() == page;
        });
    }

    const GuiThread m_gui;
    const Process m_provisioning{{"autoServer"}};
};

TEST_F(Wizard, The_phone_is_provisioned_unattended_even_if_the_network_comes_late)
{
    g_hasNetwork = false;
    // As if the phone had rebooted for provisioning, so Enter skips the main page.
    etlSetRegistryInt("/config/user/user.ini", "Zero", "bAutopNow", 1);
    zero_Enter(true);
    ASSERT_TRUE(Reaches(ZERO_NETWORK_FAIL));
    Startwise_OpenDlg(ZERO_NETWORK);            // as the screen does some seconds later

    g_hasNetwork = true;
    // The wizard is still waiting although it has shown the failure, so this message alone lets it
    // continue.
    GuiThread::Hear(MSG_NETWORK_CHANGED);
    EXPECT_TRUE(Reaches(ZERO_UPDATE_FINISH));
    // The exact list also shows that ZERO_MAIN never appears and that nobody has to press a key.
    EXPECT_THAT(g_pages, ElementsAre(ZERO_NETWORK_CHECK, ZERO_NETWORK_FAIL, ZERO_NETWORK, ZERO_UPDATING,
                                     ZERO_UPDATE_FINISH));
}

TEST_F(Wizard, A_hanging_provisioning_program_times_out)
{
    g_hasNetwork = true;
    // The stopped process doesn't end but can't answer either, so the wizard has to give up by
    // itself.
    m_provisioning.Signal(SIGSTOP);
    etlSetRegistryInt("/config/user/user.ini", "Zero", "bAutopNow", 1);
    zero_Enter(true);
    EXPECT_TRUE(Reaches(ZERO_UPDATE_FAIL));
}

TEST_F(Wizard, Provisioning_follows_the_redirect_service_to_a_folder_and_asks_for_its_login)
{
    std::vector<std::string> requests;
    const ScriptedServer server([&](int client) {
        const std::string head = ScriptedServer::Hear(client, "\r\n\r\n");
        // Skips the four characters of "GET " and stops at a space or question mark, so "GET
        // /service.do?method=redirect" gives "/service.do".
        const std::string path = head.substr(4, head.find_first_of(" ?", 4) - 4);
        requests.push_back(path);
        const char* answer = path == "/service.do" ? "302 Found\r\nLocation: /phones/" :
                             path == "/phones/"    ? "403 Forbidden" :
                             head.find("Basic YW5uOnNlY3JldA==") == std::string::npos
                                 ? "401 Unauthorized\r\nWWW-Authenticate: Basic realm=\"phones\""
                                 : "200 OK";
        // Even the successful answer is empty, which the wizard has to accept as a file of the
        // server.
        ScriptedServer::Say(client, std::string("HTTP/1.1 ") + answer + "\r\nContent-Length: 0\r\n\r\n");
    });
    WriteText("/tmp/system.ini", "[Redirect]\nServer = " + server.Url("") + "\n");
    // The wizard reads the service from a fixed path, so the test's file is mounted over it. This
    // needs the right to mount.
    ASSERT_EQ(mount("/tmp/system.ini", "/phone/factory/system/system.ini", nullptr, MS_BIND, nullptr), 0);
    configParser_SetConfigInt("RedirectEnable", 1);
    g_hasNetwork = true;
    zero_Enter(true);
    // The 403 for the folder must not end the search: it leads to the file inside, whose 401
    // brings up this page.
    ASSERT_TRUE(Reaches(ZERO_REDIRECTOR_CONFIG));
    zero_SetRedirectData("ann", "secret");
    zero_EnterNextStage(ZERO_REDIRECTOR_CONFIG, "next");
    EXPECT_TRUE(Reaches(ZERO_UPDATE_FINISH));

    // The first two requests went to the service and the folder, so the third is the first with an
    // appended name.
    EXPECT_EQ(requests[2], "/phones/v000000000023.cfg");
    // The program gets the folder, not the file that was only used for the check.
    EXPECT_THAT(Recorded("autop < autoServer 0xB000A"),         // the record hides the login
                ElementsAre("autop < autoServer 0xB000A 1 0 \"" + server.Url("/phones/") + "\""));
    // Success switches the redirect off for later starts.
    EXPECT_EQ(configParser_GetConfigInt("RedirectEnable"), 0);
}
