// Start-up state of phoneui.
#pragma once

// True once phoneui has finished its start-up steps. Until then nothing goes to the media engine or the headset.
extern bool g_bAfterInit;
