// Gains and tuning of this board: one set serves all models. The voice profile replaces some of the gains.
#pragma once
#include <array>
#include <cstdint>
#include "AudioLayer.h"
#include "Streams/CallControl.h"

constexpr int kIppModes = 8;
constexpr int kVolumeSteps = 16;                // of every mode and band

class CBoardParameters {
public:
    bool Volume(int ippMode, int band, int step, VolumeGains& gains) const;     // false when there is no such step
    void Audio(AudioParameters& parameters) const;
    void SetSendGain(int ippMode, int band, int gain) { m_sendGains[band][ippMode] = gain; }
    void SetSideTone(int gain) { m_sideTone = gain; }

    const int32_t agc[12] = {1};
    const std::array<int32_t, 932> handsfreeTuning{};
    const std::array<int32_t, 17> handsetTuning{};

private:
    std::array<std::array<int32_t, kIppModes>, 2> m_sendGains{};
    int32_t m_sideTone = 0;
};
