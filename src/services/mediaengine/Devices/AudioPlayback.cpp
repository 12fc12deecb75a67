/*
 * Plays ring files, at most one at a time, on a playback thread. PlayRing checks the request,
 * opens the file and hands it to PlaySamples, which sends it block by block through WriteSamples
 * and WriteTo to the codecs of the current mode. PlayRing and StopRing exclude each other by
 * m_mutex and both end a running ring through StopPlayback. PlaySamples does not take that mutex,
 * so it can be joined while the mutex is held.
 */
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>
#include "AudioLayer.h"
#include "Streams/DriverAccess.h"
#include "kdev.h"

namespace {
constexpr int kOnce = 1, kForever = -1;
constexpr size_t kBlock = 640;
constexpr std::chrono::milliseconds kBlockTime{20};

bool IsPlayableFormat(int format) { return format == 1 || format == 6 || format == 7; } // PCM, A-law, mu-law
}

int CAudioLayer::PlayRing(int loop, const char* path)
{
    if (loop != kOnce && loop != kForever)
        return -EINVAL;
    std::lock_guard<std::mutex> guard(m_mutex);
    EngineLog(LOG_IAUD, 6, "audio play ring filename %s loop %s\n", path,
              loop == kOnce ? "AUDIO_LOOP_ONCE" : "AUDIO_LOOP_FOREVER");
    // The old ring ends before the new file is tried, so it stays silent even if the open fails.
    StopPlayback();
    WaveInfo wave;
    const int file = OpenCodecWave(path, wave);
    if (file < 0) {
        EngineLog(LOG_IAUD, 3, "Open %s failed\n", path);
        return -EINVAL;
    }
    if (wave.dataSize > 0 && IsPlayableFormat(wave.format)) {
        // Set before the thread starts, or its loop could end at once. The thread gets its own
        // copy of wave and takes over file, which PlaySamples closes.
        m_isPlaying = true;
        m_playback = std::thread(&CAudioLayer::PlaySamples, this, file, wave, loop);
        return 0;
    }
    close(file);
    if (wave.dataSize == 0)
        EngineLog(LOG_IAUD, 3, "ring file %s is empty or err format\n", path);
    else
        EngineLog(LOG_IAUD, 3, "ring file Unknow type %d\n", wave.format);
    return -EINVAL;
}

int CAudioLayer::StopRing()
{
    std::lock_guard<std::mutex> guard(m_mutex);
    EngineLog(LOG_IAUD, 6, "audio stop ring\n");
    StopPlayback();
    return 0;
}

void CAudioLayer::StopPlayback()
{
    m_isPlaying = false;
    if (m_playback.joinable())
        m_playback.join();
}

void CAudioLayer::PlaySamples(int file, const WaveInfo& wave, int loop)
{
    const int end = wave.dataOffset + wave.dataSize;
    int position = wave.dataOffset;
    while (m_isPlaying && (position < end || loop == kForever)) {
        // With 1500 bytes of data at offset 44 the blocks are 640, 640 and 220; position is then
        // 1544, equal to end, and an endless ring goes back to 44.
        if (position == end)
            position = wave.dataOffset;
        uint8_t block[kBlock];
        const ssize_t size = pread(file, block, std::min<size_t>(kBlock, end - position), position);
        // A file shorter than its header claims ends even an endless ring here.
        if (size <= 0)
            break;
        if (!WriteSamples(block, size))
            std::this_thread::sleep_for(kBlockTime);            // no codec plays the block: waits for its duration
        position += size;
    }
    close(file);
    // Runs on the playback thread, also after a stop, so StopPlayback returns only when the
    // callback has.
    if (m_callbacks.ringEnd)
        m_callbacks.ringEnd(0);
}

// Writes to the codecs of the current mode; a group mode may have two of them.
bool CAudioLayer::WriteSamples(const uint8_t* samples, size_t size) const
{
    // Read anew for each block, so a new mode takes effect in the middle of a ring.
    const auto [first, second] = CodecsOf(m_mode);
    bool isHeard = first && WriteTo(first, samples, size, "halAudioWrite codec1 0x%x err %s\n");
    if (second && second != first)
        isHeard |= WriteTo(second, samples, size, "halAudioWrite codec2 0x%x err %s\n");
    return isHeard;
}

bool CAudioLayer::WriteTo(int32_t codec, const uint8_t* samples, size_t size, const char* error) const
{
    if (RequestWords(m_hal, HAL_SELECT_FOR_WRITE, codec, size) >= 0 && g_kdev.write(m_hal, samples, size) >= 0)
        return true;
    EngineLog(LOG_IAUD, 4, error, codec, strerror(errno));
    return false;
}
