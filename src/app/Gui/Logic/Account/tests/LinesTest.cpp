#include <gmock/gmock.h>
#include <string>
#include <utility>
#include <vector>
#include "AccountManager.h"
#include "ActionUR.h"
#include "CallCenter.h"
#include "LineServers.h"
#include "MessageText.h"
#include "Peer.h"
#include "awaymode.h"
#include "configParser.h"
#include "etlFile.h"
#include "etlIni.h"
#include "etlLock.h"
#include "etlMsgHandler.h"
#include "lines.h"
#include "messageData.h"
#include "networkInfo.h"
#include "screenglow.h"
#include "standin.h"

// What the lines report to other libraries.
static std::vector<std::string> g_told;
static void Tell(const std::string& text) { g_told.push_back(text); }

bool ActionUR_SendUrlAndData(int event, const ActionUrlData& data)
{
    Tell("url " + std::to_string(event) + " " + data.activeUrl);
    return true;
}
void ACD_Sync_On() { Tell("acd"); }
static bool g_guest = false;
bool CallCenter_IsHotelingOn() { return g_guest; }
int CallCenter_GetHotelingStatus() { return g_guest; }
int Hoteling_GetAccountId() { return 0; }
void Hoteling_GetDisplayName(std::string& out) { out = "Guest"; }
int fwd_ResetSyncStatus(int) { return 1; }
int dnd_ResetSyncStatus(int) { return 1; }
void backlight_RegisterEvent(BACK_LIGHT_TYPE, bool on) { Tell(on ? "no line" : "line"); }

static int Notice(msgObject& msg)
{
    Tell(MessageText(msg.id, msg.wParam, msg.lParam));
    return 0;
}

static void Set(const char* key, int account, const char* value)
{
    configParser_SetConfigString(configParser_GetAccountConfigName(key, account), value);
}

class Lines : public testing::Test {
protected:
    static chThreadLocal& Gui() { return *EtlMsgHandler_GuiThread(); }

    static void SetUpTestSuite()
    {
        uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&Gui());
        configParser_Init();
        for (int id : {0, 1, 2}) {
            Set("AccountEnable", id, "1");
            Set("AccountUserName", id, ("user" + std::to_string(id)).c_str());
            Set("AccountSIPServerHost", id, "pbx");
        }
        configParser_SetConfigInt("DefaultAccountID", 1);
        CAccountManager::GetInstance()->InitializeObject();
        EtlMsgHandler_RegisterMsgHandle(DEFAULT_ACCOUNT_CHANGED, ACCOUNT_VOICEMAIL_CHANGED, Notice);
    }
    static void TearDownTestSuite() { uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&Gui()); }

    void SetUp() override
    {
        Seen();                                 // late messages of the previous test
        for (int id : {0, 1, 2})
            Report(id, LINE_REGISTERED);
        Seen();
    }

    // A message of the SIP client or the network daemon.
    static int Send(uint32_t id, uintptr_t wParam, intptr_t lParam, const std::string& data = "")
    {
        msgObject msg(id, wParam, lParam, static_cast<int>(data.size()), data.data());
        return Gui().TryThreadMessage(msg);
    }
    static int Report(int id, LINE_STATE state, const std::string& data = "")
    {
        return Send(PHONE_MSG_LINE_STATE, id, state, data);
    }
    static std::vector<std::string> Seen()
    {
        while (Gui().ProcessOne()) {
        }
        return std::exchange(g_told, {});
    }
    using List = std::vector<std::string>;
};

TEST_F(Lines, The_default_line_falls_back_to_a_usable_one_until_the_configured_one_returns)
{
    EXPECT_EQ(acc_GetDefaultAccountID(), 1);
    EXPECT_EQ(acc_GetState(1), LINE_DEFAULT);
    EXPECT_EQ(Report(1, LINE_FAILED, "<info failid=\"403\" failreason=\"A < B & C\"/>"), 1);
    EXPECT_EQ(acc_GetAccountByAccountID(1)->GetRegisterFailId(), 403);
    EXPECT_EQ(acc_GetAccountByAccountID(1)->GetRegisterFailInfo(), "A < B & C");
    EXPECT_EQ(acc_GetDefaultAccountID(), 0);
    EXPECT_EQ(Seen(), (List{"url 4 sip:user1@pbx", "line", "line state(1,5)", "line state(0,2)", "default line(0,0)",
                            "voice mail(0,0)"}));
    Report(1, LINE_REGISTERED);
    EXPECT_EQ(acc_GetDefaultAccountID(), 1);
    EXPECT_EQ(acc_GetState(0), LINE_REGISTERED);
    Set("AccountDPickupCode", 1, "*9");
    EXPECT_EQ(acc_GetPickupCodeByType(-1, DIRECTED_PICKUP), "*9");
    Set("AccountDPickupCode", 1, "");
}

