#include "WaveFile.h"
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <algorithm>
#include <array>
#include <cerrno>
#include <string>
#include <vector>
#include "EngineLog.h"

namespace {
constexpr size_t kFormatMin = 16, kFormatMax = 272;
enum { FORMAT_PCM = 1, FORMAT_ALAW = 6, FORMAT_ULAW = 7 };

uint32_t littleEndian(const uint8_t* bytes, int count)
{
    uint32_t value = 0;
    for (int i = count; i-- > 0;)
        value = value << 8 | bytes[i];
    return value;
}

bool readFully(int fd, void* out, size_t size) { return read(fd, out, size) == static_cast<ssize_t>(size); }

struct Chunk {
    std::string id;
    uint32_t size = 0;
};

bool readChunk(int fd, Chunk& chunk)
{
    std::array<uint8_t, 8> head;
    if (!readFully(fd, head.data(), head.size()))
        return false;
    chunk.id.assign(head.begin(), head.begin() + 4);
    chunk.size = littleEndian(&head[4], 4);
    return true;
}

// A chunk of odd size is followed by one byte of padding. Recorders of G.726 write their name where the size belongs.
bool skipChunk(int fd, const Chunk& chunk)
{
    constexpr uint32_t kG726 = 0x36323767;
    const off_t size = chunk.id == "fact" && chunk.size == kG726 ? 4 : off_t{chunk.size} + chunk.size % 2;
    return lseek(fd, size, SEEK_CUR) >= 0;
}

// A chunk that is too short leaves the format empty.
bool readFormat(int fd, uint32_t size, WaveInfo& info)
{
    std::vector<uint8_t> bytes(size);
    if (!readFully(fd, bytes.data(), size))
        return false;
    if (size < kFormatMin)
        return true;
    info.format = littleEndian(&bytes[0], 2);
    info.channels = littleEndian(&bytes[2], 2);
    info.sampleRate = littleEndian(&bytes[4], 4);
    info.byteRate = littleEndian(&bytes[8], 4);
    info.bits = littleEndian(&bytes[14], 2);
    return true;
}

// Seeking and pacing divide by these.
bool isPlayable(const WaveInfo& info)
{
    return info.channels > 0 && info.sampleRate > 0 && info.byteRate > 0 && info.bits > 0;
}

struct Limit {
    int32_t WaveInfo::*value;
    int maximum;
    const char* error;
};
constexpr Limit kFileLimits[] = {
    {&WaveInfo::bits,       64,     "WAVE:bit per sample %d more than 64\n"},
    {&WaveInfo::sampleRate, 192000, "WAVE:sample rate %d more than 192000\n"},
    {&WaveInfo::channels,   6,      "WAVE:channels %d more than 6\n"},
};
constexpr Limit kCodecLimits[] = {
    {&WaveInfo::bits,       64,     "bit per sample more than 64\n"},
    {&WaveInfo::sampleRate, 192000, "sample rate more than 192000\n"},
    {&WaveInfo::channels,   2,      "channels more than 2\n"},
};

template <size_t Count>
const Limit* exceeded(const WaveInfo& info, const Limit (&limits)[Count])
{
    const Limit* found = std::find_if(limits, limits + Count, [&](const Limit& limit) {
        return info.*limit.value < 0 || info.*limit.value > limit.maximum;
    });
    return found == limits + Count ? nullptr : found;
}

int checkHeader(const std::string& riff, const std::string& format, const WaveInfo& info, const std::string& data)
{
    const struct { const char* error; bool isRight; const std::string& id; } names[] = {
        {"WAVE:riff name %s error\n", riff == "RIFF", riff},
        {"WAVE:format name %s error\n", format.compare(0, 3, "fmt") == 0, format},
        {"WAVE:data name %s error\n", data == "data", data}};
    for (const auto& name : names) {
        if (name.isRight)
            continue;
        engineLog(LOG_IIPP, 3, name.error, name.id.c_str());
        return -EINVAL;
    }
    if (const Limit* limit = exceeded(info, kFileLimits)) {
        engineLog(LOG_IIPP, 3, limit->error, info.*limit->value);
        return -EINVAL;
    }
    if (!isPlayable(info)) {
        engineLog(LOG_IIPP, 3, "WAVE:wave file info invalid\n");
        return -EINVAL;
    }
    return 0;
}

// Takes the data size and the position behind the data header. A file that was cut short ends where it ends.
bool locateData(int fd, uint32_t size, WaveInfo& info, off_t& fileSize)
{
    struct stat status;
    const off_t offset = lseek(fd, 0, SEEK_CUR);
    fileSize = fstat(fd, &status) == 0 ? status.st_size : -1;
    if (fileSize > INT32_MAX || offset < 0 || size > fileSize)
        return false;
    info.dataOffset = offset;
    info.dataSize = std::min<off_t>(size, fileSize - offset);
    return true;
}

int readFailure(const char* text, int size)
{
    engineLog(LOG_IIPP, 3, text, size);
    engineLog(LOG_IIPP, 3, "WAVE:read wave head err\n");
    return -EFAULT;
}

std::string number(uint32_t value, int bytes)
{
    std::string out;
    for (int i = 0; i < bytes; ++i)
        out += static_cast<char>(value >> 8 * i);
    return out;
}

struct Piece {
    const char* name;         // of the driver's record, for the log
    std::string bytes;
};

std::vector<Piece> headerPieces(const WaveInfo& info)
{
    const uint32_t formatSize = info.format == FORMAT_PCM ? 16 : 18;
    const int blockAlign = info.channels * info.bits / 8;
    return {
        {"riff_chunk_t", "RIFF" + number(waveHeaderLength(info.format) + info.dataSize - 8, 4) + "WAVE"},
        {"format_head_t", "fmt " + number(formatSize, 4)},
        {"format_chunk_t",
         number(info.format, 2) + number(info.channels, 2) + number(info.sampleRate, 4) + number(info.byteRate, 4) +
             number(blockAlign, 2) + number(info.bits, 2) + number(0, formatSize - 16)},
        {"data_chunk_t", "data" + number(info.dataSize, 4)}};
}

// The piece that could not be written, or null.
const Piece* writePieces(int fd, const std::vector<Piece>& pieces)
{
    lseek(fd, 0, SEEK_SET);
    for (const Piece& piece : pieces)
        if (write(fd, piece.bytes.data(), piece.bytes.size()) != static_cast<ssize_t>(piece.bytes.size()))
            return &piece;
    return nullptr;
}
}

