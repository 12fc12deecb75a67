/*
 * Checks that a logout leaves none of the last user's data behind, and that the codes ending DND
 * and forwarding go out on that user's account only. The functions defined first replace the page,
 * the talk screen and the posting to the SIP client; they collect error texts in g_told and
 * dialled targets in g_dialled for the tests to compare. GuiThread::Drain and Until let posted
 * messages and timers take effect between the steps. The collected values outlive a test unless it
 * clears them.
 */
#include <gtest/gtest.h>
#include <vector>
#include "AccountManager.h"
#include "BaseUI.h"
#include "CallLog.h"
#include "FeatureCode.h"
#include "GuiThread.h"
#include "TalkScreenData.h"
#include "TalkUI.h"
#include "awaymode.h"
#include "configParser.h"
#include "guestlogin.h"
#include "messages.h"

int BaseUI_CreateSubPage(const std::string&, int) { return 1; }

// Texts are appended without a separator, so a message told twice would appear doubled and fail
// the comparison.
static std::string g_told;
void talkUI_UpdateErrorInfo(Error_Info& error) { g_told += error.strText; }
void talkUI_Tell(const std::string&) {}

static std::string g_dialled;                   // "ann sip:*79@pbx,"
static std::vector<unsigned> g_calls;           // ids of the calls
// Notes the user name of the sending account with each target, which shows on whose line a code
// went out. Returning true makes each post look successful to the caller.
bool CAccount::PostSIPClientThreadMsgEx(int msg, unsigned call, int, int, const void* data) const
{
    if (msg == SIP_REQ_INVITE) {
        g_dialled += GetUserName() + " " + static_cast<const char*>(data) + ",";
        g_calls.push_back(call);
    }
    return true;
}

static std::string Of(const char* setting)
{
    return configParser_GetConfigString(configParser_GetAccountConfigName(setting, 0));
}

TEST(HotDesking, A_visitor_gets_a_line_without_any_data_of_the_last_user)
{
    const GuiThread gui;
    configParser_Init();
    // The same list is used to fill the settings and, after the logout, to check that each one is
    // empty.
    const char* const left[] = {"AccountPassword", "AccountBroadsoftXSIUserID", "AccountBroadsoftXSIPassword",
                                "AccountAlwaysForwardTarget"};
    for (const char* setting : left)
        configParser_SetConfigString(configParser_GetAccountConfigName(setting, 0), "Alice's");
    for (const char* setting : {"AccountAlwaysForwardSwitch", "AccountDndStatus"})
        configParser_SetConfigInt(configParser_GetAccountConfigName(setting, 0), 1);
    configParser_SetConfigInt("BusyForwardSwitch", 1);
    for (const char* setting : {"RedialNumber", "CallReturnNumber"})
        configParser_SetConfigString(setting, "300");
    CallLogAddItemData call;
    call.type = 1;
    CallLog_AddLog(&call);

    // Static because the handler below captures nothing. It is set with |=, so a later message of
    // another kind cannot reset it.
    static bool isLoginGone;                    // the login for the server's directories
    const CMessageHandlers messages{{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE,
                                     [](msgObject& msg) { isLoginGone |= msg.wParam == ST_XSI; return 0; }}};

    HotDesk_ClearAccount();
    GuiThread::Drain();
    EXPECT_TRUE(isLoginGone);
    for (const char* setting : left)
        EXPECT_EQ(Of(setting), "") << setting;
    // Joined into one string: both switches must read "0", and a missing value would shorten it.
    EXPECT_EQ(Of("AccountAlwaysForwardSwitch") + Of("AccountDndStatus"), "00");
    EXPECT_EQ(configParser_GetConfigInt("BusyForwardSwitch"), 0);
    EXPECT_EQ(configParser_GetConfigString("RedialNumber") + configParser_GetConfigString("CallReturnNumber"), "");
    EXPECT_TRUE(NS_CALLLOG::CCallLogModel::GetInstance()->GetLogs(0).empty());

    // Only the register name is given, so SetHotDesk must use it as the user name, too.
    HotDeskBaseData carl;
    carl.strRegisterName = "carl";
    carl.strPassword = "secret";
    HotDesk_Save(carl);
    EXPECT_EQ(Of("AccountEnable") + " " + Of("AccountUserName") + " " + Of("AccountPassword"), "1 carl secret");

    CAccountManager::GetInstance()->LoadLineAccountById(0);
    // Each round fails with 401, one of the codes that count as a refusal. The first ends the
    // attempt begun by HotDesk_Save; the second must find none to end, so g_told holds the text
    // once.
    for (int i = 0; i < 2; ++i) {               // the visitor is told only once
        acc_GetAccountByAccountID(0)->LineStateChange(LINE_REGISTERING, "");
        acc_GetAccountByAccountID(0)->LineStateChange(LINE_FAILED, R"(<info failid="401"/>)");
        GuiThread::Drain();
    }
    EXPECT_EQ(g_told, "The login was refused.");
}

