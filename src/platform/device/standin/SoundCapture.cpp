#include "SoundCapture.h"

CSoundCapture& CSoundCapture::Get()
{
    static auto* capture = new CSoundCapture;       // never destroyed: endpoints run until the process ends
    return *capture;
}

void CSoundCapture::Add(const SoundStep& heard, const SoundStep& microphone)
{
    std::lock_guard lock(m_mutex);
    const SoundStep* steps[] = {&heard, &microphone};
    for (const auto source : {SOURCE_HEARD, SOURCE_MICROPHONE}) {
        auto& [on, sound] = m_tracks[source];
        if (!on)
            continue;
        if (sound.size() >= kSampleRate)
            sound.erase(sound.begin(), sound.begin() + kStepSamples);
        sound.insert(sound.end(), steps[source]->begin(), steps[source]->end());
    }
}

void CSoundCapture::Enable(SoundSource source, bool on)
{
    std::lock_guard lock(m_mutex);
    m_tracks[source] = {on, {}};
}

void CSoundCapture::Flush(SoundSource source)
{
    std::lock_guard lock(m_mutex);
    m_tracks[source].sound.clear();
}

std::vector<int16_t> CSoundCapture::Take(SoundSource source, size_t most)
{
    std::lock_guard lock(m_mutex);
    auto& sound = m_tracks[source].sound;
    const auto end = sound.begin() + static_cast<std::ptrdiff_t>(std::min(most, sound.size()));
    std::vector<int16_t> taken(sound.begin(), end);
    sound.erase(sound.begin(), end);
    return taken;
}
