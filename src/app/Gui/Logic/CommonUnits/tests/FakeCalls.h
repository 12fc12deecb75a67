// Fake results of call control
#pragma once

struct FakeCalls {
    bool exist = false;
    bool allRing = false;
    bool rings = false;                         // the call in focus rings; there may be others
};
extern FakeCalls g_calls;
