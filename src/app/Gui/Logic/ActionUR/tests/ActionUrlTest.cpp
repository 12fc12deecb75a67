#include "ActionUR.h"
#include <gmock/gmock.h>
#include <cstring>
#include <mutex>
#include "GuiThread.h"
#include "Peer.h"
#include "Servers.h"
#include "StatusController.h"
#include "UIManager.h"
#include "awaymode.h"
#include "callcore.h"
#include "configParser.h"
#include "messages.h"
#include "phonekit.h"
#include "startup.h"

using testing::ElementsAre;

static std::vector<std::string> g_told;
static bool g_allowed = true, g_inPage = false, g_hasEmergencyCall = false;
bool accessCtr_Process(msgObject*) { return g_allowed; }
bool UIManager_IsInPage() { return g_inPage; }
bool talkLogic_HasEmergencyCall() { return g_hasEmergencyCall; }
bool talkLogic_CallOut(const std::string& number, const std::string&, int, const CallOut_Param*)
{
    g_told.push_back("call " + number);
    return true;
}
int fwd_SetPhoneCfg(const char* text)
{
    g_told.push_back(text);
    return 1;
}
bool NS_SETTING::CStatusController::GetPhoneStatusData(PhoneStatusData* data) const
{
    data->mac = "02-A7";
    return true;
}

class ActionUrl : public testing::Test {
protected:
    ActionUrl() { ActionUr_Init(); }
    ~ActionUrl() override { ActionUr_Final(); }

    const GuiThread m_gui;
};

TEST_F(ActionUrl, An_event_requests_its_URL_with_escaped_values)
{
    std::string asked;
    std::atomic<bool> done = false;
    ScriptedServer server([&](int client) {
        asked = ScriptedServer::Hear(client, "\r\n");
        ScriptedServer::Hear(client, "\r\n\r\n");
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: 2\r\nConnection: close\r\n\r\nOK");
        done = true;
    });
    const std::string url = server.Url("/$mac?a=$remote_number&b=$remote&c=$unknown&d=$");
    configParser_SetConfigString("AUIncomingCall", url.c_str());
    ActionUrlData data;
    data.remote = "a&b=$mac";
    data.remoteNumber = "12";
    EXPECT_FALSE(ActionUR_SendUrlAndData(AU_INCOMING_CALL, data));      // the phone is still starting up
    g_bAfterInit = true;
    EXPECT_TRUE(ActionUR_SendUrlAndData(AU_INCOMING_CALL, data));
    EXPECT_FALSE(ActionUR_SendUrl(AU_HOLD));                            // has no URL
    EXPECT_TRUE(Eventually([&] { return done.load(); }));
    EXPECT_EQ(asked, "GET /02-A7?a=12&b=a%26b%3D%24mac&c=$unknown&d=$ HTTP/1.1\r\n");
    EXPECT_TRUE(Eventually([] { return Exists("/tmp/ActionUrl1"); }));
    EXPECT_TRUE(GuiThread::Until([] { return !Exists("/tmp/ActionUrl1"); }));   // the server's answer is not kept
}

TEST_F(ActionUrl, A_slow_server_gets_the_latest_events_in_order_and_delays_no_other_server)
{
    std::mutex lock;
    std::vector<std::string> asked;
    std::atomic<bool> all = false;
    ScriptedServer server([&](int client) {
        const std::string request = ScriptedServer::Hear(client, " HTTP");
        Eventually([&] { return all.load(); });
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
        const std::lock_guard held(lock);
        asked.push_back(request.substr(0, request.rfind(' ')));
    });
    std::atomic<bool> isOtherAsked = false;
    ScriptedServer other([&](int) { isOtherAsked = true; });
    configParser_SetConfigString("AUHold", server.Url("/$remote_number").c_str());
    configParser_SetConfigString("AUUnHold", other.Url("/").c_str());
    g_bAfterInit = true;
    std::vector<std::string> expected;
    for (int event = 0; event < 30; ++event) {
        ActionUrlData data;
        data.remoteNumber = std::to_string(event);
        EXPECT_TRUE(ActionUR_SendUrlAndData(AU_HOLD, data));
        if (event == 0 || event >= 10)
            expected.push_back("GET /" + data.remoteNumber);
    }
    ActionUR_SendUrl(AU_UNHOLD);
    EXPECT_TRUE(Eventually([&] { return isOtherAsked.load(); })) << "another server does not have to wait";
    all = true;
    GuiThread::Until([&] {
        const std::lock_guard held(lock);
        return asked.size() >= expected.size();
    });
    EXPECT_EQ(asked, expected);
}

TEST_F(ActionUrl, Only_permitted_commands_are_executed)
{
    const struct { uint32_t id; std::string text; bool allowed; } commands[] = {
        {PHONE_MSG_ACTION_URI, "number=%2B49+1&key=OK&RIP=10.0.0.1&Login=user", true},
        {PHONE_MSG_ACTION_URI, "number=2&RIP=10.0.0.1&Login=user", false},
        {PHONE_MSG_SETPHONE_CFG, "a=%41%26b=1&RIP=x&RIP=10.0.0.1&Login=user", true},
    };
    for (const auto& command : commands) {
        g_allowed = command.allowed;
        GuiThread::Hear(command.id, 0, 0, command.text);
    }
    EXPECT_THAT(g_told, ElementsAre("call +49+1", "a=%41%26b=1&RIP=x"));
}

TEST_F(ActionUrl, The_reply_to_a_command_says_whether_it_was_accepted)
{
    g_allowed = false;
    const struct { const char* command; bool inPage; int answer; bool hasEmergencyCall = false; } cases[] = {
        {"key=LINE2&RIP=10.0.0.1&Login=user", true, 1},
        {"key=Reboot&RIP=10.0.0.1&Login=admin", false, 0},
        {"key=OK&RIP=10.0.0.1&Login=user", false, 1},
        {"key=OK&RIP=10.0.0.1&Login=user", true, 403},         // on a page OK may mean "Reset"
        {"key=OK&RIP=1&Login=admin&RIP=10.0.0.1&Login=user", true, 403},
        {"key=OK&RIP=10.0.0.1&Login=admin", true, 1},
        {"key=OK&RIP=10.0.0.1&Login=admin", false, 403, true},
        {"number=200&RIP=10.0.0.1&Login=admin", false, 403, true},
        {"key=DNDOn&RIP=10.0.0.1&Login=admin", false, 1, true},
    };
    for (const auto& row : cases) {
        g_inPage = row.inPage;
        g_hasEmergencyCall = row.hasEmergencyCall;
        msgObject msg(PHONE_MSG_ACTION_URI, 0, 0, int(strlen(row.command)) + 1, row.command);
        EtlMsgHandler_GuiThread()->TryThreadMessage(msg);
        EXPECT_EQ(msg.lResult, row.answer) << row.command;
    }
}
