// Keeps up to one second of the endpoint's sound for the recorder. The process has one instance.
#pragma once
#include <mutex>
#include <vector>
#include "SoundStep.h"

enum SoundSource { SOURCE_HEARD, SOURCE_MICROPHONE };

class CSoundCapture {
public:
    static CSoundCapture& Get();

    void Add(const SoundStep& heard, const SoundStep& microphone);
    void Enable(SoundSource source, bool on);
    void Flush(SoundSource source);
    std::vector<int16_t> Take(SoundSource source, size_t most);

private:
    struct Track {
        bool on = false;
        std::vector<int16_t> sound;
    };

    std::mutex m_mutex;
    Track m_tracks[2];
};
