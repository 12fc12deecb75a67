/*
 * Checks that the soft key types on offer can be pressed and that the history key opens the right
 * page. Keys are looked up with FindKeyType and pressed directly, and the menu only notes the
 * requested page in g_page.
 */
#include <gtest/gtest.h>
#include "Idle/ProgrammableKeyManager.h"
#include "KeyGuard.h"
#include "Menu.h"
#include "configParser.h"

static int g_page = 0;
bool NS_MENU::CMenuController::EnterPageByType(int page, int, bool) { return g_page = page; }

TEST(SoftKeys, Every_soft_key_type_on_offer_has_an_action)
{
    // Goes through the whole table, so a type newly offered for soft keys fails here until it has
    // an action.
    for (const KeyType& type : kKeyTypes)
        if (type.traits & ON_SOFT_KEYS)
            EXPECT_TRUE(NS_CU::FindKeyType(type.id)) << type.caption;
}

void keyGuard_LockNow() {}                      // tells the user that nothing is chosen to lock

TEST(SoftKeys, The_lock_key_is_handled_even_if_nothing_is_chosen_to_lock)
{
    EXPECT_TRUE(NS_CU::FindKeyType(DSSKEY_KEYGUARD)->press({}));
}

TEST(SoftKeys, The_history_key_opens_the_network_call_log_only_if_chosen_and_available)
{
    // The first row meets all three conditions. Each other row lacks exactly one and must open the
    // ordinary call log.
    const struct { int chosen, active, offered, page; } cases[] = {
        {1, 1, 1, MENU_NETWORK_CALL_LOG}, {0, 1, 1, MENU_CALL_LOG}, {1, 0, 1, MENU_CALL_LOG}, {1, 1, 0, MENU_CALL_LOG}};
    NS_CU::ProgrammableKey key;
    for (const auto& c : cases) {
        key.line = c.chosen;
        configParser_SetConfigInt("BSFTActive", c.active);
        configParser_SetConfigInt("NetworkCalllogSwitch", c.offered);
        NS_CU::FindKeyType(DSSKEY_HISTORY)->press(key);
        EXPECT_EQ(g_page, c.page);
    }
    // Other tests read the same configuration, so both switches are turned off again.
    configParser_SetConfigInt("BSFTActive", 0);
    configParser_SetConfigInt("NetworkCalllogSwitch", 0);
}
