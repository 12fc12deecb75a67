// The endpoint step by step, without its thread.
#include "standin/SoftEndpoint.h"

#include <cstdio>
#include <fstream>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include "FarEnd.h"
#include "Files.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::string OutputOf(const std::string& command)
{
    std::string text;
    FILE* pipe = popen((command + " 2>&1").c_str(), "r");
    for (int c; (c = fgetc(pipe)) != EOF;)
        text += static_cast<char>(c);
    EXPECT_EQ(pclose(pipe), 0) << command << "\n" << text;
    return text;
}

// Loudness of one second of a file, after the effects; 1 is full scale.
double Loudness(const std::string& file, const std::string& effects = "")
{
    const std::string report = OutputOf("sox " + file + " -n " + effects + " trim 0.5 1 stat");
    const size_t at = report.find("RMS     amplitude:");
    return at == std::string::npos ? -1 : std::stod(report.substr(at + 18));
}

void ExpectKilohertz(const std::string& file)
{
    EXPECT_NEAR(Loudness(file), 0.355, 0.015) << file;
    EXPECT_LT(Loudness(file, "bandreject 1000 100"), 0.02) << file;        // nothing but the tone: no gap, no click
}

class CEndpointTest : public testing::Test {
protected:
    CEndpointTest()
    {
        mkdir("/tmp/standin", 0755);
        remove("/tmp/standin/mic");
        std::ofstream("/tmp/standin/speaker").flush();
        const int32_t open = 1;
        endpoint.SetParameter(0, 7, &open);
    }

    int Talk(const CFarEnd& far, int codec = 0, int payloadType = 0)
    {
        const int stream = endpoint.CreateStream(far.Block(codec, payloadType));
        endpoint.Attach(0, stream, true);
        return stream;
    }

    void Steps(int count)
    {
        while (count-- > 0)
            endpoint.Step(step++);
    }

    std::vector<std::array<int, 3>> Events()
    {
        endpoint.Events().Post(0, 0, 0);        // so that the loop ends
        std::vector<std::array<int, 3>> events;
        for (uintptr_t words[6]; endpoint.Events().Wait(words) && words[2] != 0;)
            events.push_back({static_cast<int>(words[2]), static_cast<int>(words[3]), static_cast<int>(words[5])});
        return events;
    }

    CSoftEndpoint endpoint;
    int64_t step = 0;
};

const std::string kMuLawSilence(160, '\xff');

}

TEST_F(CEndpointTest, Carries_a_tone_both_ways)
{
    const struct {
        int codec, payloadType;
        const char* format;
        size_t packet;
    } codecs[] = {
        {0,    0, "-t ul -r 8000 -c 1",                       160},
        {1,    8, "-t al -r 8000 -c 1",                       160},
        {13, 112, "-t raw -r 8000 -b 16 -e signed -B -c 1",   320},
        {46, 111, "-t raw -r 16000 -b 16 -e signed -B -c 1",  640},
    };
    const std::string local = "-t raw -r 8000 -b 16 -e signed -c 1 ", tone = " synth 2 sine 1000 gain -6";
    OutputOf("sox -n " + local + "/tmp/standin/mic" + tone);
    for (const auto& codec : codecs) {
        const std::string format = std::string(codec.format) + " ";
        OutputOf("sox -n " + format + "/tmp/sent" + tone);
        std::ofstream("/tmp/standin/speaker").flush();
        const std::string sent = ReadText("/tmp/sent");

        CFarEnd far;
        const int stream = Talk(far, codec.codec, codec.payloadType);
        std::ofstream heard("/tmp/heard");
        for (size_t at = 0; at < sent.size(); at += codec.packet) {
            far.Send(codec.payloadType, sent.substr(at, codec.packet));
            Steps(2);
            const auto packets = far.Receive();
            ASSERT_EQ(packets.size(), 1u);
            EXPECT_EQ(packets[0].payload.size(), codec.packet);
            EXPECT_EQ(packets[0].header.payloadType, codec.payloadType);
            heard << packets[0].payload;
        }
        heard.close();
        ExpectKilohertz(format + "/tmp/heard");
        ExpectKilohertz(local + "/tmp/standin/speaker");
        endpoint.DeleteStream(stream);
    }
}

