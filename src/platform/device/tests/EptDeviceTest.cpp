// "/dev/ept0" as the media engine uses it.
#include "ept.h"

#include <atomic>
#include <fstream>
#include <random>
#include <thread>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include "FarEnd.h"
#include "Peer.h"
#include "Recorded.h"
#include "kdev.h"

using testing::ElementsAre;

namespace {

// Opens the endpoint for its own lifetime. The destructor closes the descriptor, so threads get
// the object by reference and must end before it does.
class CDevice {
public:
    CDevice() : m_fd(g_kdev.open("/dev/ept0", O_RDWR)) {}
    ~CDevice() { g_kdev.close(m_fd); }

    // Sends a request whose argument is the address of an array of words, one for each parameter.
    // Number 0x05 becomes request 0xc0044505. The C-style cast is needed because the words mix
    // pointers and integers.
    template <class... Word> int Ask(int number, Word... word) const
    {
        uintptr_t words[] = {(uintptr_t)word...};
        return g_kdev.ioctl(m_fd, 0xc0044500 + number, reinterpret_cast<uintptr_t>(words));
    }
    // For requests that take the value itself instead of an array, such as 0x07 with a stream id.
    int AskValue(int number, uintptr_t value) const { return g_kdev.ioctl(m_fd, 0xc0044500 + number, value); }
    // Request 0x05 writes the new stream's id through the first word; -1 is left if it is refused.
    int Create(const stream_parm& parm) const
    {
        int32_t id = -1;
        EXPECT_EQ(Ask(0x05, &id, &parm, 0), 0);
        return id;
    }

private:
    const int m_fd;
};

// Written on the event thread and read by the test. It starts at -1 because 0 is a payload type
// that the test waits for.
std::atomic<int> g_payloadType{-1};
void OnEvent(int event, int, int, int index)
{
    if (event == 28)
        g_payloadType = index;
}

// Loops until request 0x15 fails, which request 0x1b brings about. Word 1 of the block is the
// function registered with 0x0c, and words 2 to 5 are its arguments, so OnEvent runs on the thread
// that calls this.
void ReadEvents(const CDevice& device)
{
    std::vector<uintptr_t> buffer(100040 / sizeof(uintptr_t));
    while (device.AskValue(0x15, reinterpret_cast<uintptr_t>(buffer.data())) == 0)
        reinterpret_cast<EptCallback>(buffer[1])(buffer[2], buffer[3], buffer[4], buffer[5]);
}

}

TEST(EptDevice, Carries_a_call_on_its_own_thread)
{
    CDevice device;
    CFarEnd far;
    std::thread events(ReadEvents, std::cref(device));
    EXPECT_EQ(device.Ask(0x0c, 10, OnEvent), 0);
    EXPECT_EQ(device.Ask(0x00, 0, 0, 0), 0);
    device.Create(far.Block(0, 0));
    // 160 bytes are 20 ms of PCMU, and 0xff is its silence.
    far.Send(0, std::string(160, '\xff'));
    size_t packets = 0;
    // Receive() empties the socket, so the packets have to be added up over the repeated calls.
    EXPECT_TRUE(Eventually([&] { return (packets += far.Receive().size()) >= 5; }));
    EXPECT_TRUE(Eventually([] { return g_payloadType == 0; }));
    // Ends the loop in ReadEvents; join() would otherwise wait for ever.
    EXPECT_EQ(device.AskValue(0x1b, 0), 0);
    events.join();
}

// For example with "arecord" and "aplay" at the other ends.
TEST(EptDevice, Microphone_and_loudspeaker_may_be_pipes)
{
    const char *microphone = "/tmp/standin/mic", *loudspeaker = "/tmp/standin/speaker";
    mkdir("/tmp/standin", 0755);
    for (const char* path : {microphone, loudspeaker}) {
        // A file left over from an earlier run would make mkfifo fail.
        remove(path);
        ASSERT_EQ(mkfifo(path, 0600), 0);
    }
    CDevice device;
    CFarEnd far;
    const int32_t open = 1;
    device.Ask(0x01, 0, 7, &open);
    device.Ask(0x08, 0, device.Create(far.Block(0, 0)));
    device.Ask(0x00, 0, 0, 0);

    // Opening one end of a pipe blocks until somebody opens the other, so the device has to be
    // started before this.
    CDescriptor speaker(::open(loudspeaker, O_RDONLY)), voice(::open(microphone, O_WRONLY));
    char sound[160];
    EXPECT_EQ(read(speaker, sound, sizeof sound), 160);
    speaker.Close();                            // nobody reads any more, and the call goes on
    const std::string speech(1600, '\x20');
    EXPECT_EQ(write(voice, speech.data(), speech.size()), 1600);
    // Silence is sent as 0xff, so any other first byte shows that sound from the microphone has
    // reached the far end.
    EXPECT_TRUE(Eventually([&] {
        const auto packets = far.Receive();
        return std::any_of(packets.begin(), packets.end(), [](auto& packet) { return packet.payload[0] != '\xff'; });
    }));
    for (const char* path : {microphone, loudspeaker})
        remove(path);
}

