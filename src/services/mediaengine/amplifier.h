#pragma once

// Amplifier switch of the loudspeaker, on the phones that have one.
void amp_init(int hardwareType);
int amp_set(bool on);  // -14 without a switch
int amp_get();
void amp_close();