TEST_F(Lines, A_disabled_line_is_not_the_default_even_if_reported_before_the_settings_are_read)
{
    Set("AccountEnable", 1, "0");
    Report(1, LINE_DISABLED);
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 1);
    EXPECT_EQ(acc_GetDefaultAccountID(), 0);
    Set("AccountEnable", 1, "1");
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 1);
}

TEST_F(Lines, The_line_of_a_past_call_is_found_by_its_server_even_if_its_user_name_changed)
{
    const auto move = [](const char* first, const char* second) {
        StoreServers(2, first, second);
        CAccountManager::GetInstance()->LoadLineAccountById(2);
    };
    move("other", "backup");
    const struct { const char *user, *server; int line; } kCalls[] = {
        {"user2", "other", 2},                  // current user name and server
        {"user2", "backup", 2},                 // the line's second server
        {"old", "other", 2},                    // a former user name
        {"user2", "gone", -1},                  // the same user name on an unknown server
        {"user2", "", 2},      {"", "", -1},
    };
    for (const auto& call : kCalls) {
        const CAccount* line = CAccountManager::GetInstance()->GetAccountOfCall(call.user, call.server);
        EXPECT_EQ(line ? line->GetAccountId() : -1, call.line) << call.user << "@" << call.server;
    }
    Report(2, LINE_REGISTERED);
    for (const char* server : {"new", ""}) {
        move(server, "");
        const std::string known = CAccountManager::GetInstance()->GetCurrentOrLastServer(2);
        EXPECT_EQ(known, *server ? server : "other") << "an emptied line keeps its last server";
    }
    Set("AccountSIPServerHost", 2, "pbx");
    CAccountManager::GetInstance()->LoadLineAccountById(2);
}

TEST_F(Lines, A_configuration_change_updates_the_account_object_in_place)
{
    const CAccount* call = acc_GetAccountByAccountID(2);        // a call in progress keeps such a pointer
    Set("AccountSIPServerHost", 2, "backup");
    for (const int id : {-2, -1, 99, 2})
        Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, id);
    EXPECT_EQ(call, acc_GetAccountByAccountID(2));
    EXPECT_EQ(call->GetServerName(), "backup");
    EXPECT_EQ(CAccountManager::GetInstance()->GetAccountNum(true), 6);
    CAccountManager::GetInstance()->EraseAccountById(2);
    EXPECT_EQ(acc_GetAccountByAccountID(2), nullptr);
    EXPECT_EQ(call->GetUserName(), "user2");
    Set("AccountSIPServerHost", 2, "pbx");
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 2);
    EXPECT_EQ(call, acc_GetAccountByAccountID(2));

    for (const char* server : {"pbx", "backup"}) {              // servers report messages only when they change
        Send(PHONE_MSG_NEW_VOICE_MESSAGE, 2, 4);
        Set("AccountSIPServerHost", 2, server);
        Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 2);
        EXPECT_EQ(call->GetUnReadVoiceMailCount(), server == std::string("pbx") ? 4u : 0u);
    }
    Send(PHONE_MSG_NEW_VOICE_MESSAGE, 2, 4);
    Set("AccountUserName", 2, "somebody else");
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 2);
    EXPECT_EQ(call->GetUnReadVoiceMailCount(), 0u);
    Set("AccountUserName", 2, "user2");
    Set("AccountSIPServerHost", 2, "pbx");
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 2);
}

TEST_F(Lines, No_line_is_usable_without_a_network)
{
    auto* network = static_cast<NetworkInfo*>(chNamedObjectManager::GetNamedObject("networkInfo", sizeof(NetworkInfo)));
    Send(MSG_CABLE_DISCONNECTED, 0, 0);
    EXPECT_EQ(acc_GetState(0), LINE_FAILED);
    EXPECT_EQ(CAccountManager::GetInstance()->GetDefaultAccount(), nullptr);
    EXPECT_EQ(CAccountManager::GetInstance()->GetUsableAccountCount(), 0);
    EXPECT_EQ(Seen().back(), "voice mail(0,0)");
    Report(0, LINE_REGISTERED);
    EXPECT_EQ(acc_GetState(0), LINE_FAILED);
    network->ipv4State = 2;
    network->link = 1;
    Send(MSG_NETWORK_CHANGED, 0, 0);
    Report(0, LINE_REGISTERED);
    EXPECT_EQ(acc_GetState(0), LINE_DEFAULT);
}

