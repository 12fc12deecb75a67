#include "PlayoutBuffer.h"

void CPlayoutBuffer::Add(const std::vector<int16_t>& sound)
{
    m_vSound.insert(m_vSound.end(), sound.begin(), sound.end());
    if (m_vSound.size() > kLimit)
        m_vSound.erase(m_vSound.begin(), m_vSound.end() - kLimit);
}

SoundStep CPlayoutBuffer::Take()
{
    SoundStep step = {};
    if (m_vSound.empty()) {
        m_nDelay = kDelaySteps;
        return step;
    }
    if (m_nDelay > 0) {
        --m_nDelay;
        return step;
    }
    const auto end = m_vSound.begin() + std::min(m_vSound.size(), step.size());
    std::copy(m_vSound.begin(), end, step.begin());
    m_vSound.erase(m_vSound.begin(), end);
    return step;
}
