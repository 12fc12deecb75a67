// What the engine reads from the phone's settings and profiles.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include "Devices/BoardParameters.h"
#include "Sounds/ToneTable.h"

// Groups of settings that the voice API applies.
enum ApplyMask : uint32_t {
    APPLY_DTMF          = 0x4,
    APPLY_SEND_GAINS    = 0x8,
    APPLY_SIDE_TONE     = 0x10,
    APPLY_COMFORT_NOISE = 0x20,
    APPLY_VAD           = 0x40,
    APPLY_ECHO          = 0x80,
    APPLY_JITTER        = 0x100,
    APPLY_ADAPTATION    = 0x200,                // applied by the message thread
    APPLY_CODEC         = 0x400,
    APPLY_TONES         = 0x800,
    APPLY_RTCP          = 0x1000,
    APPLY_CALLBACK      = 0x2000,
    APPLY_RESET         = 0x3000000,
    APPLY_ALL           = 0x3ffffff,
    APPLY_NO_PROFILE    = 0x3002800,
};

constexpr int kNotConfigured = -32768;

struct ModelFiles {
    const char* profile;
    const char* tones;
    const char* dtmf;
    const char* countryTones;
    const char* silence;                        // null: the model needs none
    const char* countryKey;                     // section of the tone file that names the country
};

struct HardwareVersion {
    int version = 0;
    int model = 0;
};

struct VoiceConfig {
    VoiceConfig();                              // the values without a profile

    HardwareVersion hardware;
    ModelFiles files{};
    uint32_t applyMask = 0;
    std::string dspImage;
    std::string tuningProfile;

    int dtmfDuration, dtmfMode, dtmfRelay;
    int sendGainHandsfree, sendGainHandset, sendGainHeadset;
    int sideTone;
    int comfortNoise, vad, echoCanceller;
    int jitterOn, jitterAdaptive, jitterMin, jitterMax, jitterNominal;  // ms
    int g726Packing;
    int adaptToRtp;
    int rtcp, rtcpInterval;                     // ms
    int flash;
    int noiseReceiveHandsfree, noiseSendHandsfree;
    int toneVolume, toneVolumeHandsfree, toneVolumeHandset, toneVolumeHeadset;
    int rtpKeepAlive, rtpSymmetrical;
    ToneTexts tones;

    int SendGain(int ippMode) const;
};

HardwareVersion ReadHardwareVersion();
ModelFiles FilesOfModel(int hardwareVersion);
bool vpm_load_profile(VoiceConfig& config);     // false when the file cannot be opened: everything stays as it is
