/*
 * Checks what reaches the phone from outside and what it sends to the server: feature codes,
 * synchronised DND and forwarding, remote commands, and the stored secrets. The functions defined
 * here replace the phone's and the SIP client's, and write each call as a line of text into
 * g_told. A test acts, calls Told, which lets the GUI thread finish its messages, and compares the
 * lines in their order. The two Secrets tests need neither the log nor the account.
 */
#include <gmock/gmock.h>
#include <utility>
#include "AccountManager.h"
#include "FakeCalls.h"
#include "FeatureCode.h"
#include "GuiThread.h"
#include "IdleScreenUI.h"
#include "MessageText.h"
#include "Timers.h"
#include "UIManager.h"
#include "awaymode.h"
#include "configParser.h"
#include "filePassword.h"
#include "messageData.h"
#include "phonekit.h"

using testing::Contains, testing::ElementsAre, testing::IsEmpty;

static std::vector<std::string> g_told;
static void Tell(const std::string& text) { g_told.push_back(text); }

static bool g_idle = true;
bool UIManager_IsInIdle() { return g_idle; }
void UIManager_ReturnToIdle(bool) { Tell("to idle"); }
void IdleScreenUI_PopupRemoteControlMessage() { Tell("question"); }

int dnd_IsDNDActive() { return 1; }
int dnd_IsDNDOn(int) { return 1; }

int dnd_SyncDNDData(int account, int on)
{
    Tell("dnd " + std::to_string(account) + std::to_string(on));
    return 1;
}

int fwd_IsForwadActive() { return 1; }
// The line holds type, on or off, target and ring count, so "forward 2 1 300 5" means type 2,
// switched on, to 300, after 5 rings.
int fwd_SyncForwardData(int, ForwardType type, int on, const std::string& target, int ringCount)
{
    Tell("forward " + std::to_string(type) + " " + std::to_string(on) + " " + target + " " + std::to_string(ringCount));
    return 1;
}
// The rule that the phone already has. Its number contains "(0)" and spaces to show that they are
// removed before sending, and its 3 rings appear in the request to the server.
const FWDElem* fwd_GetFWDElemData(int, ForwardType)
{
    static const FWDElem rule{true, "+49 (0)30 12", {}, 3};
    return &rule;
}

// The line's SIP client
static int g_callId = 0;
// Takes at most size characters, since the data may lack a closing NUL, and treats null as empty
// text. A message without data thus gives its name and a space, as in "hang up ". The call id is
// kept for the ringback that a test reports later.
bool CAccount::PostSIPClientThreadMsgEx(int msg, unsigned wParam, int, int size, const void* data) const
{
    const char* text = static_cast<const char*>(data);
    Tell(MessageName(msg) + " " + std::string(text ? text : "", text ? strnlen(text, size) : 0));
    g_callId = int(wParam);
    return true;
}

static CAccount g_account;
CAccount* acc_GetAccountByAccountID(int id) { return id == 0 ? &g_account : nullptr; }
int acc_GetDefaultAccountID() { return 0; }

class Remote : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        configParser_Init();
        for (const char* key : {"AccountEnable", "AccountUserName"})
            configParser_SetConfigString(configParser_GetAccountConfigName(key, 0), "1");
        g_account.LoadAccountFromConfig("/config/user/voip/sipAccount0.cfg", 0);
        g_account.SetServerName("pbx");
        g_account.SetAccountState(LINE_REGISTERED);
    }
    // Throws away what an earlier test has left in the log or in the message queue.
    void SetUp() override { Told(); }

    // Handles the waiting messages first, since their effects belong in the log too. Returns the
    // lines and leaves the log empty, so each call shows only what is new.
    static std::vector<std::string> Told()
    {
        GuiThread::Drain();
        return std::exchange(g_told, {});
    }

    const GuiThread m_gui;
};