TEST_F(CEndpointTest, Sequence_numbers_continue_until_the_stream_gets_another_socket)
{
    CFarEnd far;
    stream_parm parm = far.Block(0, 0);
    parm.sequence[0] = 65535;
    parm.ssrc[0] = 0x01020304;
    const int stream = endpoint.CreateStream(parm);
    const auto context = [&] {
        std::array<uint32_t, 2> words;
        endpoint.QueryStream(stream, 52, words.data());
        return words;
    };
    Steps(2);
    uint8_t first[12];
    ASSERT_EQ(recv(far.Socket(), first, sizeof first, MSG_DONTWAIT | MSG_TRUNC), 172);
    EXPECT_THAT(std::vector<int>(first, first + 4), ElementsAre(0x80, 0x80, 0xff, 0xff));      // marked as the first
    EXPECT_THAT(std::vector<int>(first + 8, first + 12), ElementsAre(1, 2, 3, 4));

    parm.sequence[0] = 500;
    parm.ssrc[0] = 5;
    EXPECT_EQ(endpoint.ModifyStream(stream, parm), 0);
    far.CloseNear();
    Steps(4);
    const auto packets = far.Receive();
    ASSERT_EQ(packets.size(), 2u);
    EXPECT_EQ(packets[0].header.sequence, 0);
    EXPECT_EQ(packets[1].header.timestamp - packets[0].header.timestamp, 160u);
    EXPECT_FALSE(packets[0].header.marker);

    EXPECT_EQ(endpoint.ModifyStream(stream, parm), -EBADF);         // the socket is closed by now; the call goes on
    Steps(2);
    EXPECT_EQ(far.Receive().size(), 1u);

    parm.rtpSocket = 0;
    EXPECT_EQ(endpoint.ModifyStream(stream, parm), 0);
    Steps(4);
    EXPECT_THAT(far.Receive(), IsEmpty());
    EXPECT_THAT(context(), ElementsAre(2, 0x01020304));

    CFarEnd other;
    parm.rtpSocket = other.Block(0, 0).rtpSocket;
    EXPECT_EQ(endpoint.ModifyStream(stream, parm), 0);
    Steps(2);
    EXPECT_THAT(context(), ElementsAre(500, 5));
}

TEST_F(CEndpointTest, Sends_a_digit_as_RTP_events_instead_of_sound)
{
    CFarEnd far;
    const int stream = Talk(far);
    Steps(2);
    EXPECT_EQ(endpoint.PlayTone(stream, 12, {0, {-10, -13}, 1, 50}), 0);       // "*"
    Steps(12);
    const auto packets = far.Receive();
    ASSERT_EQ(packets.size(), 7u);
    using namespace std::string_literals;
    const std::string payloads[] = {"\x0a\x0a\x00\xa0"s, "\x0a\x0a\x01\x40"s, "\x0a\x8a\x01\x90"s, "\x0a\x8a\x01\x90"s,
                                    "\x0a\x8a\x01\x90"s};
    for (int i = 0; i < 5; ++i) {
        const auto& [header, payload] = packets[i + 1];
        EXPECT_EQ(header.payloadType, 101);
        EXPECT_EQ(header.marker, i == 0);
        EXPECT_EQ(header.timestamp, packets[0].header.timestamp + 160);
        EXPECT_EQ(header.sequence, 2 + i);
        EXPECT_EQ(payload, payloads[i]);
    }
    EXPECT_EQ(packets[6].header.payloadType, 0);
    EXPECT_EQ(packets[6].header.timestamp, packets[0].header.timestamp + 6 * 160);
}

