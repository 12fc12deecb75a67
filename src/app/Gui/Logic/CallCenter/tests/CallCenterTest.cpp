/*
 * Runs the agent and hoteling code against two accounts, with the SIP client and the message boxes
 * replaced by functions that record their input in g_asked and g_shown. Server reports are played
 * in with GuiThread::Hear. Configuration, accounts and login states are global and outlive a test,
 * so the order matters: the removal test, for example, needs the hoteling account that the test
 * before it switched on.
 */
#include "CallCenter.h"
#include <gmock/gmock.h>
#include "Account.h"
#include "GuiThread.h"
#include "MessageText.h"
#include "TalkScreenData.h"
#include "TalkUI.h"
#include "configParser.h"
#include "lines.h"

using testing::ElementsAre;

// Requests to the line's SIP client
static std::vector<std::string> g_asked;
// Records a request as name, numbers and text, such as "info(7,6)DispositionCode=12". The length
// is bounded by size because the XML documents come without a terminating null. Of a login struct
// only the user name shows, as the text stops at the first null.
bool CAccount::PostSIPClientThreadMsgEx(int msg, unsigned wParam, int lParam, int size, const void* data) const
{
    const char* text = data ? static_cast<const char*>(data) : "";
    g_asked.push_back(MessageText(msg, wParam, lParam) + std::string(text, strnlen(text, size)));
    return true;
}

static std::vector<std::string> g_shown;        // to the user
void talkUI_UpdateErrorInfo(Error_Info& info) { g_shown.push_back(info.strText); }
void talkUI_TellHere(const std::string& news) { g_shown.push_back(news); }

static CAccount g_accounts[2];
CAccount* acc_GetAccountByAccountID(int id) { return id == 0 || id == 1 ? &g_accounts[id] : nullptr; }

class CallCenter : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        configParser_Init();
        for (int id : {0, 1})
            g_accounts[id].LoadAccountFromConfig("", id);
        // ACD goes to account 1 and not to 0, so a search that merely returned the first account
        // would be noticed.
        configParser_SetConfigString(configParser_GetAccountConfigName("AccountEnableACD", 1), "1");
    }

    const GuiThread m_gui;
};

TEST_F(CallCenter, The_agents_state_changes_only_when_the_server_says_so)
{
    EXPECT_EQ(ACD_GetAccountId(), 1);
    // The request is accepted, yet the state has to wait for the server.
    EXPECT_TRUE(ACD_ReqChangeACDStatus(ACD_ACTION_READY));
    EXPECT_EQ(ACD_GetAcdStatus(), ACD_STATUS_LOGGED_OUT);
    GuiThread::Hear(ACD_STATUS_FROM_SERVER, 0, ACD_STATUS_AVAILABLE);            // of another line
    EXPECT_EQ(ACD_GetAcdStatus(), ACD_STATUS_LOGGED_OUT);
    GuiThread::Hear(ACD_STATUS_FROM_SERVER, 1, ACD_STATUS_AVAILABLE);
    // 9 is no valid state and must leave the previous one in place.
    GuiThread::Hear(PHONE_MSG_ACD_STATUS_UPDATE, -1, 9);
    EXPECT_EQ(ACD_GetAcdStatus(), ACD_STATUS_AVAILABLE);

    // With this setting the logout travels as an XML document instead of a plain ACD message. It
    // is reset below because later tests share the configuration.
    configParser_SetConfigInt("EnableACDBroadsoft", 1);
    EXPECT_TRUE(CallCenter_Logout());
    configParser_SetConfigInt("EnableACDBroadsoft", 0);
    ASSERT_EQ(g_asked.size(), 2u);
    EXPECT_EQ(g_asked[0], "ACD(1,1)");
    EXPECT_THAT(g_asked[1], testing::HasSubstr("<requestedAgentState>loggedOff</requestedAgentState>"));
}

