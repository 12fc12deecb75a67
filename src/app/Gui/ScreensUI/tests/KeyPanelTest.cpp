#include <gmock/gmock.h>
#include <map>
#include "InputHook.h"
#include "KeyPanel.h"
#include "DssKeyManager.h"
#include "Keys/DssKeyKinds.h"
#include "LineKeyPanel.h"
#include "Pages/PageHelp.h"
#include "PhoneKeys.h"
#include "Recorded.h"
#include "ScreenTest.h"
#include "keypanel.h"

// The keys: a label for each, by module (-1: the phone) and index
static std::map<std::pair<int, int>, std::string> g_keys;
static int g_pressed, g_released;

bool dsskey_GetDataForUI(DSSKEY_MODULE_TYPE, int keyIndex, DssKeyLogicData& record, int expIndex)
{
    record.strLabel = g_keys[{expIndex, keyIndex}];
    return true;
}
int dsskey_GetPerPageCount() { return dsskey_GetMaxVaildDsskeyIndex() < 10 ? 10 : 9; }
int dsskey_GetMaxVaildDsskeyIndex()
{
    int last = -1;
    for (const auto& [key, label] : g_keys)
        last = key.first < 0 && !label.empty() ? key.second : last;
    return last;
}
int dsskey_QueryLockDssKey(int, int*) { return -1; }
int dsskey_QueryIsFloatDssKey(int, int*) { return -1; }
int dsskey_GetEXPNum() { return 1; }
DSSKEY_MODULE_TYPE dsskey_GetEXPType() { return DMT_KMX3_MODULE; }

bool dsskey_OnEXPKeyPress(DSSKEYINFO key)
{
    g_pressed = key.KeyIndex();
    return true;
}

bool dsskey_OnEXPKeyRelease(DSSKEYINFO key)
{
    g_released = key.KeyIndex();
    return true;
}

static bool g_callsEmergency;                   // each key
bool dsskey_IsEmergencyKey(DSSKEYINFO key) { return g_callsEmergency && key.valid(); }

static std::vector<int> g_clicked;
bool CDssKeyManager::OnDsskeyClick(DSSKEYINFO key)
{
    g_clicked.push_back(key);
    return true;
}

class KeyPanel : public ScreenTest {
protected:
    void SetUp() override
    {
        g_keys = {{{-1, 0}, "Ann"}, {{-1, 10}, "Bob"}};
        panel.Open();
    }
    static int KeyAt(int place) { return GetMainWndInstance()->LineKeys()->KeyIndex(place); }

    CKeyPanel panel;
};

TEST_F(KeyPanel, Leaves_a_page_whose_last_key_is_removed)
{
    panel.TurnPage();
    EXPECT_EQ(KeyAt(1), 10);
    DssKeyLogicData gone;
    gone.dsskeyInfo = DSSKEYINFO(DMT_LINEKEY_MODULE, 10, -1);
    g_keys.erase({-1, 10});
    panel.SetKey(gone);
    EXPECT_EQ(KeyAt(0), 0);
}

TEST_F(KeyPanel, Shows_the_state_of_the_party_of_an_intercom_key)
{
    DssKeyLogicData key;
    key.dsskeyInfo = DSSKEYINFO(DMT_LINEKEY_MODULE, 0, -1);
    key.strLabel = "Ann";
    key.eDKType = DSSKEY_INTERCOM;
    Recorded();
    for (key.iStatus = 0; key.iStatus < 3; ++key.iStatus)
        panel.SetKey(key);
    EXPECT_THAT(Recorded("linekeys"), testing::ElementsAre(testing::StartsWith("linekeys 1 \u266A Ann|"),
                                                           testing::StartsWith("linekeys 1 \u25CF Ann|")));
}

// A key "Emergency" that calls the supervisor could be mistaken for 112.
TEST_F(KeyPanel, A_key_is_labelled_Emergency_only_if_the_user_has_entered_that_label)
{
    const struct { DssKey_Type type; const char *label, *shown; } kRows[] = {
        {DSSKEY_EMERGENCY, "", "Supervisor"}, {DSSKEY_EMERGENCY, "Emergency", "Emergency"},
        {DSSKEY_SPEEDDIAL, "Emergency", "Emergency"}};
    for (const auto& row : kRows) {
        DssKeyLogicData record;
        record.eDKType = row.type;
        record.strLabel = row.label;
        const auto key = newDssKeyOf(row.type);
        key->InitDssKeyImpl(record);
        EXPECT_EQ(KeyLabel(key->GetDataForUI()), row.shown);
    }
}

TEST_F(KeyPanel, The_bottom_row_of_an_expansion_module_turns_its_pages)
{
    const struct { int place, key; } presses[] = {{5, 5}, {21, 5}, {5, 25}, {20, 25}, {5, 5}};
    for (const auto& [place, key] : presses) {
        panel.HandleModuleKey(DSSKEYINFO(DMT_KMX3_MODULE, place, 0), true);
        EXPECT_EQ(g_pressed, key) << place;
    }
}

TEST_F(KeyPanel, A_module_key_held_during_a_page_turn_is_still_released)
{
    panel.HandleModuleKey(DSSKEYINFO(DMT_KMX3_MODULE, 5, 0), true);
    panel.HandleModuleKey(DSSKEYINFO(DMT_KMX3_MODULE, 21, 0), true);
    panel.HandleModuleKey(DSSKEYINFO(DMT_KMX3_MODULE, 5, 0), false);
    EXPECT_EQ(g_released, 5);
}

TEST_F(KeyPanel, Ignores_a_press_when_it_would_no_longer_call_the_party_but_pick_up_a_call)
{
    const int key = DSSKEYINFO(DMT_KMX3_MODULE, 5, 0);
    const auto isIgnored = [=] {
        const CUserPress userPress;
        return inputHook_GuardOf(key).IgnoresPress();
    };
    DssKeyLogicData party;
    party.dsskeyInfo = key;
    party.strPress = "call 201";
    panel.SetKey(party);
    SkipPressGuard();
    panel.SetLamp(0, 5, 13);                    // the party talks
    EXPECT_FALSE(isIgnored());
    party.strPress = "pick up **201";
    panel.SetKey(party);
    EXPECT_TRUE(isIgnored());
}

TEST_F(KeyPanel, An_emergency_key_works_even_right_after_another_call_has_changed)
{
    phoneKeys_Init();
    g_callsEmergency = true;
    CPressGuard& call = inputHook_GuardOf(PHONE_KEY_PROGRAMMABLE);
    call.SetAction({"1 hold"});
    SkipPressGuard();
    call.SetAction({"2 answer"});
    const int moduleKey = DSSKEYINFO(DMT_KMX3_MODULE, 5, 0), lineKey = DSSKEYINFO(DMT_LINEKEY_MODULE, 0, -1);
    const auto press = [](int key) {
        const CUserPress userPress;
        g_released = -1;
        Press(key);
        inputHook_SendKey(key, false);
        EXPECT_EQ(g_released, -1) << "the release would call a second time";
        return std::exchange(g_clicked, {});
    };
    EXPECT_THAT(press(moduleKey), testing::ElementsAre(moduleKey));
    EXPECT_THAT(press(PHONE_KEY_LINE1), testing::ElementsAre(lineKey));
    DssKeyLogicData other;
    other.dsskeyInfo = lineKey;
    other.strLabel = "112";
    panel.SetKey(other);
    EXPECT_THAT(press(PHONE_KEY_LINE1), testing::IsEmpty()) << "another key was there until now";
    g_callsEmergency = false;
}