TEST_F(CEndpointTest, Reports_each_digit_once_and_each_new_payload_type)
{
    CFarEnd far;
    Talk(far);
    const auto digit = [&](char event, uint32_t time, int packets) {
        while (packets-- > 0)
            far.Send(101, {event, 10, 0, 100}, time);
    };
    far.Send(0, kMuLawSilence);
    far.Send(0, kMuLawSilence);
    digit(5, 1000, 4);
    digit(5, 2000, 1);
    digit(10, 3000, 2);
    digit(12, 4000, 1);
    digit(16, 5000, 1);                 // not a digit
    far.Send(8, kMuLawSilence);
    Steps(1);
    EXPECT_THAT(Events(), ElementsAre(std::array{28, 0, 0}, std::array{2, 0, 5}, std::array{2, 0, 5},
                                      std::array{2, 0, 14}, std::array{2, 0, 10}, std::array{28, 0, 8}));
}

TEST_F(CEndpointTest, An_encrypted_stream_or_unknown_codec_is_silent_but_still_reports_events)
{
    CFarEnd other, secret;
    Talk(other, 6, 18);
    stream_parm parm = secret.Block(0, 0);
    parm.srtp[0].enable = parm.srtp[1].enable = 1;
    endpoint.Attach(0, endpoint.CreateStream(parm), true);
    other.Send(18, std::string(20, 'x'));
    other.Send(101, std::string("\x01\x0a\x00\x64", 4));
    secret.Send(0, std::string(160, 'x'));
    secret.Send(101, "\x01xxx");        // encrypted: the digit is unknown
    Steps(10);
    EXPECT_THAT(Events(), ElementsAre(std::array{28, 0, 18}, std::array{2, 0, 1}, std::array{28, 1, 0}));
    EXPECT_THAT(other.Receive(), IsEmpty());
    EXPECT_THAT(secret.Receive(), IsEmpty());
    EXPECT_EQ(ReadText("/tmp/standin/speaker"), std::string(10 * 160, '\0'));
}

TEST_F(CEndpointTest, Buffers_at_most_100_ms_of_received_sound)
{
    CFarEnd far;
    Talk(far);
    for (int i = 0; i < 50; ++i)
        far.Send(0, std::string(160, '\x80' + i / 10));
    Steps(20);
    const std::string heard = ReadText("/tmp/standin/speaker");
    const auto first = heard.find_first_not_of('\0'), last = heard.find_last_not_of('\0');
    EXPECT_EQ(last + 1 - first, 1600u);         // only the last 100 ms of one second, which have one value
    EXPECT_EQ(heard.substr(first, 2), heard.substr(last - 1, 2));
}

TEST_F(CEndpointTest, Packets_from_another_host_are_played_only_while_the_peer_is_silent)
{
    CFarEnd peer, stranger;
    stranger.AttachAsStranger(peer);
    Talk(peer);
    const auto hearsStranger = [&](bool peerSends) {
        Steps(10);                              // until all that came before is played
        std::ofstream("/tmp/standin/speaker").flush();
        for (int i = 0; i < 30; ++i) {
            if (peerSends)
                peer.Send(0, kMuLawSilence);
            stranger.Send(0, std::string(160, '\x90'));
            Steps(2);
        }
        return ReadText("/tmp/standin/speaker").find_first_not_of('\0') != std::string::npos;
    };
    EXPECT_TRUE(hearsStranger(false));
    EXPECT_FALSE(hearsStranger(true));
    EXPECT_TRUE(hearsStranger(false));
}

TEST_F(CEndpointTest, The_microphone_is_heard_only_while_it_is_open)
{
    std::ofstream("/tmp/standin/mic") << std::string(160, '\x10');
    CFarEnd far;
    const int stream = Talk(far);
    const auto isHeard = [&] {
        Steps(4);
        return far.Receive().back().payload != kMuLawSilence;
    };
    const auto set = [&](int parameter, int32_t value) { endpoint.SetParameter(0, parameter, &value); };
    EXPECT_TRUE(isHeard());
    set(7, 0);
    EXPECT_FALSE(isHeard());
    set(7, 1);
    set(2, -1000);
    EXPECT_FALSE(isHeard());
    set(2, -10);
    EXPECT_TRUE(isHeard());
    endpoint.Attach(0, stream, false);
    EXPECT_FALSE(isHeard());
}

