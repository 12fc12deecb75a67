// What call control answers in tests.
#pragma once

struct PlayedCalls {
    bool exist = false;
    bool allRing = false;
};
extern PlayedCalls g_calls;
