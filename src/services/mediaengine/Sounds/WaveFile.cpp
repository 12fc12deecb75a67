/*
 * Reads and writes WAVE headers in two variants, one for ring files and recordings and one for
 * files played on the codecs directly. Both readers take the chunks in file order up to the data
 * header, check names and values, and let LocateData record where the sound lies; the descriptor
 * then stands at the first sample. Both writers build the header as a list of pieces and write it
 * at the start of the file. The codec variant knows a "fact" chunk and allows fewer channels.
 */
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

// The last byte is the highest: 40 1F gives 0x1F40, which is 8000. The result has room for four
// bytes.
uint32_t LittleEndian(const uint8_t* bytes, int count)
{
    uint32_t value = 0;
    for (int i = count; i-- > 0;)
        value = value << 8 | bytes[i];
    return value;
}

// A short read counts as a failure, so a file that ends within its header is refused. A size of 0
// succeeds.
bool ReadFully(int fd, void* out, size_t size) { return read(fd, out, size) == static_cast<ssize_t>(size); }

struct Chunk {
    std::string id;
    uint32_t size = 0;
};

bool ReadChunk(int fd, Chunk& chunk)
{
    std::array<uint8_t, 8> head;
    if (!ReadFully(fd, head.data(), head.size()))
        return false;
    chunk.id.assign(head.begin(), head.begin() + 4);
    chunk.size = LittleEndian(&head[4], 4);
    return true;
}

// A chunk of odd size is followed by one byte of padding. G.726 recorders write "g726" in place of a "fact" size.
bool SkipChunk(int fd, const Chunk& chunk)
{
    // The letters "g726" as ReadChunk sees them: the bytes 67 37 32 36 read as a little-endian
    // number. Taken as a size they would lead far beyond the sound, so the four bytes of the
    // chunk's content are skipped instead.
    constexpr uint32_t kG726 = 0x36323767;
    // A size of 5 skips 6 bytes. It is widened before the padding is added, so that the largest
    // 32-bit size does not wrap to 0.
    const off_t size = chunk.id == "fact" && chunk.size == kG726 ? 4 : off_t{chunk.size} + chunk.size % 2;
    return lseek(fd, size, SEEK_CUR) >= 0;
}

// A chunk that is too short leaves the format empty.
bool ReadFormat(int fd, uint32_t size, WaveInfo& info)
{
    // The callers have limited the size to kFormatMax; otherwise a damaged file could ask for
    // gigabytes here. The whole chunk is read, although only its first 16 bytes are used, so that
    // the descriptor ends up behind it.
    std::vector<uint8_t> bytes(size);
    if (!ReadFully(fd, bytes.data(), size))
        return false;
    if (size < kFormatMin)
        return true;
    info.format = LittleEndian(&bytes[0], 2);
    info.channels = LittleEndian(&bytes[2], 2);
    info.sampleRate = LittleEndian(&bytes[4], 4);
    info.byteRate = LittleEndian(&bytes[8], 4);
    info.bits = LittleEndian(&bytes[14], 2);
    return true;
}

// Seeking and pacing divide by these values.
bool IsPlayable(const WaveInfo& info)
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
const Limit* Exceeded(const WaveInfo& info, const Limit (&limits)[Count])
{
    const Limit* found = std::find_if(limits, limits + Count, [&](const Limit& limit) {
        // A sample rate of 2^31 or more from the file is negative in WaveInfo and is caught by the
        // first test.
        return info.*limit.value < 0 || info.*limit.value > limit.maximum;
    });
    return found == limits + Count ? nullptr : found;
}

// Logs the first thing that is wrong: a name, then a value above its limit, then a zero.
// WriteWaveHeader passes correct names, so for it only the values matter. Just three letters of
// "fmt" are compared; the fourth may differ.
int CheckHeader(const std::string& riff, const std::string& format, const WaveInfo& info, const std::string& data)
{
    const struct { const char* error; bool isRight; const std::string& id; } names[] = {
        {"WAVE:riff name %s error\n", riff == "RIFF", riff},
        {"WAVE:format name %s error\n", format.compare(0, 3, "fmt") == 0, format},
        {"WAVE:data name %s error\n", data == "data", data}};
    for (const auto& name : names) {
        if (name.isRight)
            continue;
        EngineLog(LOG_IIPP, 3, name.error, name.id.c_str());
        return -EINVAL;
    }
    if (const Limit* limit = Exceeded(info, kFileLimits)) {
        EngineLog(LOG_IIPP, 3, limit->error, info.*limit->value);
        return -EINVAL;
    }
    if (!IsPlayable(info)) {
        EngineLog(LOG_IIPP, 3, "WAVE:wave file info invalid\n");
        return -EINVAL;
    }
    return 0;
}

