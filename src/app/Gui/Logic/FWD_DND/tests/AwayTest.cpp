#include <gmock/gmock.h>
#include <map>
#include <string>
#include <vector>
#include "ActionUR.h"
#include "AccountManager.h"
#include "DssKeyTypes.h"
#include "GuiThread.h"
#include "Menu.h"
#include "TalkScreenData.h"
#include "TalkUI.h"
#include "awaymode.h"
#include "configParser.h"
#include "etlIni.h"
#include "keypanel.h"
#include "messages.h"
#include "phonekit.h"

static std::vector<std::string> g_sent;         // "22:1:204": an event of account 1; "code 0 *72204"

bool ActionUR_SendUrlAndData(int event, const ActionUrlData& data)
{
    g_sent.push_back(std::to_string(event) + ":" + data.accountId + ":" + data.forwardTarget);
    return true;
}
bool CFeatureCode::SendCodeToServer(int account, const std::string& code)
{
    if (code.empty() || acc_GetState(account) != LINE_REGISTERED)
        return false;
    g_sent.push_back("code " + std::to_string(account) + " " + code);
    return true;
}

static bool g_lineWorks = true;                 // line 1
int acc_GetState(int account) { return account != 1 || g_lineWorks ? LINE_REGISTERED : LINE_FAILED; }

static std::map<int, bool> g_icons;             // by status item: shown
void CommonUnits_AddStatus(int item, const std::string&) { g_icons[item] = true; }
void CommonUnits_RemoveStatus(int item) { g_icons[item] = false; }

static bool g_forwardLamp, g_dndLamp;           // of the keys
void dsskey_UpdateFWDLight() { g_forwardLamp = fwd_IsForwardOn(-1, FORWARD_ANY); }
void dsskey_UpDataCustomFWDLight() { dsskey_UpdateFWDLight(); }
void dsskey_UpdateDNDLight() { g_dndLamp = dnd_IsDNDOn(-1); }

static std::string g_told;
void talkUI_UpdateErrorInfo(Error_Info& error) { g_told = error.strText; }

static std::vector<std::string> Sent() { return std::exchange(g_sent, {}); }
using Texts = std::vector<std::string>;

static void Set(const char* key, const char* value) { configParser_SetConfigString(key, value); }

static void Start()
{
    static GuiThread gui;
    configParser_Init();
    fwd_dnd_Init();
}

// Runs before all other tests, since it needs a phone that has just started.
TEST(AwayAtStart, A_line_that_registers_late_gets_only_codes_for_features_switched_since_the_start)
{
    const auto registers = [] {
        GuiThread::Hear(ACCOUNT_STATUS_CHANGED, 1, LINE_UNREGISTERED);
        g_lineWorks = true;
        for (const int before : {LINE_REGISTERING, LINE_REGISTERED})    // notices come late and in pairs
            GuiThread::Hear(ACCOUNT_STATUS_CHANGED, 1, before);
        g_lineWorks = false;
        return Sent();
    };
    g_lineWorks = false;
    configParser_Init();
    Set("AlwaysForwardOffCode", "*73");
    Set("DndOffCode", "*79");
    Start();
    dnd_On(1);
    dnd_Off(1);
    Sent();
    EXPECT_EQ(registers(), Texts{"code 1 *79"});
    EXPECT_EQ(registers(), Texts{});
    g_lineWorks = true;
}

class Away : public testing::Test {
protected:
    static void SetUpTestSuite() { Start(); }
    void SetUp() override
    {
        for (const char* key : {"ForwardForbidden", "DndForbidden"})
            Set(key, "1");
        Changed(ST_ADVANCED);                   // forgets what servers have reported
        for (const char* key :
             {"ForwardMode", "DndMode", "AlwaysForwardSwitch", "BusyForwardSwitch", "ForwardForbidden", "DndForbidden",
              "NoAnswerForwardSwitch", "DndStatus", "EnableAlwaysSetFWD", "ForwardInternationalEnable"})
            Set(key, "0");
        for (const char* key :
             {"AlwaysForwardTarget", "BusyForwardTarget", "NoAnswerForwardTarget", "AlwaysForwardOnCode",
              "AlwaysForwardOffCode", "DndOffCode"})
            Set(key, "");
        Set("ForwardInternationalNumber", "");
        for (int account = 0; account < 6; ++account)
            fwd_ResetSyncStatus(account);
        Changed(ST_ADVANCED);
        Changed(ST_FORWARD);
        Changed(ST_DND);
        Sent();
    }
    static void Changed(int area) { GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, area); }

    static std::string Target(int account, ForwardType type)
    {
        std::string target;
        return fwd_GetCallForwardTarget(account, type, target) ? target : "-";
    }
};

