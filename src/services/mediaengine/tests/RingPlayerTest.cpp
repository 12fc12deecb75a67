/*
 * Plays generated WAV files and examines the RTP packets and events that the player hands to its
 * callback. Listener collects both, and the fixture ties it to the player. Sounds consist of
 * packets filled with one letter each, so the string from Heard() shows which parts were played
 * and in which order. Playing goes on after Play returns, so tests wait with Ends() before they
 * compare.
 */
#include <gmock/gmock.h>
#include <mutex>
#include "Peer.h"
#include "Sound.h"
#include "Sounds/RingPlayer.h"

using testing::ElementsAre;

namespace {
constexpr const char* kPath = "/tmp/ring.wav";
// The values are format, channels, samples per second, bytes per second and bits per sample; the
// tests leave the last two at 0.
const WaveInfo kMulaw = {7, 1, 8000, 8000, 8, 0, 0};
const WaveInfo kPcm = {1, 1, 16000, 32000, 16, 0, 0};

// `packets` packets of mu-law, each filled with its own letter: "a", "b", ...
std::string Letters(int packets, int size = 160)
{
    std::string sound;
    for (int i = 0; i < packets; ++i)
        sound += std::string(size, static_cast<char>('a' + i));
    return sound;
}

std::string RingOf(const WaveInfo& info, const std::string& sound)
{
    return Riff(Chunk("fmt ", FormatOf(info)) + Chunk("data", sound));
}

// The player calls it while the test reads, hence the mutex, and hence the getters return copies.
class Listener {
public:
    int operator()(int event, const void* data, int size)
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        if (event == RING_PACKET)
            m_packets.emplace_back(static_cast<const char*>(data), size);
        else
            m_events.push_back(event);
        // A negative result tells the player that the event is refused.
        return event == m_refused ? -1 : 0;
    }
    std::vector<std::string> Packets()
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        return m_packets;
    }
    std::vector<int> Events()
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        return m_events;
    }
    std::string Heard()                         // the letter of each packet
    {
        std::string letters;
        for (const std::string& packet : Packets())
            letters += packet.back();
        return letters;
    }
    // Call it before Play, since the mutex does not cover this write.
    void Refuse(int event) { m_refused = event; }

private:
    std::mutex m_mutex;
    std::vector<std::string> m_packets;
    std::vector<int> m_events;
    int m_refused = 0;
};

class Ring : public testing::Test {
protected:
    // The result of Open is ignored, because a file that cannot be used also makes Play fail.
    int Play(const std::string& content, int loops = 1)
    {
        player.Open(Write(kPath, content));
        return player.Play(loops);
    }
    // Needs a successful Play before it: that has reported RING_START, so the list is not empty,
    // and a RING_STOP of an earlier round is no longer the last event.
    bool Ends() { return Eventually([&] { return listener.Events().back() == RING_STOP; }); }

    Listener listener;
    // Declared after the listener, so it is destroyed first and cannot call a listener that is
    // gone.
    CRingPlayer player{[this](int event, const void* data, int size) { return listener(event, data, size); }, 1024};
};

int BigEndian(const std::string& packet, int at, int bytes)
{
    int value = 0;
    // The cast keeps bytes from 0x80 on from being extended with their sign.
    for (int i = 0; i < bytes; ++i)
        value = value << 8 | static_cast<uint8_t>(packet[at + i]);
    return value;
}
}

TEST_F(Ring, Plays_the_file_the_requested_number_of_times)
{
    // The 13 bytes at the end do not fill a packet of 160 and are left out in both rounds.
    ASSERT_EQ(Play(RingOf(kMulaw, Letters(3) + "half a packet"), 2), 0);
    ASSERT_TRUE(Ends());
    EXPECT_EQ(listener.Heard(), "abcabc");
    EXPECT_THAT(listener.Events(), ElementsAre(RING_START, RING_STOP));
    // The file stays open after its end, so it can be played again without Open.
    ASSERT_EQ(player.Play(1), 0);
    ASSERT_TRUE(Ends());
    EXPECT_EQ(listener.Heard(), "abcabcabc");
}

TEST_F(Ring, RTP_headers_count_packets_and_samples)
{
    ASSERT_EQ(Play(RingOf(kMulaw, Letters(3))), 0);
    ASSERT_TRUE(Ends());
    const auto packets = listener.Packets();
    ASSERT_EQ(packets.size(), 3u);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(packets[i].size(), 172u);
        // The first four bytes hold version 2, payload type 0 and the sequence number, which
        // starts at 1.
        EXPECT_EQ(BigEndian(packets[i], 0, 4), static_cast<int>(0x80000001u + i));
        // The timestamp grows by the 160 samples of a packet and already includes the first one.
        EXPECT_EQ(BigEndian(packets[i], 4, 4), 0x00A00000 + 160 * (i + 1));
        // The source identifier stays the same throughout a ring.
        EXPECT_EQ(packets[i].substr(8, 4), packets[0].substr(8, 4));
    }
}

