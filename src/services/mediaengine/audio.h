#pragma once
#include <cstdint>

// Audio devices: which loudspeaker, earpiece or headset path is live, with its gains and equaliser.
// Positive errno values; a device request that fails ends the process.

struct PcmParam {  // sound path of a Bluetooth headset
    int32_t inSocket, outSocket;
    int32_t mtu, sampleRate;
};

struct AudioGains { int32_t value[5]; };
struct AudioEqualiser { uint8_t direction[2][520]; };
struct AudioParam {  // up to two devices of a mode
    AudioEqualiser equaliser[2];
    AudioGains gains[2];
};

struct AudioCallbacks {
    void (*ringEnd)(int zero);
    int (*band)(int zero);  // 0 narrowband, 1 wideband
    int (*param)(int ippMode, int band, AudioParam* out);
};

enum AudioLoop { AUDIO_LOOP_FOREVER = -1, AUDIO_LOOP_ONCE = 1 };

int audio_init(const AudioCallbacks* callbacks);
int audio_set_mode(int ippMode, const PcmParam* pcm);  // EIO: the Bluetooth path did not come up
int audio_apply_equ(int audioMode, int band);
int audio_apply_gain(int audioMode, int band);
int audio_mute(bool mute);
int audio_play_ring(int loop, const char* path);
int audio_stop_ring();
int audio_exit();