TEST_F(Away, Calls_are_forwarded_as_configured)
{
    Set("BusyForwardSwitch", "1");
    Set("BusyForwardTarget", "0049204");
    Set("AlwaysForwardSwitch", "1");            // has no target, so it stays off
    Changed(ST_FORWARD);
    EXPECT_EQ(Target(3, FORWARD_BUSY), "0049204");
    EXPECT_EQ(Target(3, FORWARD_ALWAYS), "-");
    Set("ForwardInternationalNumber", "00");
    Changed(ST_FORWARD);
    EXPECT_EQ(Target(3, FORWARD_BUSY), "-");
    Set("ForwardInternationalEnable", "1");
    Changed(ST_FORWARD);
    EXPECT_EQ(Target(3, FORWARD_BUSY), "0049204");
    Set("ForwardForbidden", "1");
    Changed(ST_ADVANCED);
    EXPECT_EQ(fwd_IsForwardOn(-1, FORWARD_ANY), 0);
    Set("ForwardForbidden", "0");
    Changed(ST_ADVANCED);
    EXPECT_EQ(Target(0, FORWARD_BUSY), "0049204");
}

TEST_F(Away, The_user_is_told_if_forwarding_or_DND_is_forbidden)
{
    const struct { const char* setting; bool (*check)(); const char* told; } kRows[] = {
        {"ForwardForbidden", fwd_CheckAllowed, "Call forwarding is not allowed."},
        {"DndForbidden", dnd_CheckAllowed, "Do not disturb is not allowed."}};
    for (const auto& row : kRows) {
        g_told.clear();
        EXPECT_TRUE(row.check());
        EXPECT_EQ(g_told, "");
        Set(row.setting, "1");
        Changed(ST_ADVANCED);
        EXPECT_FALSE(row.check());
        EXPECT_EQ(g_told, row.told);
    }
}

TEST_F(Away, The_phone_does_not_forward_what_the_server_already_forwards)
{
    Set("ForwardMode", "1");
    Changed(ST_FORWARD);
    Sent();
    EXPECT_EQ(fwd_SyncForwardData(2, FORWARD_BUSY, 1, "204", 0), 1);
    EXPECT_EQ(Sent(), Texts{"22:2:204"});
    EXPECT_EQ(Target(2, FORWARD_BUSY), "-");
    EXPECT_EQ(fwd_SyncForwardData(2, FORWARD_BUSY, 0, "204", 0), 1);
    EXPECT_EQ(Sent(), Texts{"23:2:204"});

    EXPECT_EQ(fwd_SetPhoneCfg("account=2&Forward_busy_enable=1&Forward_busy_target=%2B205&RIP=127.0.0.1"), 1);
    EXPECT_EQ(Target(2, FORWARD_BUSY), "+205"); // the phone forwards after a remote command
    EXPECT_EQ(fwd_SetPhoneCfg("account=2&Forward_busy_target%3D0900="), 1);
    EXPECT_EQ(Target(2, FORWARD_BUSY), "+205"); // parameter names are not unescaped
    EXPECT_EQ(Target(1, FORWARD_BUSY), "-");
    EXPECT_EQ(fwd_SetPhoneCfg("account=6&Forward_busy_enable=1"), 0);
    for (const char* seconds : {"20", "150", "-3"})             // the last one is invalid
        EXPECT_EQ(fwd_SetPhoneCfg((std::string("account=1&Forward_noanswer_ringtimes=") + seconds).c_str()), 1);
    ETL_StringHelper::chReferenceStringT<char> report;
    EXPECT_EQ(fwd_GetFwdInfo(report, 1), 1);
    EXPECT_NE(std::string(report).find("[Forward_noanswer]\nRingtimes=120\nState=Off\nTarget=\n"), std::string::npos);
    EXPECT_EQ(etlGetRegistryInt("/config/user/user.ini", "Account1", "Timeout", 0), 20);
}

