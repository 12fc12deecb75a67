#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>
#include "Sound.h"

namespace {
const WaveInfo kMulaw = {7, 1, 8000, 8000, 8, 0, 0};
const std::string kSound = Chunk("data", "0123456789");

int Read(const std::string& content, WaveInfo& info)
{
    const int fd = open(Write("/tmp/read.wav", content), O_RDONLY);
    const int error = ReadWaveHeader(fd, info);
    close(fd);
    return error;
}

std::string WaveOf(WaveInfo info, size_t formatSize = 16)
{
    return Riff(Chunk("fmt ", FormatOf(info, formatSize)) + kSound);
}

WaveInfo With(int32_t WaveInfo::*field, int value)
{
    WaveInfo info = kMulaw;
    info.*field = value;
    return info;
}
}

TEST(WaveFile, Finds_the_samples_among_other_chunks)
{
    const std::string format = Chunk("fmt ", FormatOf(kMulaw));
    const std::string odd = Chunk("LIST", "abc"), g726 = "fact" "g726" "1234";
    for (const std::string& content : {Riff(format + kSound), Riff(format + odd + kSound), Riff(format + g726 + kSound),
                                       Riff(format + kSound + odd + odd)}) {
        WaveInfo info;
        ASSERT_EQ(Read(content, info), 0);
        EXPECT_EQ(content.substr(info.dataOffset, info.dataSize), "0123456789");
        EXPECT_EQ(info.sampleRate, 8000);
    }
}

TEST(WaveFile, Accepts_only_valid_headers)
{
    const struct { const char* what; std::string content; bool isGood; } files[] = {
        {"the longest format chunk", WaveOf(kMulaw, 272), true},
        {"a longer one", WaveOf(kMulaw, 273), false},
        {"a short one", WaveOf(kMulaw, 14), false},
        {"the highest rate", WaveOf(With(&WaveInfo::sampleRate, 192000)), true},
        {"a higher rate", WaveOf(With(&WaveInfo::sampleRate, 192001)), false},
        {"a negative rate", WaveOf(With(&WaveInfo::sampleRate, -1)), false},
        {"no rate", WaveOf(With(&WaveInfo::sampleRate, 0)), false},
        {"no byte rate", WaveOf(With(&WaveInfo::byteRate, 0)), false},
        {"no bits", WaveOf(With(&WaveInfo::bits, 0)), false},
        {"65 bits", WaveOf(With(&WaveInfo::bits, 65)), false},
        {"no channels", WaveOf(With(&WaveInfo::channels, 0)), false},
        {"six channels", WaveOf(With(&WaveInfo::channels, 6)), true},
        {"seven channels", WaveOf(With(&WaveInfo::channels, 7)), false},
        {"more data than there is file", Riff(Chunk("fmt ", FormatOf(kMulaw)) + "data\xff\xff\xff\x7f" "01"), false},
        {"no data", Riff(Chunk("fmt ", FormatOf(kMulaw))), false},
        {"another kind of file", "RIFX" + WaveOf(kMulaw).substr(4), false},
        {"an empty file", "", false}};
    for (const auto& file : files) {
        WaveInfo info;
        EXPECT_EQ(Read(file.content, info) == 0, file.isGood) << file.what;
    }
}

TEST(WaveFile, A_written_header_is_read_correctly_by_sox_and_the_phone)
{
    for (int format : {1, 6, 7}) {
        const int bits = format == 1 ? 16 : 8;
        const WaveInfo info{format, 1, 8000, 8000 * bits / 8, bits, 800, WaveHeaderLength(format)};
        const int fd = open("/tmp/written.wav", O_RDWR | O_CREAT | O_TRUNC, 0600);
        ASSERT_EQ(WriteWaveHeader(fd, info), 0);
        ASSERT_EQ(ftruncate(fd, info.dataOffset + info.dataSize), 0);
        lseek(fd, 0, SEEK_SET);
        WaveInfo again;
        EXPECT_EQ(ReadWaveHeader(fd, again), 0);
        EXPECT_EQ(memcmp(&again, &info, sizeof(info)), 0);
        EXPECT_EQ(Output("soxi -V1 -s /tmp/written.wav"), std::to_string(800 * 8 / bits) + "\n");
        close(fd);
    }
}

TEST(WaveFile, Companded_files_need_a_fact_chunk)
{
    const std::string format = Chunk("fmt ", FormatOf(kMulaw)), fact = Chunk("fact", "1234");
    const WaveInfo pcm{1, 1, 8000, 16000, 16, 0, 0};
    const struct { std::string content; bool isGood; } files[] = {
        {Riff(format + fact + kSound), true},
        {Riff(format + kSound), false},
        {Riff(Chunk("fmt ", FormatOf(pcm)) + kSound), true},
        {Riff(Chunk("fmt ", FormatOf(With(&WaveInfo::channels, 3))) + fact + kSound), false}};
    for (const auto& file : files) {
        WaveInfo info;
        const int fd = OpenCodecWave(Write("/tmp/codec.wav", file.content), info);
        EXPECT_EQ(fd >= 0, file.isGood);
        if (fd < 0)
            continue;
        char first = 0;
        EXPECT_EQ(read(fd, &first, 1), 1);
        EXPECT_EQ(first, '0');
        close(fd);
    }

    const int written = open("/tmp/codec.wav", O_RDWR | O_TRUNC);
    ASSERT_EQ(WriteCodecWaveHeader(written, {7, 1, 8000, 8000, 8, 800, 0}), 0);
    ASSERT_EQ(ftruncate(written, 58 + 800), 0);
    WaveInfo again;
    const int read = OpenCodecWave("/tmp/codec.wav", again);
    EXPECT_EQ(lseek(read, 0, SEEK_CUR), 58);
    EXPECT_EQ(again.dataSize, 800);
    close(read);
    close(written);
}
