// Thread timers that fire when the test says so.
#pragma once

void FireTimers(const char* thread);            // all that are set, on the thread of that name
