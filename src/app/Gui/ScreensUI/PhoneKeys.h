// Keys that belong to the phone itself, whatever screen is open: volume, hook, hold, line keys.
#pragma once

void phoneKeys_Init();
void phoneKeys_NoteSent();                      // the number on the dial screen is being called
