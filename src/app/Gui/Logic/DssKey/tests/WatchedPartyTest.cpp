/*
 * Checks keys that watch another party: the lamp for each reported status, the number and call
 * type a press would use, emergency detection, and names looked up by number. Most tests load one
 * key, pass it a status directly and read the result. The last one goes through the manager with
 * whole reports and the manual clock, to check when states become visible.
 */
#include "AccountManager.h"
#include "DssKeyBLF.h"
#include "KeyTest.h"
#include "configParser.h"
#include "messages.h"

TEST_F(KeyTest, The_lamp_shows_the_state_of_the_monitored_party)
{
    // One key goes through all cases in order, so each lamp also has to replace the one before it.
    // The low bits alone do not decide: 1 and 0x81 both give "red flash 4", but 0x41 gives "green
    // flash 2".
    const struct {
        uint8_t status;
        const char* lamp;
    } cases[] = {{0, "green"},    {1, "red flash 4"},  {2, "red"},        {3, ""},           {0x41, "green flash 2"},
                 {0x42, "green"}, {0x20, ""},          {19, "red flash 1"}, {20, "red"},     {21, "red flash 1"},
                 {0x81, "red flash 4"}};
    LoadKeys({"16|0|301"});
    for (const auto& [status, lamp] : cases) {
        Key(0)->UpdateRemoteStatus(status);
        // Converted to int because a uint8_t would be printed as a character.
        EXPECT_EQ(lamps[0], lamp) << int(status);
    }
}

TEST_F(KeyTest, An_intercom_key_shows_the_partys_state_only_if_it_subscribes_to_it)
{
    // Loaded before the settings are written, so the key has to take notice of them without being
    // loaded again.
    LoadKeys({"14|0|301"});
    Set("IntercomLedEnable", "1");
    for (const bool watches : {true, false}) {
        Set("SubscribeIntercom", watches ? "1" : "0");
        Key(0)->UpdateRemoteStatus(CN_BLF_STATUS_RINGING);
        EXPECT_EQ(lamps[0], watches ? "red flash 4" : "green");
        Key(0)->UpdateRemoteStatus(CN_BLF_STATUS_IDLE);
        EXPECT_EQ(lamps[0], "green");
    }
}

// A press calls the party, or picks up the call that rings there.
TEST_F(KeyTest, A_press_dials_or_picks_up_depending_on_the_partys_state)
{
    const struct {
        const char* key;
        uint8_t status;
        const char* number;
        TALK_CALLOUT_TYPE type;
        // Expected m_iBLFIndex. Only the 0x81 cases have one, and they dial the plain number with
        // no pick-up code in front.
        int dialog;
    } cases[] = {
        {"16|0|301||*8", 0, "301", CALLOUT_NORMAL, -1},      {"16|0|301||*8", 1, "*8301", CALLOUT_PICKUP, -1},
        {"16|0|301", 1, "**301", CALLOUT_PICKUP, -1},        {"16|0|301||*8", 0x41, "301", CALLOUT_NORMAL, -1},
        {"16|1|301||*8", 0x81, "301", CALLOUT_NORMAL, 0},    {"39|0", 1, "*7301", CALLOUT_PICKUP, -1},
        {"39|0", 2, "*9301", CALLOUT_NORMAL, -1},            {"39|0", 0, "301", CALLOUT_NORMAL, -1},
        {"39|1", 1, "*6301", CALLOUT_PICKUP, -1},            {"16|-1|301||*8", 0x81, "301", CALLOUT_NORMAL, 0},
        {"16|0|sip:301@pbx", 1, "**301@pbx", CALLOUT_PICKUP, -1},
    };
    // Used when a key has no code of its own: "16|0|301" gives **301, while the extension *8 gives
    // *8301. For a full address the code goes before the user part and "sip:" is dropped, as in
    // **301@pbx.
    Set("DPickupCode", "**");
    for (const int account : {0, 1})
        Set(configParser_GetAccountConfigName("AccountDialogPickup", account), "1");
    // Keys of type 39 take their codes from their account: while the party rings, account 0 dials
    // *7301 and account 1 *6301. With status 2, the barge-in code gives *9301.
    Set(configParser_GetAccountConfigName("AccountBLFListCode", 0), "*7");
    Set(configParser_GetAccountConfigName("AccountBLFListCode", 1), "*6");
    Set(configParser_GetAccountConfigName("AccountBLFListBargeInCode", 0), "*9");
    for (const auto& [record, status, number, type, dialog] : cases) {
        // Empties the key between cases. The first two use the same record, and the second should
        // not start with the status of the first.
        LoadKeys({"0"});
        LoadKeys({record});
        auto* key = dynamic_cast<CDssKeyBLFBase*>(Key(0));
        // Records of type 39 carry no number here, so the party is filled in by hand.
        if (auto* member = dynamic_cast<CDssKeyBLFList*>(key))
            member->SetValue("301");
        key->UpdateRemoteStatus(status);
        EXPECT_EQ(key->GetCallOutNumber(), number) << record << ' ' << int(status);
        EXPECT_EQ(key->GetCallOutParam().m_eCallOutType, type) << record << ' ' << int(status);
        EXPECT_EQ(key->GetCallOutParam().m_iBLFIndex, dialog) << record << ' ' << int(status);
    }
}

