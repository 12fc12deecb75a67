#include <gmock/gmock.h>
#include <cerrno>
#include <mutex>
#include "Devices/AudioLayer.h"
#include "Devices/AudioModes.h"
#include "Devices/Mixer.h"
#include "Peer.h"
#include "Recorded.h"
#include "Sound.h"
#include "Streams/DriverAccess.h"
#include "kdev.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
const KernelDevices kDevices = g_kdev;

class AudioLayer : public testing::Test {
protected:
    AudioLayer() { Recorded(); }
    Lines Gains() const
    {
        Lines lines;
        for (const std::string& line : Recorded("hal gain"))
            lines.push_back(line.substr(9));
        return lines;
    }

    const CBoardInfo board;
    AudioParameters parameters{};
    std::atomic<int> rings{0};
    CAudioLayer audio{board, {[this](int) { ++rings; }, [] { return 0; },
                              [this](int, int, AudioParameters& out) { out = parameters; }}};
    ~AudioLayer() override { g_kdev = kDevices; }
};
}

TEST_F(AudioLayer, Sets_the_third_gain_register_first_and_mutes_it_last)
{
    for (int i = 0; i < 5; ++i)
        parameters.gain[0][i] = i;
    EXPECT_EQ(audio.SetMode(IPP_HANDSET, nullptr), 0);
    EXPECT_THAT(Gains(), ElementsAre("520 2", "529 0", "521 1", "516 3", "528 4"));
    EXPECT_EQ(audio.SetMode(IPP_HANDSET, nullptr), 0);
    EXPECT_THAT(Recorded(), IsEmpty());
    audio.Mute(true);
    EXPECT_THAT(Gains(), ElementsAre("529 -1000", "521 -1000", "516 -1000", "528 -1000", "520 -1000"));
    EXPECT_EQ(audio.SetMode(8, nullptr), -22);
}

TEST_F(AudioLayer, Sets_both_devices_of_a_group)
{
    parameters.gain[0][0] = 1;
    parameters.gain[1][0] = 2;
    parameters.equaliser[0][0][0] = 9;
    audio.SetMode(IPP_GROUP_HANDSET, nullptr);
    const Lines asked = Recorded("hal");
    EXPECT_THAT(asked, testing::IsSupersetOf({"hal gain 529 1", "hal gain 273 2", "hal equaliser 2 1"}));
    EXPECT_THAT(asked, testing::Not(testing::Contains("hal equaliser 2 0")));   // unchanged, so not written
}

TEST_F(AudioLayer, Opens_and_closes_the_PCM_link_of_a_Bluetooth_headset)
{
    const PcmParameters pcm = {7, 8, 48, 8000};
    EXPECT_EQ(audio.SetMode(IPP_BLUETOOTH, &pcm), 0);
    EXPECT_THAT(Recorded("pcm"), ElementsAre("pcm 0x40084801 7 8", "pcm 0x40084802 48 8000", "pcm 0x40044800 1"));
    EXPECT_EQ(audio.SetMode(IPP_HANDSET, nullptr), 0);
    EXPECT_EQ(Recorded("pcm").front(), "pcm 0x40044800 0");

    EXPECT_NE(audio.SetMode(IPP_BLUETOOTH, nullptr), 0);
    audio.SetMode(IPP_NONE, nullptr);
    g_kdev.ioctl = [](int fd, unsigned long request, uintptr_t argument) {
        return request == PCM_PARAMETERS ? -1 : kDevices.ioctl(fd, request, argument);
    };
    EXPECT_NE(audio.SetMode(IPP_BLUETOOTH, &pcm), 0);
    EXPECT_THAT(Recorded("pcm"), ElementsAre("pcm 0x40084801 7 8", "pcm 0x40044800 0", "pcm 0x40084801 0 0"));
}

TEST_F(AudioLayer, Plays_a_ring_file_until_its_end_or_until_stopped)
{
    static std::atomic<size_t> written;
    written = 0;
    g_kdev.write = [](int, const void*, size_t size) { written += size; return static_cast<ssize_t>(size); };
    const WaveInfo pcm{1, 1, 16000, 32000, 16, 0, 0};
    Write("/tmp/tune.wav", Riff(Chunk("fmt ", FormatOf(pcm)) + Chunk("data", std::string(1000, 'x'))));
    audio.SetMode(IPP_GROUP_HEADSET, nullptr);
    EXPECT_EQ(audio.PlayRing(1, "/tmp/tune.wav"), 0);
    EXPECT_TRUE(Eventually([&] { return rings == 1; }));
    EXPECT_EQ(written, 2000u);                  // to both codecs of the group
    EXPECT_EQ(audio.PlayRing(-1, "/tmp/tune.wav"), 0);
    EXPECT_TRUE(Eventually([&] { return written > 8000; }));
    EXPECT_EQ(audio.StopRing(), 0);
    EXPECT_EQ(rings, 2);

    EXPECT_EQ(audio.PlayRing(2, "/tmp/tune.wav"), -22);
    EXPECT_EQ(audio.PlayRing(1, "/tmp/no-tune.wav"), -22);
    Write("/tmp/tune.wav", Riff(Chunk("fmt ", FormatOf(pcm)) + Chunk("data", "")));
    EXPECT_EQ(audio.PlayRing(1, "/tmp/tune.wav"), -22);
}

TEST(Mixer, Connects_the_ports_of_the_mode)
{
    const CBoardInfo board;
    CMixer mixer(board);
    Recorded();
    mixer.SetMode(IPP_GROUP_HANDSET);
    EXPECT_THAT(Recorded(), ElementsAre("amxr connect ept.bind1 audio.hs", "amxr connect audio.hs ept.bind1",
                                     "amxr connect ept.bind1 audio.hf"));
    mixer.SetMode(IPP_GROUP_HEADSET);
    EXPECT_THAT(Recorded(), ElementsAre("amxr disconnect ept.bind1 audio.hs", "amxr disconnect audio.hs ept.bind1",
                                     "amxr disconnect ept.bind1 audio.hf", "amxr connect ept.bind1 audio.hd",
                                     "amxr connect audio.hd ept.bind1", "amxr connect ept.bind1 audio.hf"));
    EXPECT_EQ(mixer.SetMode(IPP_GROUP_HEADSET), 0);
    EXPECT_EQ(mixer.SetMode(9), -22);
    EXPECT_THAT(Recorded(), IsEmpty());
    EXPECT_EQ(mixer.GetMode(), 5);
}

TEST(BoardInfo, Finds_a_device_by_name_if_the_buffer_has_room)
{
    BoardRecord record;
    EXPECT_EQ(bsc_query("handset", &record, sizeof(record)), 0);
    EXPECT_STREQ(record.port, "audio.hs");
    EXPECT_EQ(bsc_query("handset", &record, 0), -22);
    EXPECT_LT(bsc_query("loudspeaker", &record, sizeof(record)), 0);
    EXPECT_DEATH(CBoardInfo().Record(IPP_NONE), "");
}