TEST_F(CEndpointTest, Joined_streams_hear_each_other)
{
    CFarEnd ann, bob, carl;
    const int streams[] = {Talk(ann), Talk(bob), Talk(carl)};
    const std::string annsVoice(160, '\x90');
    const auto hears = [&](const CFarEnd& far) { return far.Receive().back().payload == annsVoice; };
    const auto talk = [&] {
        for (int i = 0; i < 6; ++i) {
            ann.Send(0, annsVoice);
            Steps(2);
        }
    };
    endpoint.Join(streams[0], streams[1], true);
    endpoint.Join(streams[0], streams[0], true);
    talk();
    EXPECT_TRUE(hears(bob));
    EXPECT_FALSE(hears(ann));
    EXPECT_FALSE(hears(carl));
    endpoint.Join(streams[1], streams[0], false);
    talk();
    EXPECT_FALSE(hears(bob));
}

TEST_F(CEndpointTest, Plays_configured_tones_to_the_user_and_to_the_far_end)
{
    // 1000 Hz for 20 ms, then 10 ms of silence, and again
    const EptToneProfile beep = {1, {{1000, 8000}}, 2, {{1, 1, 1, 20}, {0, 0, 0, 10}}};
    EXPECT_EQ(endpoint.ConfigureTone(18, beep), 0);
    EptToneProfile broken = beep;
    broken.element[1].next = 2;
    EXPECT_EQ(endpoint.ConfigureTone(19, broken), -EINVAL);

    CFarEnd far;
    const int stream = Talk(far);
    const auto loudSteps = [](const std::string& sound) {
        std::string steps;
        for (size_t at = 0; at < sound.size(); at += 160)
            steps += sound.find_first_not_of('\0', at) < at + 160 ? '#' : '.';
        return steps;
    };
    endpoint.PlayTone(stream, 18, {0, {-10, -13}, 0, -1});
    Steps(7);
    endpoint.PlayTone(stream, 0, {1, {-10, -13}, 0, -1});
    Steps(1);
    endpoint.PlayTone(stream, 18, {0, {-10, -13}, 0, 10});
    Steps(2);
    endpoint.PlayTone(stream, 19, {0, {-10, -13}, 0, -1});
    Steps(1);
    EXPECT_EQ(loudSteps(ReadText("/tmp/standin/speaker")), "##.##.#.#..");
    for (const auto& packet : far.Receive())
        EXPECT_EQ(packet.payload, kMuLawSilence);

    endpoint.PlayTone(stream, 18, {0, {-10, -13}, 1, -1});
    Steps(3);
    EXPECT_NE(far.Receive().back().payload, kMuLawSilence);
}

TEST_F(CEndpointTest, Registers_of_the_echo_canceller_are_read_and_written_in_groups)
{
    const int32_t group[] = {930, 931, 5, 6}, beyond[] = {931, 932, 5, 6}, backwards[] = {6, 5, 1, 1};
    EXPECT_EQ(endpoint.SetParameter(2, 12, group), 0);
    EXPECT_EQ(endpoint.SetParameter(2, 12, beyond), -EINVAL);
    EXPECT_EQ(endpoint.SetParameter(2, 12, backwards), -EINVAL);
    int32_t read[5] = {929, 931};
    EXPECT_EQ(endpoint.QueryParameter(2, 12, read), 0);
    EXPECT_THAT(read, ElementsAre(929, 931, 0, 5, 6));
    int32_t kind = -1;
    EXPECT_EQ(endpoint.QueryParameter(2, 11, &kind), 0);
    EXPECT_EQ(kind, 2);
}
