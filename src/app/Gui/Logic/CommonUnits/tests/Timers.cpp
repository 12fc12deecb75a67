/*
 * Keeps the ids of set timers in a locked set, without any clock.
 */
#include "Timers.h"
#include <mutex>
#include <set>
#include "etlMessage.h"
#include "messages.h"

static std::mutex g_lock;
static std::set<uintptr_t> g_timers;

int timerSetThreadTimer(uintptr_t id, int)
{
    const std::lock_guard lock(g_lock);
    // Gives 1 for a new id and 0 for one already set.
    return g_timers.insert(id).second;
}

int timerKillThreadTimer(uintptr_t id)
{
    const std::lock_guard lock(g_lock);
    return int(g_timers.erase(id));
}

void FireTimers(const char* thread)
{
    const std::lock_guard lock(g_lock);
    // Firing removes nothing; a timer stays set until it is killed.
    for (const uintptr_t id : g_timers)
        msgPostMsgToThread(msgGetThreadByName(thread), TM_TIMER, id, 0);
}