// Stores the data size and the position after the data header. Data that extends beyond the end of the file is cut off
// there, but a data size above that of the whole file is refused.
bool LocateData(int fd, uint32_t size, WaveInfo& info, off_t& fileSize)
{
    struct stat status;
    const off_t offset = lseek(fd, 0, SEEK_CUR);
    fileSize = fstat(fd, &status) == 0 ? status.st_size : -1;
    // WaveInfo holds 32-bit positions, hence the upper limit. If fstat fails, the file size is -1,
    // which every data size exceeds. In a file of 1000 bytes whose sound begins at 44, a data size
    // of 980 is cut to 956, and one of 1200 is refused.
    if (fileSize > INT32_MAX || offset < 0 || size > fileSize)
        return false;
    info.dataOffset = offset;
    info.dataSize = std::min<off_t>(size, fileSize - offset);
    return true;
}

int ReadFailure(const char* text, int size)
{
    EngineLog(LOG_IIPP, 3, text, size);
    EngineLog(LOG_IIPP, 3, "WAVE:read wave head err\n");
    return -EFAULT;
}

// The reverse of LittleEndian: 8000 in four bytes is 40 1F 00 00. For 0 bytes the result is empty,
// which the header for linear PCM relies on.
std::string Number(uint32_t value, int bytes)
{
    std::string out;
    for (int i = 0; i < bytes; ++i)
        out += static_cast<char>(value >> 8 * i);
    return out;
}

struct Piece {
    const char* name;                           // of the driver's record, for the log
    const char* codecName;
    std::string bytes;
};

std::vector<Piece> HeaderPieces(const WaveInfo& info, int length, bool hasFact)
{
    // Formats other than linear PCM get two more bytes, written as zeros: the size of an extension
    // that is not there.
    const uint32_t formatSize = info.format == FORMAT_PCM ? 16 : 18;
    const int blockAlign = info.channels * info.bits / 8;
    // The RIFF size leaves out its own first 8 bytes: a header of 44 bytes and 8000 bytes of sound
    // give 8036. `length` must therefore be the total of all pieces, with the fact chunk if there
    // is one.
    std::vector<Piece> pieces = {
        {"riff_chunk_t", "RIFF_CHUNK", "RIFF" + Number(length + info.dataSize - 8, 4) + "WAVE"},
        {"format_head_t", "FORMAT_HEAD", "fmt " + Number(formatSize, 4)},
        {"format_chunk_t", "FORMAT_CHUNK",
         Number(info.format, 2) + Number(info.channels, 2) + Number(info.sampleRate, 4) + Number(info.byteRate, 4) +
             Number(blockAlign, 2) + Number(info.bits, 2) + Number(0, formatSize - 16)}};
    if (hasFact)
        pieces.push_back({"fact_chunk_t", "FACT_CHUNK", "fact" + Number(4, 4) + Number(info.dataSize, 4)});
    pieces.push_back({"data_chunk_t", "DATA_CHUNK", "data" + Number(info.dataSize, 4)});
    return pieces;
}

// The piece that could not be written, or null.
const Piece* WritePieces(int fd, const std::vector<Piece>& pieces)
{
    // Overwrites the start of the file, so a header of the same length can be written again once
    // the data size is known, without touching the sound behind it.
    lseek(fd, 0, SEEK_SET);
    for (const Piece& piece : pieces)
        if (write(fd, piece.bytes.data(), piece.bytes.size()) != static_cast<ssize_t>(piece.bytes.size()))
            return &piece;
    return nullptr;
}

bool IsCompanded(int format) { return format == FORMAT_ALAW || format == FORMAT_ULAW; }
}

int WaveHeaderLength(int format)
{
    if (format != FORMAT_PCM && !IsCompanded(format))
        EngineLog(LOG_IIPP, 3, "WAVE:unknown codec type %d\n", format);
    // The 28 bytes are 12 for RIFF, 8 for the format head and 8 for the data head, which makes 44
    // for linear PCM and 46 otherwise. An unknown format is logged but still gets 46.
    return (format == FORMAT_PCM ? 16 : 18) + 28;
}

