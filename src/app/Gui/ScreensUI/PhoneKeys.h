// Keys that belong to the phone itself, whatever screen is open: volume, hook, hold, line keys.
#pragma once

void phoneKeys_Init();
