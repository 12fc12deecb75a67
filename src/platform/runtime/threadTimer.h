// Timers that come back as TM_TIMER: each is named by the address of the member that holds its interval in ms, and
// repeats until it is stopped. Who owns the member stops the timer before it goes away.
#pragma once
#include "etlMessage.h"

inline uintptr_t timerIdOf(const int& interval) { return reinterpret_cast<uintptr_t>(&interval); }
inline void startTimer(const int& interval) { timerSetThreadTimer(timerIdOf(interval), interval); }
inline void stopTimer(const int& interval) { timerKillThreadTimer(timerIdOf(interval)); }
