// Sound inside the endpoint: 8000 Hz, 16 bits, one channel, in steps of 10 ms.
#pragma once
#include <algorithm>
#include <array>
#include <cstdint>

constexpr int kSampleRate = 8000;
constexpr int kStepMs = 10;
constexpr int kStepSamples = kSampleRate / 1000 * kStepMs;
using SoundStep = std::array<int16_t, kStepSamples>;

inline int16_t ClipSample(int sample) { return static_cast<int16_t>(std::clamp(sample, -32768, 32767)); }

inline void MixInto(SoundStep& sum, const SoundStep& sound)
{
    for (size_t i = 0; i < sum.size(); ++i)
        sum[i] = ClipSample(sum[i] + sound[i]);
}
