// What call control answers in tests.
#pragma once

struct FakeCalls {
    bool exist = false;
    bool allRing = false;
    bool rings = false;                         // the one in focus, among others
};
extern FakeCalls g_calls;