TEST_F(Ring, The_file_format_determines_payload_type_and_packet_size)
{
    // The size is bytes per second times packet time: 32000 * 20 / 1000 = 640, and for format 4 it
    // is 800 * 30 / 1000 = 24.
    const struct { WaveInfo info; int payload, packetTime; size_t size; } cases[] = {
        {kPcm, 111, 20, 640},
        {{1, 1, 8000, 16000, 16, 0, 0}, 112, 20, 320},
        {{6, 1, 8000, 8000, 8, 0, 0}, 8, 20, 160},
        {{4, 1, 8000, 800, 1, 0, 0}, 4, 30, 24},
        {{102, 1, 8000, 4000, 4, 0, 0}, 102, 20, 80}};
    for (const auto& expected : cases) {
        // Without it, packets of the previous ring could still arrive after the count below is
        // taken and be mistaken for the new ones.
        player.Stop();                          // the previous ring
        const size_t before = listener.Packets().size();
        ASSERT_EQ(Play(RingOf(expected.info, std::string("\x12\x34") + Letters(1, 700))), 0);
        EXPECT_EQ(player.PayloadType(), expected.payload);
        EXPECT_EQ(player.PacketTime(), expected.packetTime);
        ASSERT_TRUE(Eventually([&] { return listener.Packets().size() > before; }));
        const std::string packet = listener.Packets()[before];
        EXPECT_EQ(packet.size(), 12 + expected.size);
        EXPECT_EQ(packet.substr(12, 2),
                  expected.info.format == 1 ? "\x34\x12" : "\x12\x34"); // samples in network order
    }
}

TEST_F(Ring, Resumes_at_the_position_that_was_set_during_a_pause)
{
    const WaveInfo slow = {7, 1, 8000, 160, 8, 0, 0};           // 160 bytes are a second
    player.Open(Write(kPath, RingOf(slow, Letters(5, 160))), 0, 20, 160);
    ASSERT_EQ(player.Play(1), 0);
    ASSERT_EQ(player.Pause(), 0);
    // How far the ring got before the pause depends on timing, so the test takes whatever was
    // heard as its starting point.
    const std::string before = listener.Heard();
    EXPECT_EQ(player.Seek(7), -14);
    EXPECT_EQ(player.Seek(-1), -14);
    // Positions are seconds: 3 * 160 = 480 bytes skip a, b and c, so d and e remain. The sound
    // lasts 5 seconds, which is why 7 is refused.
    EXPECT_EQ(player.Seek(3), 0);
    ASSERT_EQ(player.Resume(), 0);
    ASSERT_TRUE(Ends());
    EXPECT_EQ(listener.Heard(), before + "de");
    EXPECT_THAT(listener.Events(), ElementsAre(RING_START, RING_PAUSE, RING_RESUME, RING_STOP));
}

TEST_F(Ring, Refuses_files_that_it_cannot_play)
{
    // In 20 ms this rate yields 1 * 20 / 1000, rounded to 0 bytes, and the next one about 43
    // million. Neither makes a usable packet.
    const WaveInfo lazy = {7, 1, 8000, 1, 8, 0, 0};
    const WaveInfo greedy = {7, 1, 8000, 0x7fffffff, 8, 0, 0};
    const WaveInfo unknown = {2, 1, 8000, 8000, 8, 0, 0};
    const WaveInfo stereo = {1, 2, 8000, 32000, 16, 0, 0};
    const WaveInfo rough = {1, 1, 8000, 8000, 8, 0, 0};
    const WaveInfo disc = {1, 1, 44100, 44100, 16, 0, 0};
    const WaveInfo wide = {7, 1, 16000, 16000, 8, 0, 0};
    for (const WaveInfo& info : {lazy, greedy, unknown, stereo, rough, disc, wide})
        EXPECT_EQ(Play(RingOf(info, Letters(9))), -14) << info.format << " " << info.byteRate;
    // One byte less than a packet, so there is nothing to play.
    EXPECT_EQ(Play(RingOf(kMulaw, Letters(1, 159))), -14);
    EXPECT_EQ(Play("no sound at all"), -14);
    player.Open("/tmp/no-such-ring");
    // A file that could not be opened gives -22, unlike the -14 for one with unsuitable content.
    EXPECT_EQ(player.Play(1), -22);
    EXPECT_EQ(player.Stop(), -22);
    EXPECT_EQ(player.Resume(), -14);
    EXPECT_FALSE(player.IsOpen());
    EXPECT_TRUE(listener.Events().empty());
}

TEST_F(Ring, A_ring_is_not_played_if_the_listener_refuses_it)
{
    listener.Refuse(RING_START);
    EXPECT_EQ(Play(RingOf(kMulaw, Letters(3))), -14);
}

// Covers all 6 * 6 * 6 = 216 sequences of three commands. Their results do not matter; the player
// has to shut down cleanly from the state they leave.
TEST_F(Ring, Shuts_down_after_any_sequence_of_commands)
{
    int (*const commands[])(CRingPlayer&) = {
        [](CRingPlayer& ring) { return ring.Play(3); },
        [](CRingPlayer& ring) { return ring.Pause(); },
        [](CRingPlayer& ring) { return ring.Seek(0); },
        [](CRingPlayer& ring) { return ring.Resume(); },
        [](CRingPlayer& ring) { return ring.Stop(); },
        [](CRingPlayer& ring) { return ring.Resume(true); }};
    Write(kPath, RingOf(kMulaw, Letters(3)));
    for (const auto first : commands)
        for (const auto second : commands)
            for (const auto third : commands) {
                CRingPlayer other([](int, const void*, int) { return 0; }, 1024);
                other.Open(kPath, 0, 1, 8);
                for (const auto command : {first, second, third})
                    command(other);
            }
}
