// Any bytes as a ring file: refused, or read as something that can be played.
#include <sys/mman.h>
#include <unistd.h>
#include <cstdint>
#include <cstdlib>
#include <string>
#include "EngineLog.h"
#include "Sounds/WaveFile.h"

static void check(int error, const WaveInfo& info, size_t size)
{
    if (error)
        return;
    const bool isSound = info.dataOffset > 0 && info.dataSize >= 0 && size_t(info.dataOffset) + info.dataSize <= size &&
                         info.byteRate > 0 && info.sampleRate > 0 && info.channels > 0 && info.bits > 0;
    if (!isSound)
        abort();
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static const int file = memfd_create("ring", 0);
    static const std::string path = "/proc/self/fd/" + std::to_string(file);
    static const int quiet = EngineLogSetLevel(LOG_ANY, 0);
    (void)quiet;
    if (ftruncate(file, size) != 0 || pwrite(file, data, size, 0) < 0)
        abort();
    WaveInfo info;
    lseek(file, 0, SEEK_SET);
    check(ReadWaveHeader(file, info), info, size);
    const int codecFile = OpenCodecWave(path.c_str(), info);
    check(codecFile < 0, info, size);
    close(codecFile);
    return 0;
}
