// Thread timers that a test fires by hand, in place of the runtime's own. Only one source of a test program may include
// this.
#pragma once
#include <algorithm>
#include <map>
#include "etlMessage.h"

class FakeClock {
public:
    int Set(uintptr_t id, int ms)
    {
        m_timers[id] = {ms, m_now + ms};
        return 1;
    }

    unsigned Now() const { return static_cast<unsigned>(m_now); }          // ms
    int Kill(uintptr_t id) { return static_cast<int>(m_timers.erase(id)); }

    // Lets the time pass: each timer that is due goes to `expire`, in order.
    template <class Expire>
    void Pass(int ms, Expire expire)
    {
        const long end = m_now + ms;
        const auto earlier = [](const auto& a, const auto& b) { return a.second.due < b.second.due; };
        for (;;) {
            const auto next = std::min_element(m_timers.begin(), m_timers.end(), earlier);
            if (next == m_timers.end() || next->second.due > end)
                break;
            m_now = next->second.due;
            next->second.due += next->second.interval;
            expire(next->first);
        }
        m_now = end;
    }

private:
    struct Timer {
        int interval;                           // ms
        long due;
    };
    std::map<uintptr_t, Timer> m_timers;
    long m_now = 0;
};

static FakeClock g_clock;

int timerSetThreadTimer(uintptr_t id, int ms) { return g_clock.Set(id, ms); }
int timerKillThreadTimer(uintptr_t id) { return g_clock.Kill(id); }
