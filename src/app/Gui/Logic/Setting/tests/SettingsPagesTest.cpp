#include <gmock/gmock.h>
#include <fstream>
#include <utility>
#include <vector>
#include "AccountController.h"
#include "AccountManager.h"
#include "AlertRings.h"
#include "AnonymousCallController.h"
#include "DateAndTimeController.h"
#include "DssKeyController.h"
#include "FeatureCode.h"
#include "ForwardControllers.h"
#include "GuiThread.h"
#include "LineServers.h"
#include "NetworkController.h"
#include "SecurityControllers.h"
#include "SoundController.h"
#include "VideoControllers.h"
#include "VoiceMailController.h"
#include "audiopath.h"
#include "awaymode.h"
#include "callcore.h"
#include "configParser.h"
#include "filePassword.h"
#include "keypanel.h"
#include "messages.h"
#include "phonekit.h"

using namespace NS_SETTING;
using testing::ElementsAre;

// Receives the notices of changed settings, as other programs do: "3,1" is ST_ACCOUNT with 1.
class OtherProgram {
public:
    ~OtherProgram() { uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(m_thread); }
    std::vector<std::string> Heard()
    {
        msgSendMsgToThread(m_thread->GetTaskId(), 1, 0, 0);    // returns once all earlier messages are handled
        return std::exchange(s_vHeard, {});
    }

private:
    static int OnMessage(msgObject& msg)
    {
        if (msg.id == BROAD_MSG_CONFIG_CHANGE)
            s_vHeard.push_back(std::to_string(msg.wParam) + "," + std::to_string(msg.lParam));
        return 1;
    }
    inline static std::vector<std::string> s_vHeard;
    chThreadLocal* const m_thread = msgLaunchCallbackWorkThread("listener", OnMessage);
};

static int g_heard = 0;                         // notices to phoneui that the settings of an account have changed

static int OnConfigChange(msgObject& msg)
{
    g_heard += msg.wParam == ST_ACCOUNT;
    return 0;
}

static LINE_STATE g_lineState = LINE_UNREGISTERED;
int acc_GetState(int) { return g_lineState; }

static std::vector<std::string> g_dialled;      // feature codes
bool CFeatureCode::SendCodeToServer(int, const std::string& code)
{
    if (g_lineState == LINE_REGISTERED)
        g_dialled.push_back(code);
    return g_lineState == LINE_REGISTERED;
}

static std::vector<std::string> g_called;       // "*91 on 1"
bool talkLogic_CallOut(const std::string& number, const std::string&, int account, const CallOut_Param*)
{
    g_called.push_back(number + " on " + std::to_string(account));
    return true;
}

static bool g_hasCall = false;
bool talkLogic_SessionExist(bool) { return g_hasCall; }
static int g_mailTones = 0;
void voice_PlayTone(TONE_TYPE tone, int, CHANNEL_MODE, int) { g_mailTones += tone == TONE_VOICEMAIL; }

class SettingsPages : public testing::Test {
protected:
    SettingsPages()
    {
        LayFiles();
        configParser_Init();
    }
    const GuiThread m_gui;
};

TEST_F(SettingsPages, A_page_stores_its_changes_and_notifies_the_other_programs)
{
    OtherProgram other;
    const CMessageHandlers phone{{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnConfigChange}};
    AccountDetailData account;
    CAccountController& accounts = *CAccountController::GetInstance();
    ASSERT_TRUE(accounts.GetAccountByClickAction(&account, "account_1"));
    account.userName += "x";
    accounts.SetAccountByClickAction("account_1", account);
    EXPECT_EQ(configParser_GetConfigString("AccountUserName#1"), account.userName);
    EXPECT_THAT(other.Heard(), ElementsAre(std::to_string(ST_ACCOUNT) + ",1"));
    GuiThread::Drain();
    EXPECT_EQ(g_heard, 1);                      // only one, since each notice registers the line again
    CDndController::GetInstance()->SetDndData({true, "", ""}, -1);
    EXPECT_THAT(other.Heard(), ElementsAre(std::to_string(ST_DND) + ",0"));
    CCallForwardController::GetInstance()->SetForwardDataByType(FORWARD_BUSY, {true, "204", "", "", -1}, -1);
    EXPECT_THAT(other.Heard(), ElementsAre(std::to_string(ST_FORWARD) + ",0"));
    DssKeyData key;
    CDssKeyController::GetInstance()->SetType(&key, DSSKEY_DND);
    CDssKeyController::GetInstance()->SetDssKeyDataById(key, 3, DMT_LINEKEY_MODULE, -1);
    EXPECT_THAT(other.Heard(), ElementsAre(std::to_string(ST_DSSKEY_CHANGED) + ",3"));
}

