// Timers that come back as TM_TIMER: each is named by the address of the member that holds its interval in ms, and
// repeats until it is stopped. Who owns the member stops the timer before it goes away.
#pragma once
#include "etlMessage.h"

inline uintptr_t timerIdOf(const int& interval) { return reinterpret_cast<uintptr_t>(&interval); }
inline void startTimer(const int& interval) { timerSetThreadTimer(timerIdOf(interval), interval); }
inline void stopTimer(const int& interval) { timerKillThreadTimer(timerIdOf(interval)); }

// Such a timer as a member: it ends with its owner, and tells by Is() in TM_TIMER whether it was this one.
class IntervalTimer {
public:
    IntervalTimer() = default;
    IntervalTimer(const IntervalTimer&) = delete;
    IntervalTimer& operator=(const IntervalTimer&) = delete;
    ~IntervalTimer() { Cancel(); }

    void Start(int ms)                          // anew, also when it runs
    {
        m_interval = ms > 0 ? ms : 1;
        startTimer(m_interval);
    }
    bool Cancel()                               // false when it did not run
    {
        if (!IsRunning())
            return false;
        stopTimer(m_interval);
        m_interval = -1;
        return true;
    }
    bool IsRunning() const { return m_interval != -1; }
    bool Is(uintptr_t timerId) const { return timerId == timerIdOf(m_interval); }

private:
    int m_interval = -1;                        // ms while it runs
};
