// Repeating timers that post TM_TIMER to their thread. A timer is identified by the address of the member that holds
// its interval in ms. Stop it before that member is destroyed.
#pragma once
#include "etlMessage.h"

inline uintptr_t timerIdOf(const int& interval) { return reinterpret_cast<uintptr_t>(&interval); }
inline void startTimer(const int& interval) { timerSetThreadTimer(timerIdOf(interval), interval); }
inline void stopTimer(const int& interval) { timerKillThreadTimer(timerIdOf(interval)); }

// Such a timer as a member: it stops when its owner is destroyed. At a TM_TIMER, Is() tells whether it is from this
// timer.
class IntervalTimer {
public:
    IntervalTimer() = default;
    IntervalTimer(const IntervalTimer&) = delete;
    IntervalTimer& operator=(const IntervalTimer&) = delete;
    ~IntervalTimer() { Cancel(); }

    void Start(int ms)                          // restarts a running timer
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