TEST_F(Away, Switching_forwarding_sends_code_and_event_once_per_account)
{
    Set("AlwaysForwardTarget", "204");
    Set("AlwaysForwardOnCode", "*72");
    Changed(ST_FORWARD);
    Sent();
    Set("AlwaysForwardSwitch", "1");
    Changed(ST_FORWARD);
    const Texts sent = Sent();
    for (int account = 0; account < 6; ++account) {
        const std::string id = std::to_string(account);
        EXPECT_EQ(std::count(sent.begin(), sent.end(), "code " + id + " *72204"), 1) << id;
        EXPECT_EQ(std::count(sent.begin(), sent.end(), "20:" + id + ":204"), 1) << id;
    }
    EXPECT_EQ(sent.size(), 12u);
    EXPECT_EQ(fwd_OnProgrammableKeyPress(), 1); // off
    EXPECT_EQ(Target(0, FORWARD_ALWAYS), "-");
    EXPECT_EQ(fwd_OnDssKeyPress(DSSKEYINFO(), "305"), 1);       // switches the last active kind on again
    EXPECT_EQ(Target(0, FORWARD_ALWAYS), "204");
    EXPECT_EQ(configParser_GetConfigInt("AlwaysForwardSwitch"), 1);
}

TEST_F(Away, The_forward_key_uses_the_target_reported_by_the_default_lines_server)
{
    fwd_SyncForwardData(0, FORWARD_ALWAYS, 0, "204", 5);
    EXPECT_EQ(fwd_OnProgrammableKeyPress(), 1);
    EXPECT_EQ(fwd_GetFWDElemData(0, FORWARD_ALWAYS)->target, "204");
    EXPECT_TRUE(fwd_IsForwardOn(0, FORWARD_ALWAYS)) << "no page asks for a number";
}

TEST_F(Away, A_missed_feature_code_is_sent_when_the_line_registers)
{
    Set("AlwaysForwardTarget", "204");
    Set("AlwaysForwardOnCode", "*73");
    g_lineWorks = false;
    GuiThread::Hear(ACCOUNT_STATUS_CHANGED, 1, LINE_REGISTERED);
    Set("AlwaysForwardSwitch", "1");
    Changed(ST_FORWARD);
    g_lineWorks = true;
    Sent();
    for (int i = 0; i < 2; ++i)
        GuiThread::Hear(ACCOUNT_STATUS_CHANGED, 1, LINE_FAILED);
    EXPECT_EQ(Sent(), Texts{"code 1 *73204"});
}

TEST_F(Away, Status_icons_show_whether_DND_and_forwarding_are_on)
{
    Set("AlwaysForwardTarget", "204");
    for (const bool on : {true, false}) {
        if (on)
            dnd_OnAll();
        else
            dnd_OffAll();
        EXPECT_EQ(g_icons[STATUS_DND], on);
        Set("AlwaysForwardSwitch", on ? "1" : "0");
        Changed(ST_FORWARD);
        EXPECT_EQ(g_icons[STATUS_FORWARD], on);
    }
}

TEST_F(Away, Key_lamps_follow_DND_and_forwarding)
{
    Set("AlwaysForwardTarget", "204");
    Changed(ST_FORWARD);
    for (const bool on : {true, false}) {
        fwd_OnProgrammableKeyPress();
        EXPECT_EQ(g_forwardLamp, on);
        if (on)
            dnd_OnAll();
        else
            dnd_OffAll();
        EXPECT_EQ(g_dndLamp, on);
    }
}

TEST_F(Away, The_forwarding_icon_is_shown_only_if_calls_are_really_forwarded)
{
    Set("ForwardInternationalNumber", "00");
    const struct { const char *setting, *value; bool isShown; } kSteps[] = {
        {"AlwaysForwardTarget", "204", true},      {"ForwardForbidden", "1", false},
        {"ForwardForbidden", "0", true},           {"AlwaysForwardTarget", "", false},
        {"AlwaysForwardTarget", "0049204", false}, {"AlwaysForwardTarget", "5", true},
    };
    Set("AlwaysForwardSwitch", "1");
    for (const auto& [setting, value, isShown] : kSteps) {
        Set(setting, value);
        Changed(ST_ADVANCED);
        Changed(ST_FORWARD);
        EXPECT_EQ(g_icons[STATUS_FORWARD], isShown) << setting << value;
        EXPECT_EQ(Target(0, FORWARD_ALWAYS) != "-", isShown) << setting << value;
    }
}