TEST_F(Remote, A_feature_code_is_dialled_once_per_change_and_hung_up_after_ringback)
{
    const CMessageHandlers timers{{TM_TIMER, TM_TIMER, ToMember<&CFeatureCode::OnTimer>}};
    CFeatureCode& sender = *CFeatureCode::GetInstance();
    CCodeInfo codes;
    codes.SetOnCode("*72");
    codes.SetOffCode("*73");
    // The first call sends the code, and the second changes nothing, so it is refused. The user
    // part of the target follows the code: *72 and 200 become *72200.
    EXPECT_TRUE(sender.SendForwardOnCode(0, codes, "sip:200@pbx"));
    EXPECT_FALSE(sender.SendForwardOnCode(0, codes, "sip:200@pbx"));
    codes.SetOffCode("");                       // the server still knows the old one
    EXPECT_THAT(Told(), ElementsAre("invite sip:*72200@pbx"));

    // The ringback shows that the server has taken the code. The call is ended by the timer after
    // it, not by the report itself.
    msgObject ringback(PHONE_MSG_CALL_RINGBACK, g_callId, 0);
    sender.ProcessSIPMsg(ringback);
    FireTimers("app_phoneui");
    EXPECT_THAT(Told(), ElementsAre("hang up "));
    FireTimers("app_phoneui");
    // The off code was emptied above, but *73 is still sent, because it belongs to the on code
    // that the server received.
    EXPECT_TRUE(sender.SendOffCode(0, codes));
    EXPECT_THAT(Told(), ElementsAre("invite sip:*73@pbx"));
    codes.SetSendFlag(true);
    // The number is cleaned before it is appended: "+49 (0)30 12" becomes +493012.
    EXPECT_TRUE(sender.SendForwardOnCode(0, codes, "+49 (0)30 12"));
    EXPECT_THAT(Told(), ElementsAre("invite sip:*72+493012@pbx"));
}

TEST_F(Remote, A_feature_code_is_hung_up_even_if_the_SIP_client_never_reports_on_it)
{
    const CMessageHandlers timers{{TM_TIMER, TM_TIMER, ToMember<&CFeatureCode::OnTimer>}};
    CFeatureCode& sender = *CFeatureCode::GetInstance();
    ASSERT_TRUE(sender.SendCodeToServer(0, "*78"));
    // Drops the line about the outgoing call. No report follows, so the timer that was set when
    // sending must end the call by itself.
    Told();
    FireTimers("app_phoneui");
    EXPECT_THAT(Told(), Contains("hang up "));
    EXPECT_FALSE(sender.IsSending());
}

TEST_F(Remote, DND_and_forwarding_are_synchronised_with_the_server)
{
    configParser_SetConfigInt("BroadsoftFeatureKeySync", 1);
    const ForwardType kind = FORWARD_NO_ANSWER;
    // The same request fails before the subscription is confirmed and succeeds after it.
    EXPECT_FALSE(CommonUnits_SyncToServer(FEATURE_SYNC_FORWARD, 0, &kind));        // not subscribed yet
    GuiThread::Hear(PHONE_MSG_FEATURE_KEY_SUBSCRIBE_RESULT, 0, 1);
    EXPECT_TRUE(CommonUnits_SyncToServer(FEATURE_SYNC_FORWARD, 0, &kind));
    EXPECT_THAT(Told(), ElementsAre(R"(feature sync <?xml version="1.0" encoding="ISO-8859-1"?><SetForwarding )"
                                    R"(xmlns="http://www.ecma-international.org/standards/ecma-323/csta/ed3">)"
                                    "<forwardingType>forwardNoAns</forwardingType>"
                                    "<activateForward>true</activateForward><forwardDN>+493012</forwardDN>"
                                    "<ringCount>3</ringCount></SetForwarding>"));

    // "True" is accepted in spite of its capital, but "yes" is not. A busy rule without a ring
    // count gets 5. Switching off without a target keeps the number of the rule above and passes
    // -1 for the rings. A report that breaks off, or switches on without a target, changes
    // nothing.
    const struct { const char* report; std::vector<std::string> told; } reports[] = {
        {"<DoNotDisturbEvent><doNotDisturbOn>True</doNotDisturbOn></DoNotDisturbEvent>", {"dnd 01"}},
        {"<DoNotDisturbEvent><doNotDisturbOn>yes</doNotDisturbOn></DoNotDisturbEvent>", {}},
        {"<ForwardingEvent><forwardStatus>true</forwardStatus><forwardingType>forwardBusy</forwardingType>"
         "<forwardTo>300</forwardTo></ForwardingEvent>", {"forward 2 1 300 5"}},
        {"<ForwardingEvent><forwardStatus>true</forwardStatus><forwardingType>forwardBusy</forwardingType>"
         "</ForwardingEvent>", {}},             // without a target
        {"<ForwardingEvent><forwardStatus>false</forwardStatus><forwardingType>forwardNoAns</forwardingType>"
         "<forwardTo/></ForwardingEvent>", {"forward 4 0 +49 (0)30 12 -1"}},    // keeps number and rings
        {"<DoNotDisturbEvent><doNotDisturbOn>true", {}},
    };
    for (const auto& [report, told] : reports) {
        GuiThread::Hear(PHONE_MSG_FEATURE_KEY_STATUS_UPDATE, 0, 0, report);        // without a NUL
        EXPECT_EQ(Told(), told) << report;
    }
}

