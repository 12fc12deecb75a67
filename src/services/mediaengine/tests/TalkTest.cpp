#include <gmock/gmock.h>
#include <sched.h>
#include <sys/mount.h>
#include <filesystem>
#include "RunningEngine.h"
#include "standin.h"

using testing::HasSubstr;
using testing::Not;

namespace {
void SpeakInto(const char* path)
{
    std::filesystem::create_directories("/tmp/standin");
    std::ofstream file(path, std::ios::binary);
    for (int i = 0; i < 8000; ++i) {
        const int16_t sample = i / 4 % 2 ? 20000 : -20000;
        file.write(reinterpret_cast<const char*>(&sample), sizeof(sample));
    }
}

size_t OpenFiles()
{
    const std::filesystem::directory_iterator files("/proc/self/fd");
    return std::distance(begin(files), end(files));
}

class Talk : public testing::Test {
protected:
    Talk() { SpeakInto("/tmp/standin/mic"); }

    RunningEngine engine;
    FarEnd anna{20010};
    FarEnd bert{20012};
};
}

TEST_F(Talk, Carries_voice_both_ways)
{
    std::ofstream("/tmp/standin/speaker");
    engine.Tell(TALK_START, 7, anna.Call());
    EXPECT_TRUE(anna.Hears(true));
    EXPECT_TRUE(Eventually([&] {
        anna.Speak();
        usleep(20000);
        const std::string heard = ReadText("/tmp/standin/speaker");
        return heard.find_first_not_of('\0') != std::string::npos;
    }));
}

TEST_F(Talk, Sends_nothing_on_hold_and_continues_afterwards)
{
    engine.Tell(TALK_START, 7, anna.Call());
    ASSERT_TRUE(anna.Receive());
    engine.Tell(TALK_HOLD, 7, 1);
    anna.Drain();
    EXPECT_FALSE(anna.Receive(100));
    engine.Tell(TALK_HOLD, 7, 0);
    EXPECT_TRUE(anna.Hears(true));
}

TEST_F(Talk, RTP_sequence_numbers_continue_when_a_call_is_started_again)
{
    engine.Tell(TALK_START, 7, anna.Call());
    std::optional<HeardPacket> last = anna.Receive();
    engine.Tell(TALK_START, 7, 0);
    while (const auto packet = anna.Receive(100))
        last = packet;
    engine.Tell(TALK_START, 7, anna.Call());
    const auto next = anna.Receive();
    ASSERT_TRUE(last && next);
    EXPECT_EQ(next->sequence, last->sequence + 1);
    EXPECT_EQ(next->ssrc, last->ssrc);
}

TEST_F(Talk, Follows_the_far_end_to_another_address)
{
    FarEnd moved(20010);
    engine.Tell(TALK_START, 7, anna.Call());
    ASSERT_TRUE(anna.Receive());
    const size_t files = OpenFiles();
    engine.Tell(TALK_RESET, 7, moved.Call());
    EXPECT_TRUE(moved.Hears(true));
    engine.Tell(TALK_RESET, 7, bert.Call());
    EXPECT_TRUE(bert.Hears(true));
    EXPECT_EQ(OpenFiles(), files);
}

TEST_F(Talk, Sends_from_the_new_address_of_the_phone_if_only_that_has_changed)
{
    engine.Tell(TALK_START, 7, anna.Call());
    ASSERT_TRUE(anna.Receive());
    VOICE_PARAM call = anna.Call();
    strcpy(call.localIP, "127.0.0.2");
    engine.Tell(TALK_RESET, 7, call);
    EXPECT_TRUE(Eventually([&] {
        const auto packet = anna.Receive();
        return packet && packet->sender == "127.0.0.2";
    }, 3));
}

TEST_F(Talk, The_parties_of_a_conference_hear_each_other_even_after_one_has_left)
{
    FarEnd carl(20014);
    engine.Tell(TALK_MUTE, 0, 1);
    engine.Tell(TALK_START, 1, anna.Call());
    engine.Tell(TALK_START, 2, bert.Call());
    engine.Tell(TALK_CONFERECE, 2, 1);
    engine.Tell(TALK_START, 3, carl.Call());
    const auto hears = [](FarEnd& listener, FarEnd& speaker) {
        listener.Drain();
        for (int packets = 0; packets < 20; ++packets) {
            speaker.Speak();
            const auto packet = listener.Receive();
            if (packet && packet->IsLoud())
                return true;
        }
        return false;
    };
    EXPECT_TRUE(hears(anna, bert));
    EXPECT_TRUE(hears(carl, anna));

    engine.Tell(TALK_START, 1, 0);
    EXPECT_TRUE(hears(bert, carl));
    EXPECT_TRUE(hears(carl, bert));

    engine.Tell(TALK_CONFERECE, 0, 0);
    engine.Tell(TALK_START, 2, bert.Call());
    engine.Tell(TALK_START, 3, carl.Call());
    EXPECT_TRUE(bert.Hears(false));
    EXPECT_FALSE(hears(bert, carl));
}

TEST_F(Talk, The_second_call_is_connected_when_the_first_one_ends)
{
    engine.Tell(TALK_START, 1, anna.Call());
    engine.Tell(TALK_START, 2, bert.Call());
    engine.Tell(TALK_START, 1, 0);
    EXPECT_TRUE(bert.Hears(true));
}

