#include "KeyGuard.h"
#include <QTimer>
#include "CommonAPI.h"
#include "KeyGuardTimer.h"
#include "configParser.h"

static bool g_locked = false;

int keyGuard_ProcessMsg(msgObject&) { return 0; }

int keyGuard_GetKeyGuardType() { return configParser_GetConfigInt("PhoneLock") - 1; }

bool keyGuard_IsEnable()
{
    const int type = keyGuard_GetKeyGuardType();
    return type >= 0 && type <= 3;
}

bool keyGuard_IsLock()
{
    g_locked = g_locked && keyGuard_IsEnable();
    return g_locked;
}

void keyGuard_Lock(bool lock)
{
    g_locked = lock && keyGuard_IsEnable();
    if (!lock)
        keyGuard_RestartTimer();                // may be unlocked from afar, without a key
}

bool keyGuard_IsEmergencyNumber(const char* number)
{
    std::string entries = configParser_GetConfigString("EmergencyNumberList");
    if (entries.empty())
        entries = "110,119,120,999";
    std::list<std::string> numbers;
    CommonAPI_ParseStringBySeparator(entries, ',', numbers);
    const std::string dialled = number ? number : "";
    return !dialled.empty() && std::find(numbers.begin(), numbers.end(), dialled) != numbers.end();
}

bool keyGuard_IsEnableModuld(int, void*) { return !(keyGuard_IsLock() && keyGuard_GetKeyGuardType() == 0); }

void keyGuard_RestartTimer()
{
    static auto* const timer = [] {
        auto* lock = new QTimer;
        lock->setSingleShot(true);
        QObject::connect(lock, &QTimer::timeout, [] { keyGuard_Lock(true); });
        return lock;
    }();
    const int seconds = configParser_GetConfigInt("LockTimeout");
    if (configParser_GetConfigInt("LockEnable") == 1 && seconds > 0)
        timer->start(std::chrono::seconds(seconds));
    else
        timer->stop();
}