TEST_F(SettingsPages, Each_entry_of_a_page_is_stored_in_its_own_setting)
{
    NetworkVlanData vlan;
    vlan.wanVid = 30;
    vlan.pcVid = 40;
    VideoLineData video{2, 1, 3, 4, true};
    for (int i = 0; i < 2; ++i) {               // the second time with the values that were read back
        CNetworkController::GetInstance()->SetVlanData(vlan);
        CNetworkController::GetInstance()->GetVlanData(&vlan);
        CVideoController::GetInstance()->SetVideoData(1, video);
        CVideoController::GetInstance()->GetVideoData(&video, 1);
    }
    CDateAndTimeController::GetInstance()->SetCurrentTimeZone("-8 United States(Los Angeles)");
    CPhoneLockController::GetInstance()->SetPhoneLockData({2});
    CVoiceMailController::GetInstance()->SetConfigList({{""}, {"*91"}});
    const std::pair<const char*, const char*> stored[] = {
        {"VlanWanVid", "30"},
        {"VlanPcVid", "40"},
        {"CurrentTimeZoneTime", "-8"},
        {"CurrentTimeZoneZone", "United States(Los Angeles)"},
        {"PhoneLock", "2"},
        {"AccountVoiceMailNumber#0", ""},
        {"AccountVoiceMailNumber#1", "*91"},
        {"AccountCallMode#1", "2"},
        {"AccountVideoFormat#1", "1"},
        {"AccountBandwidth#1", "3"},
        {"AccountFrameRate#1", "4"},
        {"AccountActiveCamera#1", "1"},
    };
    for (const auto& [key, value] : stored)
        EXPECT_EQ(configParser_GetConfigString(key), value) << key;
}

TEST_F(SettingsPages, The_message_key_calls_the_voice_mail_of_the_default_line)
{
    CVoiceMailController::GetInstance()->SetConfigList({{"*90"}, {"*91"}});
    CAccountManager::GetInstance()->GetAccountByAccountId(1)->SetAccountState(LINE_DEFAULT);
    CVoiceMailController::GetInstance()->OnMsgKeyPress();
    EXPECT_THAT(g_called, ElementsAre("*91 on 1"));
}

TEST_F(SettingsPages, The_delayed_voice_mail_tone_is_not_played_into_a_call)
{
    static int timers;
    const CMessageHandlers clock{{TM_TIMER, TM_TIMER, [](msgObject&) { ++timers; return 0; }}};
    CVoiceMailController::GetInstance();
    CAccountManager::GetInstance()->GetAccountByAccountId(0)->SetUnReadVoiceMailCount(1);
    GuiThread::Hear(ACCOUNT_VOICEMAIL_CHANGED, 1);
    g_hasCall = true;
    ASSERT_TRUE(GuiThread::Until([] { return timers > 0; }));
    EXPECT_EQ(g_mailTones, 0);
    g_hasCall = false;
    GuiThread::Hear(ACCOUNT_VOICEMAIL_CHANGED, 1);
    EXPECT_EQ(g_mailTones, 1) << "only the first tone is delayed";
}

