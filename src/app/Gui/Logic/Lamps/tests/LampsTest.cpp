#include <gtest/gtest.h>
#include <cstring>
#include <vector>
#include "DeviceLib.h"
#include "EventCenter.h"
#include "GuiThread.h"
#include "configParser.h"
#include "etlFile.h"
#include "lamps.h"
#include "messages.h"

using namespace ledlamp;

static std::vector<int> g_words;                // what reached the device

int dev_set_led_status(int word)
{
    g_words.push_back(word);
    return 0;
}

constexpr int kPower = 1 << 0, kMute = 1 << 1;

// Uses the lamp file that phones are delivered with.
class Lamps : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        static GuiThread gui;
        ledlamp_PostEvent(LAMP_ABNORMALNETWORK, true);          // as a phone starts without a network
        ledlamp_Init();
    }

    // Waits for the next write and returns its LED word.
    static int Shown()
    {
        g_words.clear();
        while (g_words.empty())
            EtlMsgHandler_GuiThread()->ProcessOne(2000);
        return g_words.back();
    }
};

TEST_F(Lamps, A_lamp_shows_its_event_of_highest_priority)
{
    ledlamp_PostEvent(LAMP_MUTE, true);
    EXPECT_EQ(Shown(), kPower | kMute);         // one write for all that changed since the start
    EXPECT_EQ(g_words.size(), 1u);

    ledlamp_PostEvent(LAMP_ABNORMALNETWORK, true);      // flashes the power lamp, whose own event has a lower priority
    EXPECT_EQ(Shown(), kPower | kMute);
    EXPECT_EQ(Shown(), kMute);
    EXPECT_EQ(Shown(), kPower | kMute);
    ledlamp_PostEvent(LAMP_ABNORMALNETWORK, false);
    EXPECT_EQ(Shown(), kPower | kMute);
    ledlamp_PostEvent(LAMP_MUTE, false);
    EXPECT_EQ(Shown(), kPower);
}

TEST_F(Lamps, Rapidly_changing_events_do_not_prevent_lamp_updates)
{
    g_words.clear();
    for (int i = 0; i < 100 && g_words.empty(); ++i) {
        ledlamp_PostEvent(LAMP_MUTE, i % 2 == 0);
        EtlMsgHandler_GuiThread()->ProcessOne(30);
    }
    EXPECT_FALSE(g_words.empty());
    ledlamp_PostEvent(LAMP_MUTE, false);
    EXPECT_EQ(Shown(), kPower);
}

TEST_F(Lamps, Invalid_lamp_events_are_ignored)
{
    EXPECT_EQ(ledlamp_PostEvent(LAMP_EVENTTYPE(-1), true), 0);
    EXPECT_EQ(ledlamp_PostCustomEvent(3, 0, 500), 0);
    EXPECT_EQ(ledlamp_PostTurnOnDsskeyEvent(10, 0, 0, true, false), 0);     // its event would be LAMP_SPEAKER
    ledlamp_PostEvent(LAMP_VOICEMAIL, true);                                // no entry in the file
    ledlamp_PostCustomEvent(40, 0, 0);                                      // no such lamp
    ledlamp_PostCustomEvent(3, 0, 0);
    EXPECT_EQ(Shown(), kPower | 1 << 3);
    ledlamp_PostCustomEvent(3, -1, -1);
    EXPECT_EQ(Shown(), kPower);
}

TEST_F(Lamps, The_power_lamp_follows_its_setting)
{
    msgObject change(BROAD_MSG_CONFIG_CHANGE, ST_CALLWAITING, 0), other(BROAD_MSG_CONFIG_CHANGE, ST_DND, 0);
    configParser_SetConfigInt("ClosePowerLight", 1);
    EXPECT_EQ(ledlamp_callback(other), 0);
    EXPECT_EQ(ledlamp_callback(change), 1);
    EXPECT_EQ(Shown(), 0);
    configParser_SetConfigInt("ClosePowerLight", 0);
    EXPECT_EQ(ledlamp_callback(change), 1);
    EXPECT_EQ(Shown(), kPower);
}

// Other models have a red and a green lamp at each key.
TEST_F(Lamps, The_two_lamps_of_a_key_flash_in_sync)
{
    constexpr char kFile[] = R"(<lamps>
        <event eventname="DsskeyGreen1" priority="1" LampID="10"/>
        <event eventname="DsskeyRed1" priority="1" LampID="11"/>
        <event eventname="InCall" priority="2" lightTime="0" darkTime="0" LampID="10"/>
        <event eventname="InCall" priority="2" lightTime="0" darkTime="0" LampID="12"/>
    </lamps>)";
    constexpr int kGreen = 1 << 10, kRed = 1 << 11;
    etlWriteBinFile("/tmp/keys.xml", kFile, strlen(kFile));
    CEventCenter keys;
    keys.Init("/tmp/keys.xml");
    ledlamp_PostEvent(LAMP_POWERON, true);      // Init has turned it off

    keys.PostDsskeyEvent(0, 50, 50, true, true);
    EXPECT_EQ(Shown(), kPower);                 // both in one write
    EXPECT_EQ(Shown(), kPower | kGreen | kRed);
    keys.PostDsskeyEvent(0, -1, -1, true, true);
    EXPECT_EQ(Shown(), kPower);
    keys.PostEvent(LAMP_INCALL, true);
    EXPECT_EQ(Shown(), kPower | kGreen);        // the lamp keeps its own LED, but no event of the key
    keys.PostEvent(LAMP_INCALL, false);
    EXPECT_EQ(Shown(), kPower);
}