TEST_F(Talk, A_call_with_invalid_parameters_is_refused_without_disturbing_others)
{
    engine.Tell(TALK_START, 1, anna.Call());
    ASSERT_TRUE(anna.Receive());
    const size_t files = OpenFiles();

    const struct {
        const char* fault;
        void (*spoil)(VOICE_PARAM&);
    } kFaults[] = {
        {"Unsupport diff encodec", [](VOICE_PARAM& call) { strcpy(call.audioDecCodec, "PCMA"); }},
        {"UNKNOW CODEC", [](VOICE_PARAM& call) {
             strcpy(call.audioEncCodec, "OPUS");
             strcpy(call.audioDecCodec, "OPUS");
             call.audioEncPayload = call.audioDecPayload = 120;
         }},
        {"SRTP parse err", [](VOICE_PARAM& call) { strcpy(call.audioSrtpEnc, "key"); }},
        {"Inval call param", [](VOICE_PARAM& call) { call.audioLocalPort = 20010; }},
        {"Inval call param", [](VOICE_PARAM& call) { call.dtmfPayload = 1000; }},
        {"ERR TALK_START 2", [](VOICE_PARAM& call) { strcpy(call.audioRemoteIP, "nowhere"); }},
        {"ERR TALK_START 2", [](VOICE_PARAM& call) { memset(&call, 'x', sizeof(call)); }},
    };
    for (const auto& row : kFaults) {
        SCOPED_TRACE(row.fault);
        const size_t before = RunningEngine::Log().size();
        VOICE_PARAM call = bert.Call();
        row.spoil(call);
        engine.Tell(TALK_START, 2, call);
        EXPECT_THAT(RunningEngine::Log().substr(before), HasSubstr(row.fault));
        EXPECT_FALSE(bert.Receive(0));
    }
    EXPECT_EQ(OpenFiles(), files);
    anna.Drain();
    EXPECT_TRUE(anna.Hears(true));
    engine.Tell(TALK_START, 2, bert.Call());
    EXPECT_TRUE(bert.Receive());
}

TEST_F(Talk, A_call_is_refused_if_no_stream_is_free_and_freed_streams_are_reused)
{
    for (int round = 0; round < 2; ++round) {
        for (int callId = 1; callId <= 9; ++callId)
            engine.Tell(TALK_START, callId, FarEnd(21000 + 2 * callId).Call());
        EXPECT_THAT(RunningEngine::Log(), HasSubstr("stream used out"));
        engine.Tell(TALK_START, -2, 0);
        engine.Tell(TALK_START, 20 + round, anna.Call());
        EXPECT_TRUE(anna.Receive());
        engine.Tell(TALK_START, 20 + round, 0);
    }
}

TEST_F(Talk, Keeps_keys_and_digits_out_of_the_log)
{
    VOICE_PARAM call = anna.Call();
    memset(call.audioSrtpEnc, 'K', sizeof(call.audioSrtpEnc));  // without a NUL at the end
    strcpy(call.audioSrtpDec, "SECRETKEY");
    engine.Tell(TALK_START, 1, call);
    EXPECT_THAT(RunningEngine::Log(), HasSubstr("enc-SRTP   :set"));
    EXPECT_THAT(RunningEngine::Log(), Not(HasSubstr("KKKK")));
    EXPECT_THAT(RunningEngine::Log(), Not(HasSubstr("SECRETKEY")));

    std::string logs[2];
    for (int digit = 0; digit < 2; ++digit) {
        const size_t before = RunningEngine::Log().size();
        engine.Tell(SEND_REMOTE_DTMF, 1, 64 + digit);
        engine.Tell(PLAY_LOCAL_DTMF, 0, digit);
        const auto log = [&] { return RunningEngine::Log().substr(before); };
        EXPECT_TRUE(Eventually([&] { return log().find("play digit local 0") != std::string::npos; }));
        logs[digit] = log();
        std::sort(logs[digit].begin(), logs[digit].end());      // the order varies: the second digit is sent later
    }
    EXPECT_EQ(logs[0], logs[1]);
}

// A second phone: its own root for messages and stand-ins, its own engine.
TEST(SecondPhone, DISABLED_calls)
{
    std::filesystem::create_directories("/tmp/second");
    ASSERT_EQ(unshare(CLONE_NEWNS), 0);
    ASSERT_EQ(mount("/tmp/second", "/tmp", nullptr, MS_BIND, nullptr), 0);
    SpeakInto("/tmp/standin/mic");
    std::ofstream("/tmp/standin/speaker");
    RunningEngine engine;
    VOICE_PARAM call = FarEnd(20020).Call();
    call.audioRemotePort = 20022;
    engine.Tell(TALK_START, 1, call);
    EXPECT_TRUE(
        Eventually([] { return ReadText("/tmp/standin/speaker").find_first_not_of('\0') != std::string::npos; }));
    EXPECT_TRUE(Eventually([] { return access("/tmp/done", F_OK) == 0; }));
}

TEST_F(Talk, Connects_two_phones)
{
    std::ofstream("/tmp/standin/speaker");
    Peer second("calls");
    VOICE_PARAM call = anna.Call();
    call.audioLocalPort = 20022;
    call.audioRemotePort = 20020;
    engine.Tell(TALK_START, 1, call);
    EXPECT_TRUE(
        Eventually([] { return ReadText("/tmp/standin/speaker").find_first_not_of('\0') != std::string::npos; }));
    std::ofstream("/tmp/second/done");
    EXPECT_TRUE(second.Succeeded());
}