TEST_F(Remote, A_remote_command_needs_the_users_consent_and_leaves_the_allowed_addresses_alone)
{
    configParser_SetConfigString("AURILimitIP", "");
    // The size 9 covers the eight characters of "number=1" and the closing NUL.
    msgObject command(PHONE_MSG_ACTION_URI, 0, 0, 9, "number=1");
    static int obeyed;
    // Counts a command only if its text has arrived unchanged, which shows that the text was kept
    // until the user agreed.
    const CMessageHandlers commands{{PHONE_MSG_ACTION_URI, PHONE_MSG_ACTION_URI,
                                     [](msgObject& msg) { return obeyed += textOf(msg) == "number=1"; }}};
    // During a call the user is not asked at all: the command is rejected at once with 403.
    g_calls.exist = true;
    EXPECT_FALSE(accessCtr_Process(&command));
    EXPECT_EQ(command.lResult, 403) << "the request is rejected";
    EXPECT_FALSE(accessCtr_NeedRequest());
    // Without a call, but away from the idle screen, the command is held back. The phone returns
    // to idle first and then asks the question.
    g_calls.exist = g_idle = false;
    EXPECT_FALSE(accessCtr_Process(&command));
    EXPECT_TRUE(accessCtr_NeedRequest());
    accessCtr_ClearDelayNotifyFlag();           // the question is on the screen
    // The consent carries out the waiting command once. Later commands pass without a question,
    // while the setting with the allowed addresses is not touched.
    accessCtr_SetPermissions(true);
    EXPECT_THAT(Told(), ElementsAre("to idle", "question"));
    EXPECT_EQ(obeyed, 1);
    EXPECT_TRUE(accessCtr_Process(&command));
    EXPECT_EQ(configParser_GetConfigString("AURILimitIP"), "");
}

TEST(Secrets, Text_of_more_than_eight_characters_is_hashed_completely_with_the_stored_salt)
{
    const std::string secret = CommonUnits_EncryptedText("123456789", nullptr);
    // Eight characters give a block of 13, two of them salt, so nine characters need two blocks,
    // which makes 26. Both blocks start with the same salt.
    EXPECT_EQ(secret.size(), 26u);
    EXPECT_EQ(secret.substr(0, 2), secret.substr(13, 2));
    EXPECT_EQ(CommonUnits_EncryptedText("123456789", secret.c_str()), secret);
    // The texts differ only in the ninth character. A hash of the first eight alone would be
    // equal.
    EXPECT_NE(CommonUnits_EncryptedText("123456780", secret.c_str()), secret);
    // Characters that cannot be a salt give an empty result instead of a hash.
    EXPECT_EQ(CommonUnits_EncryptedText("1", "!!"), "");
}

TEST(Secrets, A_PIN_unlocks_the_phone_in_every_format_that_was_ever_stored)
{
    const std::string pin = "1234567890";
    // The second format covers only 12345678 of the ten digits, yet the full PIN must still match.
    // The short PIN 1234 must fail in all three.
    for (const std::string& stored : {filePassword::GetEncryptedText(pin.c_str()),
                                      filePassword::GetEncryptedText(pin.c_str(), "ab"),       // of its first 8 digits
                                      CommonUnits_EncryptedText(pin.c_str(), nullptr)}) {
        configParser_SetConfigString("UnlockPIN", stored);
        EXPECT_TRUE(CommonUnits_IsPinRight(pin)) << stored;
        EXPECT_FALSE(CommonUnits_IsPinRight("1234")) << stored;
    }
    // An empty PIN must not unlock the phone when none is stored.
    configParser_SetConfigString("UnlockPIN", "");
    EXPECT_FALSE(CommonUnits_IsPinRight(""));
}