TEST_F(CallCenter, A_hoteling_guest_uses_the_phone_from_login_to_logout)
{
    g_asked.clear();
    configParser_SetConfigInt("BSFTActive", 1);
    configParser_SetConfigString(configParser_GetAccountConfigName("AccountEnableHoteling", 0), "1");
    std::string name;
    // The name does not fit into the login struct, so nothing is sent; the list of requests
    // further down has no trace of it.
    EXPECT_FALSE(CallCenter_Login(std::string(100, 'x'), "", CALL_CENTER_GUEST));
    EXPECT_TRUE(CallCenter_Login("anna", "wrong", CALL_CENTER_GUEST));
    // Still logged out while a login is pending, which counts as a refusal.
    GuiThread::Hear(HOTELING_STATUS_CHANGED, 0, 0);
    EXPECT_THAT(g_shown, ElementsAre("The login was refused."));
    EXPECT_TRUE(CallCenter_Login("anna", "secret", CALL_CENTER_GUEST));
    // Sending the request alone does not log the guest in.
    EXPECT_EQ(CallCenter_GetHotelingStatus(), 0);
    GuiThread::Hear(HOTELING_STATUS_CHANGED, 0, 1);
    Hoteling_GetDisplayName(name);
    EXPECT_EQ(name, "anna");
    // Takes the agent out, so that the logout below concerns the guest alone and sends a single
    // request.
    GuiThread::Hear(ACD_STATUS_FROM_SERVER, 1, ACD_STATUS_LOGGED_OUT);
    EXPECT_TRUE(CallCenter_Logout());
    EXPECT_THAT(g_asked, ElementsAre("hoteling(0,0)anna", "hoteling(0,0)anna", "hoteling(0,0)"));
    GuiThread::Hear(HOTELING_STATUS_CHANGED, 0, 0);
    // The report after a logout adds no second error.
    EXPECT_EQ(g_shown.size(), 1u);

    g_asked.clear();
    EXPECT_TRUE(CallCenter_Login("7", "secret", CALL_CENTER_AGENT));            // also while hoteling is on
    EXPECT_THAT(g_asked, ElementsAre("ACD(1,0)7"));
    // The agent's refusal gives the same text as the guest's, hence two equal entries.
    GuiThread::Hear(PHONE_MSG_ACD_STATUS_UPDATE, -1, ACD_STATUS_LOGGED_OUT);
    EXPECT_THAT(g_shown, ElementsAre("The login was refused.", "The login was refused."));
}

TEST_F(CallCenter, Agent_and_guest_are_logged_out_when_the_lines_are_removed)
{
    GuiThread::Hear(PHONE_MSG_ACD_STATUS_UPDATE, -1, ACD_STATUS_AVAILABLE);
    GuiThread::Hear(HOTELING_STATUS_CHANGED, 0, 1);
    CallCenter_ForgetUsers();
    // CallCenter_ForgetUsers changes the states through messages, which have to be handled before
    // the checks.
    GuiThread::Drain();
    EXPECT_EQ(ACD_GetAcdStatus(), ACD_STATUS_LOGGED_OUT);
    EXPECT_EQ(CallCenter_GetHotelingStatus(), 0);
}

TEST_F(CallCenter, A_disposition_code_is_confirmed_only_if_it_was_sent)
{
    // The loop value is both the setting and the expected result: 0 sends and shows nothing, 1
    // does each once.
    for (const int ofServer : {0, 1}) {
        g_asked.clear();
        g_shown.clear();
        configParser_SetConfigInt("EnableACDBroadsoft", ofServer);
        EXPECT_EQ(CallCenter_SendDispCode("12", 7), ofServer);
        EXPECT_EQ(g_shown.size(), g_asked.size());
    }
    // The list is cleared in each round, so this is the request of the second one: call 7 with the
    // fixed number 6.
    EXPECT_THAT(g_asked, ElementsAre("info(7,6)DispositionCode=12"));
    configParser_SetConfigInt("EnableACDBroadsoft", 0);
}