TEST_F(Away, A_phone_wide_DND_switch_sends_an_event_for_every_line)
{
    for (const bool on : {true, false}) {
        if (on)
            dnd_On(2);
        else
            dnd_Off(2);
        EXPECT_EQ(Sent().size(), 6u);
    }
}

TEST_F(Away, A_servers_report_applies_only_to_its_own_line)
{
    const auto holds = [] {                     // for lines 0 and 1; f: forwarding is on, d: DND
        std::string text;
        for (const int account : {0, 1}) {
            text += fwd_IsForwardOn(account, FORWARD_ANY) ? 'f' : '-';
            text += dnd_IsDNDOn(account) ? 'd' : '-';
        }
        return text;
    };
    fwd_SyncForwardData(0, FORWARD_ALWAYS, 1, "204", 5);
    fwd_SyncForwardData(1, FORWARD_ALWAYS, 0, "205", 5);
    dnd_SyncDNDData(1, 1);
    EXPECT_EQ(Sent(), (Texts{"20:0:204", "18::"}));
    Set("AlwaysForwardTarget", "207");          // only stored, since forwarding is off
    Set("DndOffCode", "*79");
    Changed(ST_FORWARD);
    Changed(ST_DND);
    EXPECT_EQ(holds(), "f--d");
    EXPECT_EQ(Target(1, FORWARD_ALWAYS), "-");
    EXPECT_EQ(configParser_GetConfigInt("AlwaysForwardSwitch") + configParser_GetConfigInt("DndStatus"), 0);
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 1);    // somebody else has logged in to line 1
    EXPECT_EQ(holds(), "f---");
    EXPECT_EQ(fwd_OnProgrammableKeyPress(), 1); // switches forwarding off
    EXPECT_EQ(dnd_OnProgrammableKeyPress(), 1); // switches DND on for all lines
    EXPECT_EQ(holds(), "-d-d");

    for (int account = 0; account < 6; ++account) {
        fwd_SyncForwardData(account, FORWARD_ALWAYS, 1, "206", 5);
        dnd_SyncDNDData(account, 0);
    }
    EXPECT_EQ(holds(), "f-f-");
    EXPECT_EQ(configParser_GetConfigString("AlwaysForwardTarget"), "206") << "the phone takes over what all lines have";
    EXPECT_EQ(configParser_GetConfigInt("AlwaysForwardSwitch") - configParser_GetConfigInt("DndStatus"), 1);
}

TEST_F(Away, The_users_choice_overrides_a_different_report_of_the_server)
{
    Set("AlwaysForwardOffCode", "*73");
    Set("DndOffCode", "*79");
    Changed(ST_FORWARD);
    Changed(ST_DND);
    fwd_SyncForwardData(0, FORWARD_ALWAYS, 1, "204", 5);
    dnd_SyncDNDData(0, 1);
    Sent();
    fwd_ObeySettings(FORWARD_ALWAYS);           // both features are off in the settings
    dnd_ObeySettings();
    EXPECT_EQ(fwd_IsForwardOn(0, FORWARD_ANY) + dnd_IsDNDOn(0), 0);
    EXPECT_THAT(Sent(), testing::IsSupersetOf({"code 0 *73", "21:0:", "code 0 *79"}));
    EXPECT_FALSE(g_icons[STATUS_FORWARD] || g_icons[STATUS_DND]);
}

TEST_F(Away, Changing_one_forwarding_rule_leaves_the_servers_other_rules_alone)
{
    Set("AlwaysForwardOffCode", "*73");
    Changed(ST_FORWARD);
    fwd_SyncForwardData(0, FORWARD_ALWAYS, 1, "204", 5);
    Set("BusyForwardTarget", "300");
    Set("BusyForwardSwitch", "1");
    Sent();
    fwd_ObeySettings(FORWARD_BUSY);
    EXPECT_TRUE(fwd_IsForwardOn(0, FORWARD_ALWAYS) && fwd_IsForwardOn(0, FORWARD_BUSY));
    EXPECT_THAT(Sent(), testing::Not(testing::Contains("code 0 *73")));
}

