// The key lock. Settings: "PhoneLock", "EmergencyNumberList", "LockEnable", "LockTimeout".
#pragma once
#include "etlMessage.h"

int  keyGuard_ProcessMsg(msgObject& msg);       // 0: it never takes a call request for itself
bool keyGuard_IsEnable();
bool keyGuard_IsLock();                         // false while the guard is not enabled
int  keyGuard_GetKeyGuardType();                // 0 lets only emergency numbers out while locked
bool keyGuard_IsEmergencyNumber(const char* number);
bool keyGuard_IsEnableModuld(int module, void* data);       // modules: 1 programmable keys, 3 XML browser
void keyGuard_Lock(bool lock);                  // asks for no PIN