int waveHeaderLength(int format)
{
    if (format != FORMAT_PCM && format != FORMAT_ALAW && format != FORMAT_ULAW)
        engineLog(LOG_IIPP, 3, "WAVE:unknown codec type %d\n", format);
    return (format == FORMAT_PCM ? 16 : 18) + 28;
}

int readWaveHeader(int fd, WaveInfo& info)
{
    Chunk riff, format, data;
    char wave[4];
    if (!readChunk(fd, riff) || !readFully(fd, wave, sizeof(wave)))
        return readFailure("WAVE:fail to read riff chunk size %d\n", 12);
    if (!readChunk(fd, format))
        return readFailure("WAVE:fail to read format head size %d error\n", 8);
    if (format.size > kFormatMax)
        return readFailure("WAVE:format chunk size %d error\n", format.size);
    WaveInfo found;
    if (!readFormat(fd, format.size, found))
        return readFailure("WAVE:fail to read format chunk size %d error\n", format.size);
    do {
        if (!readChunk(fd, data))
            return readFailure("WAVE:fail to read chunk size %d\n", 8);
    } while (data.id != "data" && skipChunk(fd, data));
    if (checkHeader(riff.id, format.id, found, data.id) != 0)
        return readFailure("WAVE:check wave head error\n", 0);
    off_t fileSize;
    if (!locateData(fd, data.size, found, fileSize)) {
        engineLog(LOG_IIPP, 3, "WAVE:data size %u > st size %lld\n", data.size, static_cast<long long>(fileSize));
        return -EFAULT;
    }
    info = found;
    return 0;
}

int writeWaveHeader(int fd, const WaveInfo& info)
{
    if (checkHeader("RIFF", "fmt ", info, "data") != 0) {
        engineLog(LOG_IIPP, 3, "WAVE:wav_check_head error\n");
        return -EINVAL;
    }
    const auto pieces = headerPieces(info);
    if (const Piece* failed = writePieces(fd, pieces)) {
        engineLog(LOG_IIPP, 3, "WAVE:write %s error\n", failed->name);
        return -EFAULT;
    }
    return 0;
}

namespace {
int readCodecWave(int fd, WaveInfo& info)
{
    const auto failure = [](const char* text) {
        engineLog(LOG_IAUD, 3, "%s", text);
        return -EINVAL;
    };
    Chunk riff, format, fact, data;
    char wave[4];
    if (!readChunk(fd, riff) || !readFully(fd, wave, sizeof(wave)))
        return failure("read riff chunk error\n");
    if (!readChunk(fd, format) || format.size > kFormatMax || !readFormat(fd, format.size, info))
        return failure("read format chunk size error\n");
    if (!readChunk(fd, data))
        return failure("read fact chunk error\n");
    if (data.id == "fact") {
        fact = data;
        if (!skipChunk(fd, fact) || !readChunk(fd, data))
            return failure("read data chunk error\n");
    }
    const struct { bool isRight; const char* error; } names[] = {
        {riff.id == "RIFF",                    "riff name error\n"},
        {format.id.compare(0, 3, "fmt") == 0,  "format name error\n"},
        {!fact.id.empty() || info.format == FORMAT_PCM, "fact name error\n"},
        {data.id == "data",                    "data name error\n"},
        {isPlayable(info),                     "wave file info invalid\n"}};
    for (const auto& name : names)
        if (!name.isRight)
            return failure(name.error);
    if (const Limit* limit = exceeded(info, kCodecLimits))
        return failure(limit->error);
    off_t fileSize;
    if (locateData(fd, data.size, info, fileSize))
        return 0;
    engineLog(LOG_IAUD, 3, "data size %u > st size %lld\n", data.size, static_cast<long long>(fileSize));
    return -EINVAL;
}
}

int openCodecWave(const char* path, WaveInfo& info)
{
    const int fd = open(path, O_RDONLY | O_CLOEXEC);
    if (fd < 0)
        return -1;
    if (readCodecWave(fd, info) == 0)
        return fd;
    engineLog(LOG_IAUD, 3, "wav_check_head error\n");
    close(fd);
    return -1;
}
