// The audio devices around the endpoint.
#include <cstring>
#include <fcntl.h>
#include <gmock/gmock.h>
#include "Recorded.h"
#include "standin/SoundCapture.h"
#include "ept.h"
#include "kdev.h"

using testing::ElementsAre;

namespace {

template <class Record> int Ask(int fd, unsigned long request, const Record& record)
{
    return g_kdev.ioctl(fd, request, reinterpret_cast<uintptr_t>(&record));
}

int Find(int fd, unsigned long request, const char* name)
{
    int32_t id = -1;
    DeviceName record = {{}, &id};
    strcpy(record.name, name);
    return Ask(fd, request, record) == 0 ? id : -1;
}

using Words = uintptr_t[4];

}

TEST(BoardDriver, Reports_the_port_and_codec_of_the_four_audio_parts)
{
    const int fd = g_kdev.open("/dev/bsc", O_RDWR);
    const struct { const char *name, *port, *codec; int result; } parts[] = {
        {"speakerphone", "audio.hf", "codec1", 0}, {"handset",  "audio.hs",  "codec2", 0},
        {"headset",      "audio.hd", "codec3", 0}, {"pcm_hook", "audio.pcm", "codec4", 0},
        {"doorbell",     "",         "",      -1},
    };
    for (const auto& part : parts) {
        BoardRecord record = {};
        BoardRequest request = {{}, &record, sizeof record};
        strcpy(request.name, part.name);
        EXPECT_EQ(Ask(fd, 0xc0244282, request), part.result) << part.name;
        EXPECT_STREQ(record.port, part.port);
        EXPECT_STREQ(record.codec, part.codec);
        EXPECT_EQ(record.inputBits + record.outputBits, part.result == 0 ? 2u : 0u);
    }
    BoardRecord record = {};
    EXPECT_EQ(Ask(fd, 0xc0244282, BoardRequest{"handset", &record, 34}), 0);       // fills only these 34 bytes
    EXPECT_STREQ(record.codec, "co");
    EXPECT_EQ(Ask(fd, 0xc0244282, BoardRequest{"handset", nullptr, 34}), -1);
    g_kdev.close(fd);
}

TEST(MixerDriver, Records_each_connect_and_disconnect)
{
    const int fd = g_kdev.open("/dev/amxr", O_RDWR);
    const uintptr_t endpoint = Find(fd, 0x80244d30, "ept.bind0"), speaker = Find(fd, 0x80244d30, "audio.hf");
    EXPECT_NE(endpoint, speaker);
    EXPECT_EQ(Find(fd, 0x80244d30, "ept.bind0"), static_cast<int>(endpoint));
    Recorded();
    EXPECT_EQ(Ask(fd, 0x800c4d35, Words{endpoint, speaker, 4112}), 0);
    EXPECT_EQ(Ask(fd, 0x80084d36, Words{speaker, endpoint}), -1);
    EXPECT_EQ(Ask(fd, 0x80084d36, Words{endpoint, speaker}), 0);
    EXPECT_EQ(Ask(fd, 0x80084d36, Words{endpoint, speaker}), -1);
    EXPECT_EQ(Ask(fd, 0x800c4d35, Words{endpoint, 99, 4112}), -1);
    EXPECT_THAT(Recorded(), ElementsAre("amxr connect ept.bind0 audio.hf", "amxr disconnect audio.hf ept.bind0",
                                        "amxr disconnect ept.bind0 audio.hf", "amxr disconnect ept.bind0 audio.hf"));
    g_kdev.close(fd);
}

TEST(AudioHal, Stores_equaliser_settings_and_records_all_other_requests)
{
    const int fd = g_kdev.open("/dev/halaudio", O_RDWR);
    EXPECT_EQ(Find(fd, 0x80244143, "codec3"), 3);
    EXPECT_EQ(Find(fd, 0x80244143, "codec5"), -1);
    uint8_t written[520], read[520];
    memset(written, 7, sizeof written);
    Recorded();
    EXPECT_EQ(g_kdev.ioctl(fd, 0x4135, 1), 0);
    EXPECT_EQ(Ask(fd, 0x80084133, Words{259, static_cast<uintptr_t>(-1000)}), 0);
    EXPECT_EQ(Ask(fd, 0x8008413a, Words{3, 16000}), 0);
    EXPECT_EQ(Ask(fd, 0x800c413d, Words{3, 1, reinterpret_cast<uintptr_t>(written)}), 0);
    EXPECT_THAT(Recorded(), ElementsAre("hal mode 1", "hal gain 259 -1000", "hal rate 3 16000", "hal equaliser 3 1"));
    EXPECT_EQ(Ask(fd, 0x800c413c, Words{3, 1, reinterpret_cast<uintptr_t>(read)}), 0);
    EXPECT_EQ(memcmp(read, written, sizeof read), 0);
    EXPECT_EQ(Ask(fd, 0x800c413c, Words{3, 0, reinterpret_cast<uintptr_t>(read)}), 0);
    EXPECT_EQ(read[519], 0);
    EXPECT_EQ(g_kdev.write(fd, written, 520), 520);
    g_kdev.close(fd);

    const int hook = g_kdev.open("/dev/pcm_hook", O_RDWR);
    EXPECT_EQ(Ask(hook, 0x40084801, Words{5, 48}), 0);
    EXPECT_THAT(Recorded(), ElementsAre("pcm 0x40084801 5 48"));
    g_kdev.close(hook);
}

TEST(RecorderDriver, Delivers_received_and_sent_sound_at_the_sample_rate_of_the_device)
{
    const int fd = g_kdev.open("/dev/halaudio_rcd", O_RDWR);
    SoundStep heard, spoken;
    heard.fill(1);
    spoken.fill(2);
    int16_t samples[400];
    const auto take = [&](uintptr_t code, uintptr_t direction, uintptr_t bytes) {
        return Ask(fd, 0x80104D02, Words{code, direction, reinterpret_cast<uintptr_t>(samples), bytes});
    };
    CSoundCapture::Get().Add(heard, spoken);            // nobody records yet
    for (const uintptr_t direction : {0, 1})
        EXPECT_EQ(Ask(fd, 0x400C4D01, Words{1, direction, 1}), 0);
    EXPECT_EQ(take(1, 0, 640), 0);
    CSoundCapture::Get().Add(heard, spoken);
    EXPECT_EQ(take(1, 0, 640), 320);
    EXPECT_THAT(std::vector<int>(samples, samples + 160), testing::Each(1));
    EXPECT_EQ(take(3, 1, 100), 100);
    EXPECT_EQ(take(3, 1, 100), 60);
    EXPECT_THAT(std::vector<int>(samples, samples + 30), testing::Each(2));
    EXPECT_EQ(take(1, 2, 640), -1);
    for (const uintptr_t direction : {0, 1})
        EXPECT_EQ(Ask(fd, 0x400C4D01, Words{1, direction, 0}), 0);
    g_kdev.close(fd);
}