int ReadWaveHeader(int fd, WaveInfo& info)
{
    Chunk riff, format, data;
    char wave[4];
    if (!ReadChunk(fd, riff) || !ReadFully(fd, wave, sizeof(wave)))
        return ReadFailure("WAVE:fail to read riff chunk size %d\n", 12);
    if (!ReadChunk(fd, format))
        return ReadFailure("WAVE:fail to read format head size %d error\n", 8);
    if (format.size > kFormatMax)
        return ReadFailure("WAVE:format chunk size %d error\n", format.size);
    WaveInfo found;
    if (!ReadFormat(fd, format.size, found))
        return ReadFailure("WAVE:fail to read format chunk size %d error\n", format.size);
    // Chunks between format and data are skipped. The loop also ends when a skip fails;
    // CheckHeader then refuses the name, as it is not "data".
    do {
        if (!ReadChunk(fd, data))
            return ReadFailure("WAVE:fail to read chunk size %d\n", 8);
    } while (data.id != "data" && SkipChunk(fd, data));
    if (CheckHeader(riff.id, format.id, found, data.id) != 0)
        return ReadFailure("WAVE:check wave head error\n", 0);
    off_t fileSize;
    if (!LocateData(fd, data.size, found, fileSize)) {
        EngineLog(LOG_IIPP, 3, "WAVE:data size %u > st size %lld\n", data.size, static_cast<long long>(fileSize));
        return -EFAULT;
    }
    // The caller's info changes only now, after all checks have passed.
    info = found;
    return 0;
}

int WriteWaveHeader(int fd, const WaveInfo& info)
{
    if (CheckHeader("RIFF", "fmt ", info, "data") != 0) {
        EngineLog(LOG_IIPP, 3, "WAVE:wav_check_head error\n");
        return -EINVAL;
    }
    // Kept in a variable because `failed` points into it.
    const auto pieces = HeaderPieces(info, WaveHeaderLength(info.format), false);
    if (const Piece* failed = WritePieces(fd, pieces)) {
        EngineLog(LOG_IIPP, 3, "WAVE:write %s error\n", failed->name);
        return -EFAULT;
    }
    return 0;
}

namespace {
int ReadCodecWave(int fd, WaveInfo& info)
{
    const auto failure = [](const char* text) {
        EngineLog(LOG_IAUD, 3, "%s", text);
        return -EINVAL;
    };
    Chunk riff, format, fact, data;
    char wave[4];
    if (!ReadChunk(fd, riff) || !ReadFully(fd, wave, sizeof(wave)))
        return failure("read riff chunk error\n");
    if (!ReadChunk(fd, format) || format.size > kFormatMax || !ReadFormat(fd, format.size, info))
        return failure("read format chunk size error\n");
    if (!ReadChunk(fd, data))
        return failure("read fact chunk error\n");
    // Only a fact chunk may stand between format and data here; another one in its place leads to
    // a name error.
    if (data.id == "fact") {
        fact = data;
        if (!SkipChunk(fd, fact) || !ReadChunk(fd, data))
            return failure("read data chunk error\n");
    }
    const struct { bool isRight; const char* error; } names[] = {
        {riff.id == "RIFF",                    "riff name error\n"},
        {format.id.compare(0, 3, "fmt") == 0,  "format name error\n"},
        {!fact.id.empty() || info.format == FORMAT_PCM, "fact name error\n"},
        {data.id == "data",                    "data name error\n"},
        {IsPlayable(info),                     "wave file info invalid\n"}};
    for (const auto& name : names)
        if (!name.isRight)
            return failure(name.error);
    if (const Limit* limit = Exceeded(info, kCodecLimits))
        return failure(limit->error);
    off_t fileSize;
    if (LocateData(fd, data.size, info, fileSize))
        return 0;
    EngineLog(LOG_IAUD, 3, "data size %u > st size %lld\n", data.size, static_cast<long long>(fileSize));
    return -EINVAL;
}
}

int OpenCodecWave(const char* path, WaveInfo& info)
{
    const int fd = open(path, O_RDONLY | O_CLOEXEC);
    if (fd < 0)
        return -1;
    // On success the descriptor passes to the caller, who has to close it; after a failure it is
    // closed here.
    if (ReadCodecWave(fd, info) == 0)
        return fd;
    EngineLog(LOG_IAUD, 3, "wav_check_head error\n");
    close(fd);
    return -1;
}

int WriteCodecWaveHeader(int fd, const WaveInfo& info)
{
    if (info.format != FORMAT_PCM && !IsCompanded(info.format)) {
        EngineLog(LOG_IAUD, 3, "unknown codec type %d\n", info.format);
        return -EINVAL;
    }
    // The lengths from WaveHeaderLength plus 12 bytes for the fact chunk, which is written for
    // linear PCM as well.
    const int length = info.format == FORMAT_PCM ? 56 : 58;
    if (const Piece* failed = WritePieces(fd, HeaderPieces(info, length, true))) {
        EngineLog(LOG_IAUD, 3, "write %s error\n", failed->codecName);
        return -EIO;
    }
    return 0;
}