TEST(EptDevice, Records_each_request)
{
    CDevice device;
    CFarEnd far;
    const stream_parm parm = far.Block(1, 8);
    const EptTone tone = {0, {-10, -13}, 1, 100};
    const EptToneProfile profile = {1, {{440, 8000}}, 1, {{1, 0, 1, 500}}};
    const int32_t gain = -1000;
    int32_t id, value;
    // Empties the log, so the comparison at the end sees the requests of this test alone.
    Recorded();
    EXPECT_EQ(device.Ask(0x01, 2, 1, &gain), 0);
    // Reads back the value set by 0x01. It changes nothing and has no entry in the log.
    EXPECT_EQ(device.Ask(0x03, 2, 1, &value), 0);
    EXPECT_EQ(value, gain);
    EXPECT_EQ(device.Ask(0x05, &id, &parm, 0), 0);
    EXPECT_EQ(device.Ask(0x06, id, &parm), 0);
    EXPECT_EQ(device.Ask(0x08, 2, id), 0);
    EXPECT_EQ(device.Ask(0x0a, id, id, 3, 0, 2), 0);
    EXPECT_EQ(device.Ask(0x0b, id, 5, &tone), 0);
    EXPECT_EQ(device.Ask(0x12, 18, &profile), 0);
    EXPECT_EQ(device.Ask(0x11, 1, 2), 0);
    EXPECT_EQ(device.AskValue(0x07, id), 0);
    // The second number is the request, followed by some of its words: for 0x12 only the 18, for
    // 0x11 none at all.
    EXPECT_THAT(Recorded(),
                ElementsAre("ept0 01 2 1 -1000", "ept0 05 0 1 20 0 0", "ept0 06 0 1 20 0", "ept0 08 2 0",
                            "ept0 0a 0 0 3 0 2", "ept0 0b 0 5 1 100", "ept0 12 18", "ept0 11", "ept0 07 0"));
}

TEST(EptDevice, Refuses_missing_streams_arguments_and_sockets)
{
    CDevice device;
    CFarEnd far;
    // Has to come before CloseNear(), as it copies the socket's number. Afterwards that number
    // refers to a closed socket, which is what "closed" needs.
    const stream_parm parm = far.Block(0, 0);
    far.CloseNear();
    const stream_parm closed = parm;
    stream_parm silent = parm, block;
    // Socket 0 means a stream without a network side, and such a stream is accepted.
    silent.rtpSocket = 0;
    const EptTone tone = {};
    int32_t id = 7;
    EXPECT_EQ(device.Ask(0x05, &id, &closed, 0), -1);
    EXPECT_EQ(id, 7);
    // Ids are given out from 0, and five streams are the limit: the sixth is refused.
    for (int expected = 0; expected < 5; ++expected)
        EXPECT_EQ(device.Create(silent), expected);
    EXPECT_EQ(device.Ask(0x05, &id, &silent, 0), -1);
    EXPECT_EQ(device.AskValue(0x07, 3), 0);
    EXPECT_EQ(device.AskValue(0x07, 3), -1);
    // One id that was just deleted, one past the last and one below the first.
    for (const int stream : {3, 5, -1}) {
        EXPECT_EQ(device.Ask(0x04, stream, 48, &block), -1);
        EXPECT_EQ(device.Ask(0x06, stream, &silent), -1);
        EXPECT_EQ(device.Ask(0x08, 0, stream), -1);
        EXPECT_EQ(device.Ask(0x09, 0, stream), -1);
        EXPECT_EQ(device.Ask(0x0a, 0, stream, 3, 0, 2), -1);
        EXPECT_EQ(device.Ask(0x0b, stream, 2, &tone), -1);
        EXPECT_EQ(device.Ask(0x16, stream, &block, 12, 0), -1);
    }
    // Here the array of words itself is missing.
    for (const int number : {0x00, 0x01, 0x03, 0x04, 0x05, 0x06, 0x08, 0x09, 0x0a, 0x0b, 0x0c, 0x12, 0x15, 0x16, 0x17})
        EXPECT_EQ(device.AskValue(number, 0), -1) << std::hex << number;
    // Now the array exists but the pointers in it are null. Stream 0 does exist, so the refusal is
    // due to the pointers.
    for (const int number : {0x01, 0x03, 0x04, 0x05, 0x06, 0x0b, 0x12, 0x16})
        EXPECT_EQ(device.Ask(number, 0, 0, 0, 0), -1) << std::hex << number;
    // The freed id is given out again, which also shows that the refused requests haven't used it
    // up.
    EXPECT_EQ(device.Create(silent), 3);
}