TEST_F(SettingsPages, Anonymous_call_codes_are_sent_once_per_change_and_after_each_outage)
{
    CAnonymousCallController& page = *CAnonymousCallController::GetInstance();
    const auto registers = [] {
        for (const LINE_STATE state : {LINE_REGISTERING, LINE_REGISTERED}) {
            g_lineState = state;
            for (int i = 0; i < 2; ++i)         // notices come late and in pairs
                GuiThread::Hear(ACCOUNT_STATUS_CHANGED, 0, LINE_REGISTERING);
        }
        return std::exchange(g_dialled, {});
    };
    AnonymousCallData data;
    data.anonymousOn = data.sendAnonymousOnCode = true;
    data.anonymousCodes = {"*31", "*32"};
    data.rejectionCodes = {"*41", "*42"};
    page.SetAnonymousCallDataByLineId(0, data);
    EXPECT_THAT(registers(), ElementsAre("*31", "*42")) << "its line was down";
    page.SetAnonymousCallDataByLineId(0, data);
    EXPECT_THAT(registers(), ElementsAre("*31", "*42")) << "at once, and not again";
    EXPECT_THAT(registers(), ElementsAre("*31", "*42")) << "after an outage";
}

TEST_F(SettingsPages, A_new_server_host_keeps_the_port_and_transport_of_the_old_one)
{
    const auto set = [](const char* key, const char* value) {
        configParser_SetConfigString(configParser_GetAccountConfigName(key, 1), value);
    };
    set("AccountSIPServerHost", "pbx");
    set("AccountSIPServerPort", "5062");
    set("AccountTransport", "2");
    AccountDetailData account;
    CAccountController& accounts = *CAccountController::GetInstance();
    accounts.GetAccountByClickAction(&account, "account_1");
    EXPECT_EQ(account.sipServer1, "pbx");
    account.sipServer1 = "branch";
    accounts.SetAccountByClickAction("account_1", account);
    const LineServer server = ServersOf(1).Main();
    EXPECT_EQ(server.host + ":" + server.port, "branch:5062");
    EXPECT_TRUE(server.IsEncrypted());
}

TEST_F(SettingsPages, Changing_a_password_needs_the_old_one)
{
    CSetPasswordController& page = *CSetPasswordController::GetInstance();
    EXPECT_FALSE(page.SetPassword("admin", {"wrong", "new"}));
    EXPECT_TRUE(page.SetPassword("admin", {"admin", "new"}));
    EXPECT_TRUE(page.SetPassword("admin", {"new", "admin"}));
}

TEST_F(SettingsPages, Settings_are_read_only_on_the_phone_only_if_the_administrator_has_locked_them)
{
    configParser_SetConfigString("AdvancedVarEnabled", "1");
    const CUserModeController levels;
    EXPECT_FALSE(levels.ISConfigReadOnly("BasicIpaddressMode")) << "as it is for web pages of a new phone";
    configParser_SetConfigString("BasicIpaddressMode", "02");
    EXPECT_TRUE(levels.ISConfigReadOnly("BasicIpaddressMode"));
    configParser_SetConfigString("AdvancedVarEnabled", "0");
}

TEST_F(SettingsPages, Passwords_from_an_older_version_still_work_after_the_login_name_changes)
{
    filePassword users;
    users.SetUserPassword("bob", "secret");
    users.SaveToFile();
    configParser_SetConfigString("UserNameUser", "bob");
    CSetPasswordController::GetInstance()->KeepPasswords();
    configParser_SetConfigString("UserNameUser", "rob");
    EXPECT_TRUE(CommonUnits_IsPasswordMatched("user", "secret"));
    configParser_SetConfigString("UserNameUser", "user");
}

TEST_F(SettingsPages, Deleting_a_ringtone_does_not_change_the_distinctive_ringtones)
{
    const std::string folder = CommonUnits_GetUserUploadRingFolder();
    for (const char* name : {"Aaa.wav", "Bbb.wav"}) {
        std::ofstream(folder + name) << "RIFF";
        CommonUnits_AddRing(folder + name);
    }
    configParser_SetConfigString("AlertInfo3Ringer", AlertRingValue("Config:Bbb.wav"));
    EXPECT_EQ(CSoundController::GetInstance()->RemoveStringByPath(folder + "Aaa.wav"), MEDIA_REMOVED);
    EXPECT_EQ(configParser_GetConfigString("AlertInfo3Ringer"), AlertRingValue("Config:Bbb.wav"));
}
