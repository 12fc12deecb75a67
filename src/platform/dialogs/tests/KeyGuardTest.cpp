#include "KeyGuard.h"
#include "ScreenTest.h"
#include "configParser.h"

class KeyGuard : public ScreenTest {
protected:
    void TearDown() override { configParser_SetConfigInt("PhoneLock", 0); }
};

TEST_F(KeyGuard, Locks_only_when_it_is_enabled)
{
    keyGuard_Lock(true);
    configParser_SetConfigInt("PhoneLock", 1);
    EXPECT_FALSE(keyGuard_IsLock());
    keyGuard_Lock(true);
    EXPECT_TRUE(keyGuard_IsLock());
    EXPECT_FALSE(keyGuard_IsEnableModuld(3, nullptr));
    EXPECT_TRUE(keyGuard_IsEmergencyNumber("110"));
    EXPECT_FALSE(keyGuard_IsEmergencyNumber("11"));
    configParser_SetConfigInt("PhoneLock", 2);
    EXPECT_TRUE(keyGuard_IsEnableModuld(3, nullptr));
    configParser_SetConfigInt("PhoneLock", 0);
    EXPECT_FALSE(keyGuard_IsLock());
}

TEST_F(KeyGuard, Locks_itself_after_a_time_without_keys)
{
    configParser_SetConfigInt("PhoneLock", 1);
    configParser_SetConfigInt("LockEnable", 1);
    configParser_SetConfigInt("LockTimeout", 1);
    inputHook_SendKey('1', true);
    EXPECT_FALSE(keyGuard_IsLock());
    EXPECT_TRUE(QTest::qWaitFor(keyGuard_IsLock, 5000));
    keyGuard_Lock(false);                       // from afar
    EXPECT_TRUE(QTest::qWaitFor(keyGuard_IsLock, 5000));
    configParser_SetConfigInt("LockEnable", 0);
}
