#include "FakeCalls.h"
#include "callcore.h"

FakeCalls g_calls;

bool talkLogic_SessionExist(bool) { return g_calls.exist; }
bool talkLogic_IsAllSessionRinging() { return g_calls.allRing; }
bool talkLogic_IsSessionCallIncoming() { return g_calls.rings; }