// Otherwise the press guard would ignore the key for a moment.
TEST_F(KeyTest, The_reported_key_action_changes_when_the_party_rings_but_not_when_it_talks)
{
    LoadKeys({"16|0|301||*8"});
    const auto pressAfter = [&](uint8_t status) {
        Key(0)->UpdateRemoteStatus(status);
        return Key(0)->GetDataForUI().strPress;
    };
    const std::string calls = pressAfter(CN_BLF_STATUS_IDLE);
    EXPECT_EQ(pressAfter(CN_BLF_STATUS_TALKING), calls);
    EXPECT_NE(pressAfter(CN_BLF_STATUS_RINGING), calls);
}

TEST_F(KeyTest, A_key_is_an_emergency_key_only_if_a_press_would_reach_the_emergency_service)
{
    const struct {
        const char* record;
        uint8_t status;
        bool calls;
    } cases[] = {
        {"13|0|112", 0, true}, {"16|1|112", 0, true}, {"16|1|112", 0x81, false},        // picks up the party's call
        {"14|0|110", 0, false}, {"14|0|112||*80", 0, true}, {"15|0", 0, false},
    };
    Set("IntercomLedEnable", "1");
    Set(configParser_GetAccountConfigName("AccountDialogPickup", 1), "1");
    Set(configParser_GetAccountConfigName("AccountBLAType", 0), "2");
    Set(configParser_GetAccountConfigName("AccountBLANumber", 0), "112");
    for (const auto& [record, status, calls] : cases) {
        LoadKeys({"0"});
        LoadKeys({record});
        // Null for the number and line keys, which get no status.
        if (auto* party = dynamic_cast<CDssKeyBLFBase*>(Key(0)))
            party->UpdateRemoteStatus(status);
        EXPECT_EQ(dynamic_cast<CDssKeyBindSession*>(Key(0))->IsEmergencyKey(), calls) << record << ' ' << int(status);
    }
}

TEST_F(KeyTest, A_partys_name_comes_from_the_label_of_its_key)
{
    CAccountManager::GetInstance()->GetAccountByAccountId(0)->SetServerName("pbx");
    // Number 301 occurs four times. The labels of types 10 and 3 are passed over, the third key
    // has no label, and "30-1" matches because the dash is ignored. Number 304 matches because its
    // host is the server of account 0, whereas 303 is on another host.
    LoadKeys({"10|0|301|Park 1", "3|0|301|To Anna", "16|0|301", "13|0|30-1|Anna", "16|0|302|Ben",
              "16|0|sip:303@elsewhere|Eve", "16|0|sip:304@pbx|Carl"});
    EXPECT_EQ(keys.GetNameOfParty("301"), "Anna");
    EXPECT_EQ(keys.GetNameOfParty("303"), "");
    EXPECT_EQ(keys.GetNameOfParty("304"), "Carl");
}

TEST_F(KeyTest, Party_states_are_shown_once_reports_settle_or_after_one_second)
{
    WriteKeys("linekey.xml", {"16|0|301"});
    // The second key of the first module, which has flat number 31.
    WriteKeys("expkey0.xml", {"0", "16|0|302"});
    keys.InitModuleKeys();
    keys.SetEXPModules(DMT_KMX3_MODULE, 1);
    uint8_t states[270] = {CN_BLF_STATUS_TALKING};
    states[31] = CN_BLF_STATUS_RINGING;
    // A new report every 250 ms keeps the states from settling. After 250, 500 and 750 ms the lamp
    // is still dark; the fourth pass reaches 1000 ms, and the state is shown although reports kept
    // coming.
    for (int i = 0; i < 4; ++i) {
        msgObject report(PHONE_MSG_BLF_STATUS_UPDATE, 0, 0, sizeof states, states);
        keys.ProcessRemoteStatus(report);
        Pass(250);
        EXPECT_EQ(lamps[0], i < 3 ? "" : "red") << "shown one second after the first report at the latest";
    }
    EXPECT_EQ(lamps[31], "red flash 4");

    msgObject cutOff(PHONE_MSG_BLF_STATUS_UPDATE, 0, 0, 1, "\0");
    keys.ProcessRemoteStatus(cutOff);
    // No time passes after the short report, so it is the loss of the cable that darkens both
    // lamps.
    keys.SetCableConnected(false);
    EXPECT_EQ(lamps[0] + lamps[31], "");
}
