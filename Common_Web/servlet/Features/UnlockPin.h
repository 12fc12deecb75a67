// The PIN that unlocks the phone's keys. Two pages can set it.
#pragma once
#include "webhost.h"

// From the field "UnlockPIN", unless it holds the mask or what nobody can type on the phone. Only a hash is stored.
// level: who may do so.
void StoreUnlockPin(HttpRequest* request, const char* level);