TEST_F(Away, The_phone_requests_no_forwarding_to_a_forbidden_number)
{
    Set("AlwaysForwardTarget", "0049123");
    Set("AlwaysForwardOnCode", "*72");
    Set("AlwaysForwardOffCode", "*73");
    Set("AlwaysForwardSwitch", "1");
    Changed(ST_FORWARD);
    EXPECT_EQ(Sent().size(), 12u);
    Set("ForwardInternationalNumber", "00");
    Changed(ST_FORWARD);
    EXPECT_THAT(Sent(), testing::Contains("code 0 *73"));
    fwd_SyncForwardData(0, FORWARD_ALWAYS, 0, "204", 5);
    EXPECT_EQ(fwd_OnProgrammableKeyPress(), 0);
    EXPECT_EQ(Sent(), Texts{});
    fwd_SyncForwardData(0, FORWARD_ALWAYS, 1, "0049123", 5);
    Changed(ST_FORWARD);
    EXPECT_EQ(fwd_IsForwardOn(0, FORWARD_ALWAYS), 1) << "the server forwards the calls itself";
}

TEST_F(Away, A_server_that_reports_DND_rejects_the_calls_itself)
{
    for (const int on : {1, 0}) {
        dnd_SyncDNDData(2, on);
        EXPECT_EQ(dnd_IsDNDSync(2), on);
    }
}

TEST_F(Away, The_phone_forwards_and_rejects_calls_until_the_server_confirms)
{
    fwd_SyncForwardData(0, FORWARD_ALWAYS, 1, "888", 0);
    dnd_SyncDNDData(0, 1);
    EXPECT_EQ(Target(0, FORWARD_ALWAYS), "-");
    Set("AlwaysForwardTarget", "410");
    Set("AlwaysForwardSwitch", "1");
    Changed(ST_FORWARD);
    dnd_OffAll();
    dnd_OnAll();
    EXPECT_EQ(Target(0, FORWARD_ALWAYS), "410");
    EXPECT_EQ(dnd_IsDNDSync(0), 0);
    dnd_OffAll();
}

TEST_F(Away, A_lines_own_DND_and_forwarding_end_when_the_phone_wide_mode_is_set)
{
    const struct { const char *mode, *on, *offCode; uint32_t area; } kFeatures[] = {
        {"DndMode",     "DndStatus",           "DndOffCode",           ST_DND},
        {"ForwardMode", "AlwaysForwardSwitch", "AlwaysForwardOffCode", ST_FORWARD},
    };
    Set(AwaySettingOf(2, "AlwaysForwardTarget").c_str(), "204");
    for (const auto& [mode, on, offCode, area] : kFeatures) {
        Set(mode, "1");
        Set(AwaySettingOf(2, offCode).c_str(), "*79");
        Set(AwaySettingOf(2, on).c_str(), "1");
        Changed(area);
        Sent();
        Set(mode, "0");
        Changed(area);
        EXPECT_THAT(Sent(), testing::Contains("code 2 *79")) << mode;
        Set(AwaySettingOf(2, on).c_str(), "0");
    }
}

TEST_F(Away, DND_applies_to_the_phone_or_to_one_line_depending_on_the_mode)
{
    EXPECT_EQ(dnd_On(2), 1);
    EXPECT_EQ(dnd_On(2), 0);
    EXPECT_EQ(dnd_IsDNDOn(4), 1);
    EXPECT_EQ(configParser_GetConfigInt("DndStatus"), 1);
    EXPECT_EQ(dnd_OffAll(), 1);
    Set("DndMode", "1");
    Changed(ST_DND);
    EXPECT_EQ(dnd_On(2), 1);
    EXPECT_EQ(dnd_IsDNDOn(2), 1);
    EXPECT_EQ(dnd_IsDNDOn(4), 0);
    EXPECT_EQ(etlGetRegistryInt("/config/user/user.ini", "DNDAccount2", "DND", 0), 1);     // a new section
    EXPECT_EQ(dnd_OffAll(), 1);
}
