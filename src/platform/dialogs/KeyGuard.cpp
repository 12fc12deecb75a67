/*
 * Keeps one lock flag, set by a key, a timeout or a start with a PIN, and answers from it and the
 * settings what the phone may do. The settings are read afresh at each question, so a change
 * counts at once, but a changed timeout only when the timer is restarted. Locking returns to the
 * idle screen; unlocking restarts the timer and then runs the unlock procedure.
 */
#include "KeyGuard.h"
#include <QTimer>
#include <algorithm>
#include <utility>
#include "BaseDialog.h"
#include "CommonAPI.h"
#include "MsgBox.h"
#include "PhoneNumber.h"
#include "UIManager.h"
#include "configParser.h"

static bool g_locked = false;
static void (*g_unlockProc)() = nullptr;

void keyGuard_Start()
{
    g_locked = !configParser_GetConfigString("UnlockPIN").empty();              // a restart must not unlock the phone
    keyGuard_RestartTimer();
}

int keyGuard_ProcessMsg(msgObject&) { return 0; }

// "PhoneLock" 1 to 4 gives the types 0 to 3; 0 gives -1, which is not enabled.
int keyGuard_GetKeyGuardType() { return configParser_GetConfigInt("PhoneLock") - 1; }

bool keyGuard_IsEnable()
{
    const int type = keyGuard_GetKeyGuardType();
    return type >= 0 && type <= 3;
}

bool keyGuard_IsLock()
{
    // Disabling the guard drops the lock for good: enabling it again later does not bring back the
    // old lock.
    g_locked = g_locked && keyGuard_IsEnable();
    return g_locked;
}

void keyGuard_SetUnlockProc(void (*proc)()) { g_unlockProc = proc; }

void keyGuard_Lock(bool lock)
{
    const bool wasLocked = std::exchange(g_locked, lock && keyGuard_IsEnable());
    if (g_locked)
        UIManager_ReturnToIdle(true);
    else
        keyGuard_RestartTimer();                // a remote unlock comes without a key press
    // Unlocking a phone that was not locked does not run the procedure.
    if (wasLocked && !lock && g_unlockProc)
        g_unlockProc();
}

void keyGuard_LockNow()
{
    if (keyGuard_IsEnable())
        keyGuard_Lock(true);
    else
        MsgBox_Tell("Lock", "First choose what to lock.");
}

// Commas, semicolons and blanks separate the numbers. The list may be old and lack 112 and 911.
std::list<std::string> keyGuard_GetEmergencyNumbers()
{
    std::string entries = configParser_GetConfigString("EmergencyNumberList");
    // "110; 119" becomes "110,,119". The empty entry between the commas must go, or a list of mere
    // separators would not count as empty below.
    std::replace_if(entries.begin(), entries.end(), [](char c) { return c == ' ' || c == ';'; }, ',');
    std::list<std::string> numbers;
    CommonAPI_ParseStringBySeparator(entries, ',', numbers);
    numbers.remove("");
    if (numbers.empty())
        numbers = {"110", "119", "120", "999"};
    numbers.insert(numbers.end(), std::begin(kAlwaysEmergency), std::end(kAlwaysEmergency));
    // unique() only drops equal neighbours, so the list must be sorted first. A configured 112
    // then appears once.
    numbers.sort();
    numbers.unique();
    return numbers;
}

std::string keyGuard_GetEmergencyNumber(const std::string& address)
{
    const std::string number = NumberOfAddress(address);
    const std::list<std::string> numbers = keyGuard_GetEmergencyNumbers();
    return std::find(numbers.begin(), numbers.end(), number) != numbers.end() ? number : "";
}

bool keyGuard_IsEmergencyNumber(const char* number)
{
    return number && !keyGuard_GetEmergencyNumber(number).empty();
}

bool keyGuard_MayBeColleague(const std::string& address) { return !IsAlwaysEmergency(address); }

bool keyGuard_MayCall(const std::string& number)
{
    return !keyGuard_IsLock() || keyGuard_GetKeyGuardType() != 0 || keyGuard_IsEmergencyNumber(number.c_str());
}

bool keyGuard_IsEnableModuld(int, void*) { return !(keyGuard_IsLock() && keyGuard_GetKeyGuardType() == 0); }

void keyGuard_RestartTimer()
{
    static auto* const timer = [] {
        auto* lock = new QTimer;
        lock->setSingleShot(true);
        QObject::connect(lock, &QTimer::timeout, [] {
            // A timeout during a call or the wizard begins a whole new period. With 60 seconds, a
            // call that ends 10 seconds into it is followed by the lock 50 seconds later.
            if (UIManager_IsOpen(WINDOW_TALK) || UIManager_IsOpen(WINDOW_WIZARD))
                keyGuard_RestartTimer();
            else
                keyGuard_Lock(true);
        });
        return lock;
    }();
    const int seconds = configParser_GetConfigInt("LockTimeout");
    if (configParser_GetConfigInt("LockEnable") == 1 && seconds > 0)
        timer->start(std::chrono::seconds(seconds));
    else
        timer->stop();
}
