/*
 * Checks how expansion modules are found, how their key codes become key numbers, and what
 * holding, releasing and labelling their keys does. The kinds set for exp0 decide which modules
 * the helper finds on the port, and Recorded returns what was sent there. Tests of holding and
 * releasing work on a key module directly and move time on with Pass.
 */
#include "EXPHelper.h"
#include "Expansion/EXPDrawThread.h"
#include "KeyTest.h"
#include "KeypanelUI.h"
#include "Recorded.h"
#include "messages.h"
#include "standin.h"

using testing::ElementsAre;

// Notes the page that would open as module-key, so "0-5" is key 5 of the first module.
static std::string g_configured;
void dsskeyUI_EnterDssKeyConfigPage(DSSKEY_MODULE_TYPE, int keyIndex, int expIndex)
{
    g_configured = std::to_string(expIndex) + "-" + std::to_string(keyIndex);
}

TEST_F(KeyTest, Modules_are_used_up_to_the_first_of_another_type_or_a_headset_adapter)
{
    const struct {
        const char* kinds;
        DSSKEY_MODULE_TYPE type;
        int count;
    } cases[] = {{"", DMT_NON, 0}, {"5 5 5", KMX3, 3}, {"0 0 1", KMX1, 2}, {"1 2 1", KMX2, 1}, {"2", DMT_NON, 0}};
    for (const auto& [kinds, type, count] : cases) {
        standin_set("exp0", "kinds", kinds);
        CEXPHelper& modules = *new CEXPHelper(&keys);           // never deleted: its threads keep running
        modules.InitEXP();
        EXPECT_EQ(CEXPHelper::GetCurrentEXPType(), type) << kinds;
        EXPECT_EQ(modules.GetEXPModuleNum(), count) << kinds;
        EXPECT_EQ(keys.GetAllDsskeyNum(), 30 + 40 * count) << kinds;
    }
}

TEST(Expansion, Module_key_codes_map_to_key_numbers_by_row_and_column)
{
    // The high byte is the row and the low byte the column, with two keys to a row: 0xA01 is 10 *
    // 2 + 1 = 21. The codes 48 and 63 are key numbers already. Row 11, column 2 and code 50 are
    // refused.
    const struct { int code, key; } cases[] = {{0x000, 0}, {0x001, 1}, {0x100, 2}, {0xA01, 21}, {48, 48}, {63, 63}};
    for (const auto& [code, key] : cases)
        EXPECT_EQ(CEXPHelper::MapEXPKeyCode(KMX1, 2, code), DSSKEYINFO(KMX1, key, 2)) << code;
    for (const int code : {0xB00, 0x002, 50})
        EXPECT_EQ(CEXPHelper::MapEXPKeyCode(KMX1, 2, code), -1) << code;
    EXPECT_EQ(CEXPHelper::MapEXPKeyCode(DMT_NON, 0, 0), -1);
}

TEST_F(KeyTest, Holding_a_key_opens_its_settings_page_instead_of_pressing_it)
{
    WriteKeys("expkey0.xml", {"16|0|301"});
    keys.SetEXPModules(KMX3, 1);
    CDssKeyModule* module = keys.GetDssKeyModule(KMX3, 0);
    module->HoldKey(5);
    // Together the two waits bracket the holding time between 2.9 and 3.1 s. The release
    // afterwards gives false, as the press has been used up by opening the page.
    Pass(2900);
    EXPECT_EQ(g_configured, "");
    Pass(200);
    EXPECT_EQ(g_configured, "0-5");
    EXPECT_FALSE(module->ReleaseKey(5));
}

TEST_F(KeyTest, Releasing_a_key_does_nothing_if_its_function_was_changed_meanwhile)
{
    WriteKeys("expkey0.xml", {"13|0|301"});
    keys.SetEXPModules(KMX3, 1);
    CDssKeyModule* module = keys.GetDssKeyModule(KMX3, 0);
    module->HoldKey(0);
    WriteKeys("expkey0.xml", {"0"});
    module->LoadFromFile();
    // The first release belongs to a press of the old function and must be ignored. The second
    // follows a new press, made after the reload, and counts.
    for (const bool isMeant : {false, true}) {
        EXPECT_EQ(module->ReleaseKey(0), isMeant);
        module->HoldKey(0);
    }
}

TEST_F(KeyTest, A_label_is_never_longer_than_the_received_data)
{
    standin_set("exp0", "kinds", "5");
    CEXPHelper modules(&keys);
    CEXPPort port;
    ASSERT_TRUE(port.Open());
    CEXPDrawThread drawing(modules, port);
    modules.OnExpInsert(0, KMX3);
    Recorded();
    // Four leading bytes and three of text; the explicit length keeps the zeros in the string.
    const std::string label = std::string("\0\0\xC3\x01", 4) + "Ann";
    // Claiming 5000 bytes still gives just "Ann", and claiming 5 leaves one letter. Three bytes do
    // not even hold the leading part, so four messages produce three labels.
    for (const auto& [data, claimed] : {std::pair(label, 7), {label, 5000}, {label, 5}, {label.substr(0, 3), 3}}) {
        msgObject draw(MSG_EXP_CTRL, EXT_LCD_DISPLAY, claimed, static_cast<int>(data.size()), data.data());
        drawing.TryThreadMessage(draw);
    }
    EXPECT_THAT(Recorded("exp0 label"), ElementsAre("exp0 label 0 3 0 1 4096 1 Ann", "exp0 label 0 3 0 1 4096 1 Ann",
                                                    "exp0 label 0 3 0 1 4096 1 A"));
}
