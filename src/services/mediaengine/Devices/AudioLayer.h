// The audio devices: which loudspeaker, earpiece or headset is live, with its gains and equaliser.
// Results are 0 or a negative errno value; a device request that fails ends the process.
#pragma once
#include <array>
#include <atomic>
#include <functional>
#include <mutex>
#include <thread>
#include <utility>
#include "BoardInfo.h"
#include "Sounds/WaveFile.h"

struct PcmParameters { int32_t input, output, mtu, rate; };     // sound path of a Bluetooth headset

struct AudioParameters {                        // of up to two devices of a mode
    uint8_t equaliser[2][2][520];
    int32_t gain[2][5];
};

struct AudioCallbacks {
    std::function<void(int)> ringEnd;
    std::function<int()> band;                  // 0 narrowband, 1 wideband
    std::function<void(int ippMode, int band, AudioParameters&)> parameters;
};

class CAudioLayer {
public:
    CAudioLayer(const CBoardInfo& board, AudioCallbacks callbacks);
    ~CAudioLayer();
    CAudioLayer(const CAudioLayer&) = delete;

    int SetMode(int ippMode, const PcmParameters* pcm); // not 0 if the Bluetooth path fails, but the mode is set

    // ---- Not called in this phone

    int ApplyEqualiser(int audioMode, int band);
    int ApplyGain(int audioMode, int band);
    int Mute(bool mute);
    int PlayRing(int loop, const char* path);   // loop 1, or -1 for ever
    int StopRing();

private:
    struct Device {
        int32_t codec;
        int32_t registers[5];                   // selectors of the gain registers
    };

    int Band() const;
    AudioParameters ParametersOf(int audioMode, int band) const;
    void SetEqualiser(int audioMode, int band) const;
    void SetGain(int audioMode, int band) const;
    void MuteDevices(int audioMode) const;
    void WriteGains(const Device& device, const int32_t (&gains)[5]) const;
    void WriteEqualiser(const Device& device, const uint8_t (&pair)[2][520]) const;
    int SwitchPcm(int audioMode, const PcmParameters* pcm);
    void StopPcm();

    void StopPlayback();
    void PlaySamples(int file, const WaveInfo& wave, int loop);
    std::pair<int32_t, int32_t> CodecsOf(int audioMode) const;  // 0: none
    bool WriteSamples(const uint8_t* samples, size_t size) const;
    bool WriteTo(int32_t codec, const uint8_t* samples, size_t size, const char* error) const;

    std::mutex m_mutex;
    const AudioCallbacks m_callbacks;
    int m_hal;
    int m_pcmHook;                              // -1 without one
    bool m_pcmIsOn = false;
    std::array<Device, 4> m_devices{};
    std::atomic<int> m_mode;

    std::atomic<bool> m_isPlaying{false};
    std::thread m_playback;
};
