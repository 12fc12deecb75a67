// What call control answers in tests.
#pragma once

struct PlayedCalls {
    bool exist = false;
    bool allRing = false;
    bool rings = false;                         // the one in focus, among others
};
extern PlayedCalls g_calls;
