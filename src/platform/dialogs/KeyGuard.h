// The phone lock. A locked phone only allows the PIN, answering and emergency calls; a lock of the keys alone allows
// all calls. Pages and keys ask keyGuard_IsLock, outgoing calls keyGuard_MayCall. Locking closes all pages; the timer
// waits for the end of a call. Settings: "PhoneLock", "EmergencyNumberList", "LockEnable", "LockTimeout", "UnlockPIN".
#pragma once
#include <list>
#include <string>
#include "etlMessage.h"

int  keyGuard_ProcessMsg(msgObject& msg);       // always 0: it handles no call request
bool keyGuard_IsEnable();
bool keyGuard_IsLock();                         // false while the guard is not enabled
int  keyGuard_GetKeyGuardType();                // 0: while locked, only emergency calls are allowed
bool keyGuard_MayCall(const std::string& number);
std::list<std::string> keyGuard_GetEmergencyNumbers();
// The emergency number that an address stands for: "112" for "sip:1-1-2@pbx" and "+112". "" when it is none.
std::string keyGuard_GetEmergencyNumber(const std::string& address);
bool keyGuard_IsEmergencyNumber(const char* number);
bool keyGuard_MayBeColleague(const std::string& address);    // false only for 112 and 911: no extension has these
bool keyGuard_IsEnableModuld(int module, void* data);       // modules: 1 programmable keys, 3 XML browser
void keyGuard_Lock(bool lock);                  // asks for no PIN
void keyGuard_LockNow();                        // for keys; tells the user if he has not chosen what to lock
void keyGuard_SetUnlockProc(void (*proc)());    // runs whenever the phone has been unlocked

// Automatic lock
void keyGuard_Start();                          // begins locked when there is a PIN
void keyGuard_RestartTimer();                   // after a key, a touch, unlocking, or a change of its settings