TEST(HotDesking, A_logout_ends_DND_and_forwarding_only_on_the_last_users_server)
{
    const GuiThread gui;
    configParser_Init();
    // Saves a login on the server "pbx", reloads account 0 from the configuration and reports it
    // as registered by hand, since no SIP client answers here.
    const auto logIn = [](const char* name) {
        HotDeskBaseData user;
        user.strUserName = name;
        user.strSipServer1 = "pbx";
        HotDesk_Save(user);
        GuiThread::Drain();
        CAccountManager::GetInstance()->LoadLineAccountById(0);
        acc_GetAccountByAccountID(0)->LineStateChange(LINE_REGISTERED, "");
        GuiThread::Drain();
    };
    for (const auto& [setting, value] : {std::pair("DndOffCode", "*79"), {"AlwaysForwardOffCode", "*73"},
                                         {"AlwaysForwardTarget", "410"}, {"AlwaysForwardSwitch", "1"}})
        configParser_SetConfigString(setting, value);
    fwd_dnd_Init();
    logIn("ann");
    dnd_On(0);
    HotDesk_ClearAccount();
    GuiThread::Drain();
    // Forwarding is ended before DND, both as ann. The final "1" is AccountEnable: her account
    // must still exist while the codes are on their way.
    EXPECT_EQ(g_dialled + Of("AccountEnable"), "ann sip:*73@pbx,ann sip:*79@pbx,1");
    // The removal comes from the m_logout timer, which does not ask whether the codes were
    // answered.
    EXPECT_TRUE(GuiThread::Until([] { return Of("AccountEnable") == "0"; }));
    GuiThread::Drain();
    g_dialled.clear();
    logIn("carl");
    // Nothing may be dialled for carl: the rules deleted with ann's account must not send their
    // off codes to his server.
    EXPECT_EQ(g_dialled, "");

    // CFeatureCode needs its timer messages to finish sending, which the wait for IsSending below
    // depends on.
    const CMessageHandlers codes{{TM_TIMER, TM_TIMER, [](msgObject& msg) {
        return CFeatureCode::GetInstance()->OnTimer(msg);
    }}};
    dnd_On(0);
    HotDesk_ClearAccount();
    // g_calls also still holds the ids of ann's calls, so these are reported as ringing along with
    // carl's.
    for (const unsigned call : g_calls) {
        msgObject understood(PHONE_MSG_CALL_RINGBACK, call, 0);
        CFeatureCode::GetInstance()->ProcessSIPMsg(understood);
    }
    EXPECT_TRUE(GuiThread::Until([] { return !CFeatureCode::GetInstance()->IsSending(); }));
    HotDesk_ClearAccount();                     // the user is logged out twice
    logIn("dora");
    // Gives a timer left over from the first logout time to fire. Until must run out with dora's
    // name still in place.
    EXPECT_FALSE(GuiThread::Until([] { return Of("AccountUserName") != "dora"; }, 3));
}
