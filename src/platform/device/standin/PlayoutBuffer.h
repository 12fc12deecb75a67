// Received sound that is not played yet, 100 ms at most. After a pause it delays the first sound by 40 ms, so that
// packets may be up to 40 ms late without a gap.
#pragma once
#include <vector>
#include "SoundStep.h"

class CPlayoutBuffer {
public:
    bool IsEmpty() const { return m_sound.empty(); }
    bool HasRoom() const { return m_sound.size() + kPacket <= kLimit; }
    void Add(const std::vector<int16_t>& sound);        // drops the oldest if full
    SoundStep Take();                                   // silence when there is none
    void Clear() { m_sound.clear(); }

private:
    static constexpr size_t kLimit = 10 * kStepSamples;
    static constexpr size_t kPacket = 4 * kStepSamples;     // the longest usual packet
    static constexpr int kDelaySteps = 4;

    std::vector<int16_t> m_sound;
    int m_delay = kDelaySteps;
};