// The media engine sends faster than the sound is played: the endpoint makes it wait.
TEST(EptDevice, A_ring_tone_sent_too_fast_is_played_completely)
{
    mkdir("/tmp/standin", 0755);
    // Creates an empty ordinary file, so that only the sound of this test is counted.
    std::ofstream("/tmp/standin/speaker").flush();
    CDevice device;
    stream_parm parm = {};
    parm.cnxMode = 2;
    device.Ask(0x00, 0, 0, 0);
    const int stream = device.Create(parm);
    device.Ask(0x08, 2, stream);

    std::vector<uint8_t> packet;
    AppendRtpHeader(packet, {false, 0, 1, 0, 0});
    // 12 bytes of header and 160 samples. In PCMU 0x80 decodes to 32124, or 0x7D7C, so neither
    // byte of a played sample is zero.
    packet.resize(172, 0x80);
    for (int i = 0; i < 25; ++i)
        EXPECT_EQ(device.Ask(i == 0 ? 0x16 : 0x17, stream, packet.data(), packet.size(), 0), 0);

    // Counts the samples that aren't silent: bytes other than zero, two to a sample. Gaps written
    // as zeros don't matter, but a lost packet would leave the total below 25 * 160 = 4000.
    const auto heard = [] {
        std::ifstream file("/tmp/standin/speaker", std::ios::binary);
        const std::string sound{std::istreambuf_iterator<char>(file), {}};
        return std::count_if(sound.begin(), sound.end(), [](char byte) { return byte != 0; }) / 2;
    };
    EXPECT_TRUE(Eventually([&] { return heard() == 25 * 160; })) << heard();
}

TEST(EptDevice, Several_threads_can_create_and_delete_streams_at_once)
{
    CDevice device;
    device.Ask(0x00, 0, 0, 0);
    device.Ask(0x0c, 10, OnEvent);
    std::thread events(ReadEvents, std::cref(device));
    std::vector<std::thread> callers;
    for (unsigned caller = 0; caller < 4; ++caller) {
        callers.emplace_back([&device, caller] {
            // Each caller repeats its own sequence in every run. Seeds start at 1 because this
            // generator treats 0 like 1, which would give two callers the same sequence.
            std::minstd_rand random(caller + 1);
            CFarEnd far;
            const stream_parm parm = far.Block(random() % 2, 0);
            const EptTone tone = {0, {-10, -13}, static_cast<int32_t>(random() % 2), 20};
            stream_parm block;
            int32_t id, open = 1;
            // Results are ignored on purpose: another caller may have deleted the stream or taken
            // the last one, so a refusal is normal here. What counts is that all threads come to
            // an end.
            for (int i = 0; i < 500; ++i) {
                const int stream = random() % 5;
                far.Send(random() % 2, std::string(160, '\x20'));
                device.Ask(0x05, &id, &parm, 0);
                device.Ask(0x08, random() % 3, stream);
                device.Ask(0x01, random() % 3, 7, &open);
                device.Ask(0x0a, stream, random() % 5, 3, 0, random() % 2 * 2);
                device.Ask(0x0b, stream, random() % 20, &tone);
                device.Ask(0x04, stream, 48, &block);
                device.Ask(0x06, random() % 5, &parm);
                device.AskValue(0x07, random() % 5);
            }
        });
    }
    for (auto& caller : callers)
        caller.join();
    // Only after the callers are done, so that events are read for as long as they can arise.
    EXPECT_EQ(device.AskValue(0x1b, 0), 0);
    events.join();
}
