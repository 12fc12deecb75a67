/*
 * Tests when the keys lock and unlock, and which numbers may be called meanwhile. The tests set
 * the configuration and then ask the key guard, which has to follow a change at once, without a
 * restart. Lock and configuration outlast a test, so TearDown and the tests themselves put back
 * what they have changed.
 */
#include "KeyGuard.h"
#include "ScreenTest.h"
#include "configParser.h"

class KeyGuard : public ScreenTest {
protected:
    void TearDown() override
    {
        keyGuard_Lock(false);
        configParser_SetConfigInt("PhoneLock", 0);
    }
};

TEST_F(KeyGuard, Locks_only_when_it_is_enabled)
{
    // Has no effect while the setting is 0, and must not be made up for when the setting becomes
    // 1.
    keyGuard_Lock(true);
    configParser_SetConfigInt("PhoneLock", 1);
    EXPECT_FALSE(keyGuard_IsLock());
    keyGuard_Lock(true);
    EXPECT_TRUE(keyGuard_IsLock());
    EXPECT_FALSE(keyGuard_IsEnableModuld(3, nullptr));
    EXPECT_TRUE(keyGuard_IsEmergencyNumber("110"));
    EXPECT_FALSE(keyGuard_IsEmergencyNumber("11"));
    EXPECT_TRUE(keyGuard_MayCall("110"));
    EXPECT_FALSE(keyGuard_MayCall("200"));
    // The setting decides what a lock covers: module 3 is blocked with 1 but usable with 2,
    // without unlocking in between.
    configParser_SetConfigInt("PhoneLock", 2);
    EXPECT_TRUE(keyGuard_IsEnableModuld(3, nullptr));
    configParser_SetConfigInt("PhoneLock", 0);
    EXPECT_FALSE(keyGuard_IsLock());
}

TEST_F(KeyGuard, Emergency_numbers_are_112_and_911_and_those_of_the_configured_list)
{
    using Numbers = std::list<std::string>;
    // The numbers come back sorted as text, so "15" stands between "112" and "911". 112 and 911
    // are added where they are absent, and 112 is not doubled in the second list. A text of mere
    // separators gives the same six numbers as the first list.
    const std::pair<const char*, Numbers> kLists[] = {{"110,119,120,999", {"110", "112", "119", "120", "911", "999"}},
                                                      {" 110, 112; 15 ", {"110", "112", "15", "911"}},
                                                      {" , ", {"110", "112", "119", "120", "911", "999"}}};
    for (const auto& [text, numbers] : kLists) {
        configParser_SetConfigString("EmergencyNumberList", text);
        EXPECT_EQ(keyGuard_GetEmergencyNumbers(), numbers) << text;
    }
    configParser_SetConfigString("EmergencyNumberList", "");
}

TEST_F(KeyGuard, Recognises_an_emergency_number_in_any_notation)
{
    // A leading plus, dashes, brackets, the scheme and the host make no difference.
    for (const char* written : {"112", "+112", "1-1-2", "(112)", "112@pbx", "sip:112@other:5070"})
        EXPECT_EQ(keyGuard_GetEmergencyNumber(written), "112") << written;
    // The number must be the whole user part: 1123 and 0112 are longer, 200@112 has it as the
    // host, and dots are not skipped like dashes.
    for (const char* other : {"", "+", "11", "1123", "0112", "anna112", "200@112", "112.1.1.2"})
        EXPECT_EQ(keyGuard_GetEmergencyNumber(other), "") << other;
}

TEST_F(KeyGuard, Starts_locked_when_a_PIN_is_set)
{
    configParser_SetConfigInt("PhoneLock", 1);
    // The lock is enabled in both rounds, so the PIN alone makes the difference.
    for (const char* pin : {"", "1234"}) {
        configParser_SetConfigString("UnlockPIN", pin);
        keyGuard_Start();
        EXPECT_EQ(keyGuard_IsLock(), *pin != '\0');
    }
    configParser_SetConfigString("UnlockPIN", "");
}

TEST_F(KeyGuard, Reports_each_unlock_once)
{
    static int told;
    keyGuard_SetUnlockProc([] { ++told; });
    configParser_SetConfigInt("PhoneLock", 1);
    // The first false finds the phone unlocked and reports nothing. The second true changes
    // nothing, the next false is the one real unlock, and the last false is a repetition.
    for (const bool lock : {false, true, true, false, false})
        keyGuard_Lock(lock);
    EXPECT_EQ(told, 1);
    keyGuard_SetUnlockProc(nullptr);
}

TEST_F(KeyGuard, Locks_after_a_time_without_key_presses_but_not_during_a_call)
{
    configParser_SetConfigInt("PhoneLock", 1);
    configParser_SetConfigInt("LockEnable", 1);
    configParser_SetConfigInt("LockTimeout", 1);
    auto* call = Open<CBaseDialog>("call");
    call->m_windowType = WINDOW_TALK;
    inputHook_SendKey('1', true);
    // The wait has to outlast the configured time, or the check would pass even without a call.
    EXPECT_FALSE(QTest::qWaitFor(keyGuard_IsLock, 1500));       // the user may need to call a colleague during a call
    UIManager_PutPrivateDlg(call);
    EXPECT_TRUE(QTest::qWaitFor(keyGuard_IsLock, 5000));
    // Unlocking must start the time anew by itself, since no key press follows that could do it.
    keyGuard_Lock(false);                       // remotely, without a key press
    EXPECT_TRUE(QTest::qWaitFor(keyGuard_IsLock, 5000));
    configParser_SetConfigInt("LockEnable", 0);
}