TEST_F(Lines, Direct_IP_calls_are_possible_as_soon_as_they_are_enabled)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    configParser_SetConfigInt("EnableDirectIPCall", 0);
    lines.LoadAllLineAccount();
    EXPECT_EQ(lines.GetDirectIPAccount(), nullptr);
    configParser_SetConfigInt("EnableDirectIPCall", 1);
    EXPECT_NE(lines.GetDirectIPAccount(), nullptr);
}

TEST_F(Lines, Voice_mail_is_summed_up_over_all_lines)
{
    const std::string read("\0\0\0\0\3\0\0\0", 8);
    EXPECT_EQ(Send(PHONE_MSG_NEW_VOICE_MESSAGE, 2, 4, read), 1);
    EXPECT_EQ(acc_GetAccountByAccountID(2)->GetReadedVoiceMailCount(), 3u);
    Send(PHONE_MSG_NEW_VOICE_MESSAGE, 0, 0);
    Send(PHONE_MSG_NEW_VOICE_MESSAGE, 2, 0, "short");
    EXPECT_EQ(Send(PHONE_MSG_NEW_VOICE_MESSAGE, 5, 1), 0);      // line 5 is disabled
    EXPECT_EQ(Seen(), (List{"voice mail(1,1)", "voice mail(1,0)", "voice mail(0,0)"}));
}

TEST_F(Lines, Line_states_follow_the_SIP_client)
{
    const auto becomes = [](int id, LINE_STATE state) {
        return Eventually([=] {
            while (Gui().ProcessOne()) {
            }
            return acc_GetState(id) == state;
        });
    };
    standin_set("sip", "line1", "3 403 Busy & full");
    const Process client({"sipclient"});
    EXPECT_TRUE(becomes(1, LINE_FAILED));
    EXPECT_EQ(acc_GetAccountByAccountID(1)->GetRegisterFailInfo(), "Busy & full");
    EXPECT_TRUE(becomes(0, LINE_DEFAULT));

    standin_set("sip", "line1", "2");
    CAccountManager::GetInstance()->RefreshAllLineState();
    EXPECT_TRUE(becomes(1, LINE_DEFAULT));

    Set("AccountEnable", 1, "0");
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 1);
    EXPECT_TRUE(becomes(1, LINE_DISABLED));
    EXPECT_TRUE(becomes(0, LINE_DEFAULT));
    EXPECT_THAT(Seen(), testing::IsSupersetOf({"line state(1,5)", "default line(0,0)", "voice mail(0,0)"}));
    Set("AccountEnable", 1, "1");
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 1);
}

TEST_F(Lines, Other_programs_can_query_the_line_states)
{
    msgObject known(PHONE_MSG_GET_LINE_STATE, 1, 0), unknown(PHONE_MSG_GET_LINE_STATE, 77, 0);
    Gui().TryThreadMessage(known);
    Gui().TryThreadMessage(unknown);
    EXPECT_EQ(known.lResult, LINE_DEFAULT);
    EXPECT_EQ(unknown.lResult, -1);
    Send(PHONE_MSG_SAVE_LINE_STATES, 0, 0);
    EXPECT_STREQ(etlGetRegistryString("/tmp/tmpAllAccountState", "Account", "strAllState", ""), "2,5,2,0,0,0");

    Report(0, LINE_FAILED, "<info failid=\"403\"/>");
    msgObject failure(PHONE_MSG_GET_LINE_STATE, 0, 1);
    Gui().TryThreadMessage(failure);
    EXPECT_EQ(failure.lResult, 403);
    Report(0, LINE_REGISTERED);
}

