/*
 * Add appends at the end and Take removes one step from the front; neither locks, so callers must
 * not overlap.
 */
#include "PlayoutBuffer.h"

void CPlayoutBuffer::Add(const std::vector<int16_t>& sound)
{
    m_sound.insert(m_sound.end(), sound.begin(), sound.end());
    if (m_sound.size() > kLimit)
        m_sound.erase(m_sound.begin(), m_sound.end() - kLimit);
}

SoundStep CPlayoutBuffer::Take()
{
    SoundStep step = {};
    if (m_sound.empty()) {
        m_delay = kDelaySteps;
        return step;
    }
    // The first four calls with sound waiting return silence and the fifth plays. The delay starts
    // anew once a call finds the buffer empty.
    if (m_delay > 0) {
        --m_delay;
        return step;
    }
    // A last piece shorter than a step is followed by zeros.
    const auto end = m_sound.begin() + std::min(m_sound.size(), step.size());
    std::copy(m_sound.begin(), end, step.begin());
    m_sound.erase(m_sound.begin(), end);
    return step;
}
