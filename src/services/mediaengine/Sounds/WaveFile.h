// Headers of WAVE files.
#pragma once
#include <cstdint>

struct WaveInfo {
    int32_t format = 0;                         // 1 linear PCM, 6 A-law, 7 mu-law, other codecs of the engine
    int32_t channels = 0;
    int32_t sampleRate = 0;
    int32_t byteRate = 0;
    int32_t bits = 0;                           // of one sample
    int32_t dataSize = 0;                       // bytes
    int32_t dataOffset = 0;                     // position of the first sample
};

// Header of a ring file or recording; `fd` is read from its beginning. 0, -EFAULT for a file that is no WAVE file, or
// -EINVAL.
int ReadWaveHeader(int fd, WaveInfo& info);
int WriteWaveHeader(int fd, const WaveInfo& info);              // the data offset is the header's length
int WaveHeaderLength(int format);

// ---- Not called in this phone

// Ring files that are played on the codecs directly have a "fact" chunk unless they are linear PCM.
// The open file, positioned at the first sample, or -1.
int OpenCodecWave(const char* path, WaveInfo& info);
int WriteCodecWaveHeader(int fd, const WaveInfo& info);         // 0, -EINVAL for an unknown format, or -EIO