TEST_F(Lines, Hot_desking_clears_a_line_and_disables_it)
{
    configParser_SetConfigInt("HotDeskingPassword", 1);
    configParser_SetConfigInt("HotDeskingUserName", 0);
    configParser_SetConfigInt("HotDeskingRegisterName", 0);
    Set("AccountPassword", 2, "secret");
    CAccountManager::GetInstance()->EmptyAccountById(2);
    EXPECT_EQ(configParser_GetConfigString("AccountPassword#2"), "");
    EXPECT_EQ(configParser_GetConfigString("AccountUserName#2"), "user2");
    Seen();                                     // delivers the message about the change
    EXPECT_EQ(acc_GetState(2), LINE_DISABLED);
    EXPECT_EQ(Report(2, LINE_DISABLED), 1);
    EXPECT_EQ(Seen().front(), "url 3 sip:user2@pbx");
    Set("AccountEnable", 2, "1");
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 2);
}

TEST_F(Lines, Removing_the_last_usable_line_announces_the_changed_default)
{
    Report(0, LINE_FAILED);
    Report(2, LINE_FAILED);
    Set("AccountEnable", 1, "0");
    CAccountManager::GetInstance()->EraseAccountById(1);
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 1);
    Report(1, LINE_DISABLED);
    EXPECT_EQ(acc_GetDefaultAccountID(), 0);
    EXPECT_THAT(Seen(), testing::Contains("default line(0,0)"));
    Set("AccountEnable", 1, "1");
    Send(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 1);
}

TEST_F(Lines, Missing_or_invalid_line_settings_get_fallback_values)
{
    CAccount& line = *acc_GetAccountByAccountID(0);
    Set("AccountAutoAnswerSwitch", 0, "1");
    Set("AccountAutoAnswerTimeout", 0, "0");
    EXPECT_EQ(line.GetAutoAnswerTime(), 100);
    Set("AccountCallMode", 0, "-1");
    EXPECT_EQ(line.GetDefaultCallMode(), CALL_AV_AUDIO);
    Set("AccountDisplayName", 0, "Ann");
    EXPECT_EQ(line.GetLabel(), "Ann");
    g_guest = true;
    EXPECT_EQ(line.GetLabel(), "Guest");
    g_guest = false;
    Set("AccountUserName", 0, "");
    EXPECT_EQ(line.GetDisplayName(), "");
    Set("AccountUserName", 0, "user0");
    CAccount pstn, unnamed;
    EXPECT_TRUE(pstn.LoadAccountFromConfig(nullptr, PSTN_ACCOUNT));
    EXPECT_EQ(pstn.GetUserName() + pstn.GetLabel(), "PSTNPSTN");
    EXPECT_FALSE(unnamed.LoadAccountFromConfig("/config/user/voip/other.cfg", -1));
    configParser_SetConfigString("DPickupCode", "*8");
    EXPECT_EQ(acc_GetPickupCodeByType(0, 1), "*8");
}

TEST_F(Lines, Requests_go_to_the_SIP_client_thread_of_their_line)
{
    static std::vector<std::string> requests;
    chThreadLocal* client = msgLaunchCallbackWorkThread("app_sipClient0", [](msgObject& msg) {
        if (msg.id < 0x40000 || msg.id > 0x4FFFF)
            return msg.id == 1 ? 1 : 0;
        requests.push_back(MessageText(msg.id, msg.wParam, msg.lParam) +
                           std::string(static_cast<char*>(msg.GetExtraData()), msg.GetExtraSize()));
        return 0;
    });
    const CAccount& line = *acc_GetAccountByAccountID(0);
    EXPECT_TRUE(line.CallInvite(7, CALL_AV_AUDIO, 0x10, "sip:200@fe80::1"));
    line.SendDTMF(7, '#');
    line.SendDTMF(7, 'B');
    line.SetHold(7, false, true);
    line.AcceptCall(7, CALL_AV_DEFAULT);
    line.SendTextMessage("sip:200@pbx", "hello");
    line.RequestForward(7, "300");
    EXPECT_FALSE(line.SendTextMessage(nullptr, "hello"));
    EXPECT_FALSE(acc_GetAccountByAccountID(1)->CallHangUp(7));          // no such thread
    EXPECT_EQ(msgSendMsgToThread(client->GetTaskId(), 1, 0, 0), 1);
    const std::string nul(1, '\0');
    EXPECT_EQ(requests, (List{"invite(7,17)sip:200@[fe80::1]" + nul, "DTMF(7,11)", "DTMF(7,13)", "hold(7,2)",
                              "accept(7,0)", "text message(5,11)hellosip:200@pbx" + nul, "forward(7,0)300" + nul}));
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(client);
}
