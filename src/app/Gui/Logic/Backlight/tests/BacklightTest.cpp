/*
 * Checks the backlight by the levels that reach the device: the device call, the module count and
 * the module type are replaced by versions in this file. The fixture's tests go through the
 * functions of screenglow.h, with messages processed by a GUI thread of their own. Since
 * backlight_Init already applies the reset event, their expected lists begin with its 80. The last
 * test needs only the parser.
 */
#include <gtest/gtest.h>
#include <string>
#include <vector>
#include "BackLightEventParse.h"
#include "DeviceLib.h"
#include "EXPHelper.h"
#include "GuiThread.h"
#include "configParser.h"
#include "keypanel.h"
#include "messages.h"
#include "screenglow.h"

static std::vector<int> g_levels;               // percent, as they reached the device

int dev_set_backlight_level(int percent)
{
    g_levels.push_back(percent);
    return 0;
}

static int g_modules = 0;
int dsskey_GetEXPNum() { return g_modules; }
CEXPHelper* GetEXPHelperInstance()
{
    static CEXPHelper helper;
    return &helper;
}
DSSKEY_MODULE_TYPE CEXPHelper::GetCurrentEXPType() { return KMX3; }

// Uses the backlight file that phones are delivered with.
class Backlight : public testing::Test {
protected:
    void SetUp() override
    {
        // The configuration must be set before backlight_Init, which reads the active level and
        // the time at once.
        configParser_SetConfigInt("ActiveLevel", 8);
        configParser_SetConfigInt("InactiveLevel", 2);
        configParser_SetConfigInt("BacklightTime", 1);
        g_levels.clear();
        backlight_Init();
    }
    void TearDown() override
    {
        backlight_UnInit();
    }
    static bool Wait() { return EtlMsgHandler_GuiThread()->ProcessOne(3000); }

    GuiThread m_gui;
};

TEST_F(Backlight, The_backlight_dims_after_its_timeout_and_brightens_on_user_activity)
{
    EXPECT_TRUE(Wait());
    backlight_Reset();
    // 80 from the start, 20 when the second of BacklightTime is over, 80 from the reset.
    EXPECT_EQ(g_levels, (std::vector<int>{80, 20, 80}));
}

TEST_F(Backlight, A_call_keeps_the_backlight_bright_despite_a_network_fault)
{
    backlight_RegisterEvent(BACKLIGHT_TALK, true);
    backlight_RegisterEvent(BACKLIGHT_NETWORK, true);
    backlight_Reset();                          // not on top: nothing happens
    // The wait is longer than BacklightTime, so a timer left over from the reset event would show
    // here.
    EXPECT_FALSE(EtlMsgHandler_GuiThread()->ProcessOne(1200));
    // The second 80 comes from the call. The network event ranks below it and is only stored.
    EXPECT_EQ(g_levels, (std::vector<int>{80, 80}));
    backlight_RegisterEvent(BACKLIGHT_TALK, false);
    EXPECT_TRUE(Wait());
    // Removing the call starts the next event in rank, which sets 80 and dims to 20 after its
    // time.
    EXPECT_EQ(g_levels, (std::vector<int>{80, 80, 80, 20}));
    backlight_RegisterEvent(BACKLIGHT_RESET, false);            // refused
    // One past BACKLIGHT_FORWARDCALL, the last valid type, which is 7.
    backlight_RegisterEvent(BACK_LIGHT_TYPE(8), true);
    EXPECT_EQ(g_levels.size(), 4u);
}

TEST_F(Backlight, The_level_can_be_set_directly_only_while_backlight_events_are_off)
{
    backlight_SetBacklightLevel(5);             // ignored while events set the level
    backlight_OpenBacklightEvent(false);
    backlight_SetBacklightLevel(12);
    backlight_RegisterEvent(BACKLIGHT_TALK, true);
    configParser_SetConfigInt("ActiveLevel", 6);
    backlight_OpenBacklightEvent(true);
    // Level 12 is limited to 100 percent. The call registered meanwhile sets nothing until events
    // are on again, and then uses the new active level 6.
    EXPECT_EQ(g_levels, (std::vector<int>{80, 100, 60}));
}

TEST_F(Backlight, Expansion_modules_get_the_phones_backlight_level)
{
    static std::string sent;
    chThreadLocal* drawing = msgLaunchCallbackWorkThread("exp_draw_thead", [](msgObject& msg) {
        if (msg.id == MSG_EXP_CTRL)
            for (int i = 0; i < 2; ++i)
                sent += std::to_string(static_cast<int32_t*>(msg.GetExtraData())[i]) + " ";
        return msg.id == 1 ? 1 : 0;
    });
    g_modules = 2;
    msgObject changed(BROAD_MSG_CONFIG_CHANGE, ST_BACKLIGHT, 0);
    EXPECT_EQ(OnBacklightMessage(changed), 0);
    // The handler answers 1 to this message. The next check relies on the posted levels having
    // been handled by then.
    EXPECT_EQ(msgSendMsgToThread(drawing->GetTaskId(), 1, 0, 0), 1);
    // Modules 0 and 1 each get 60, the step for level 8: (8 / 3 + 1) * 20.
    EXPECT_EQ(sent, "0 60 1 60 ");
    // The count is shared by all tests; left at 2, it would make later ones address modules as
    // well.
    g_modules = 0;
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(drawing);
}

TEST(BacklightFile, Without_a_file_every_event_outranks_the_built_in_reset_event)
{
    const BackLightEventParse none("/tmp/none.xml");
    const BackLightEvent reset = none.GetEventDataByType(BACKLIGHT_RESET);
    EXPECT_EQ(reset.type, BACKLIGHT_RESET);
    EXPECT_GT(reset.priority, none.GetEventDataByType(BACKLIGHT_TALK).priority);
}
