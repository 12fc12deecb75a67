#pragma once

// Connects the DSP endpoint's ports with the audio ports of the current mode. Positive errno values.
int mixer_init();
int mixer_set_ipp_mode(int ippMode);
int mixer_get_ipp_mode();
int mixer_get_mode();
int mixer_exit();
