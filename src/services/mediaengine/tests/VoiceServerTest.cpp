#include <gmock/gmock.h>
#include <climits>
#include <filesystem>
#include "Recorded.h"
#include "RunningEngine.h"
#include "Sound.h"
#include "Streams/DriverAccess.h"
#include "kdev.h"
#include "etlIni.h"

using testing::HasSubstr;
using testing::Not;

namespace {
class VoiceServer : public testing::Test {
protected:
    VoiceServer() { std::filesystem::create_directories("/config/user"); }

    // Sends the message and returns what the engine then writes to the file.
    std::string After(const char* path, uint32_t id, int wParam, int lParam, const std::string& data = "")
    {
        const size_t before = ReadText(path).size();
        engine.Tell(id, wParam, lParam, data);
        return ReadText(path).substr(before);
    }
    std::string Logged(uint32_t id, int wParam, int lParam, const std::string& data = "")
    {
        return After("/tmp/engine.log", id, wParam, lParam, data);
    }
    std::string Done(uint32_t id, int wParam, int lParam, const std::string& data = "")
    {
        return After("/tmp/standin/record", id, wParam, lParam, data);
    }

    RunningEngine engine;
    FarEnd anna{20010}, bert{20012};
};

void WriteRing(const char* path)
{
    std::string sound(16000, '\0');
    for (size_t i = 0; i < sound.size(); ++i)
        sound[i] = static_cast<char>(kLoud[i / 4 % 2]);
    Write(path, Riff(Chunk("fmt ", FormatOf({7, 1, 8000, 8000, 8, 0, 0}, 18)) + Chunk("data", sound)));
}

bool SpeakerSounds()
{
    std::ofstream("/tmp/standin/speaker");
    return Eventually([] { return ReadText("/tmp/standin/speaker").find_first_not_of('\0') != std::string::npos; }, 3);
}
}

TEST_F(VoiceServer, Refuses_invalid_messages_without_disturbing_a_call)
{
    engine.Tell(TALK_START, 1, anna.Call());
    const struct {
        uint32_t id;
        int wParam, lParam;
        std::string data, fault;
    } kMessages[] = {
        {TALK_START, 1, 2, "", "ERR TALK_START 2"},
        {TALK_START, 2, 1, "", "ERR TALK_START 2"},
        {TALK_START, 2, 1, std::string(1123, '1'), "ERR TALK_START 2"},
        {TALK_START, -1, 1, std::string(1124, '1'), "ERR TALK_START -1"},
        {TALK_START, 9, 0, "", "Unknow callid 0x9"},
        {TALK_RESET, 9, 1, std::string(1124, '1'), "invalid callid ro reset,9"},
        {TALK_RESET, 1, 1, std::string(1123, '1'), "ERR TALK_RESET 1"},
        {TALK_HOLD, 9, 1, "", "UNKWON callid 0x9"},
        {TALK_CONFERECE, 0, 0, "", "conf NOT start yet!"},
        {TALK_CONFERECE, 0, 7, "", "invalid param,7"},
        {SEND_REMOTE_DTMF, 1, 0, "", "invalid tone ,0"},
        {SEND_REMOTE_DTMF, 1, 64, std::string(4, '\7'), "INVAL dir"},
        {PLAY_LOCAL_DTMF, 0, INT_MAX, "", "INVAL digit"},
        {PLAY_TONE, 17, 1, "", "invalid tone id,17"},
        {PLAY_FILE, 9, 0, "", "invalid play param,9"},
        {PLAY_FILE, 1, 1, "", "ring param invalid"},
        {PLAY_FILE, 1, 1, "/tmp/none.wav", "ring play err: talk busy"},
        {SET_HANDSET_VOLUME, 1, 1, "", "should be removed!"},
        {OPEN_HANDSET_MODE, 0, 0, "", "invalid param,0"},
        {OPEN_GROUP_MODE, 1, 3, "", "invalid group param,3"},
        {OPEN_ONLYMIC_MODE, 0, 0, "", "invalid param,0"},
        {ECHO_TEST, 0, 0, "", "echo NOT start yet!"},
        {ECHO_TEST, 3, 0, "", "sock has not create"},
        {RECORD_FILE, 1, 0, "", "record param invalid"},
        {RECORD_FILE, 1, -5, "/tmp/a.wav", "record param invalid"},
        {RECORD_FILE, 5, 0, "", "invalid record param,5"},
        {0x70055, 1, 2, "", "unknown msg,00070055,00000001,00000002"},
        {BROAD_MSG_CONFIG_CHANGE, 1, 0, "", "config NOT ours"},
    };
    for (const auto& row : kMessages)
        EXPECT_THAT(Logged(row.id, row.wParam, row.lParam, row.data), HasSubstr(row.fault)) << std::hex << row.id;
    anna.Drain();
    EXPECT_TRUE(anna.Receive());
}

TEST_F(VoiceServer, A_second_instance_exits) { EXPECT_EQ(WEXITSTATUS(system("timeout 10 mediaengine")), 1); }

TEST_F(VoiceServer, Survives_any_message)
{
    for (uint32_t id = 0x70000; id <= 0x7001a; ++id) {
        for (const int wParam : {INT_MIN, -2, -1, 0, 1, 2, 3, 4, 64, INT_MAX}) {
            for (const int lParam : {INT_MIN, -1, 0, 1, 2, 3, 79, INT_MAX}) {
                engine.Tell(id, wParam, lParam);
                engine.Tell(id, wParam, lParam, std::string(1300, '\xee'));
            }
        }
    }
    engine.Tell(ECHO_TEST, 0, 0);
    engine.Tell(TALK_START, -2, 0);
    engine.Tell(TALK_START, 1, anna.Call());
    EXPECT_TRUE(anna.Receive());
}

TEST_F(VoiceServer, Opens_the_audio_path_of_each_mode)
{
    const struct {
        uint32_t id;
        int lParam;
        const char* path;
    } kModes[] = {
        {OPEN_HANDFREE_MODE, 0, "amxr connect ept.bind0 audio.hf"},
        {OPEN_HEADSET_MODE, 0, "amxr connect ept.bind1 audio.hd"},
        {OPEN_HANDSET_MODE, 0, "amxr connect ept.bind1 audio.hs"},
        {OPEN_GROUP_MODE, 1, "amxr connect ept.bind1 audio.hd"},
        {OPEN_GROUP_MODE, 0, "amxr connect ept.bind1 audio.hs"},
        {OPEN_GROUP_MODE, 2, "amxr connect audio.hd ept.bind1"},
    };
    for (const auto& row : kModes)
        EXPECT_THAT(Done(row.id, 1, row.lParam), HasSubstr(row.path));
}

TEST_F(VoiceServer, Refuses_a_volume_beyond_the_steps_of_the_mode)
{
    EXPECT_THAT(Done(SET_VOLUNE, 1, 10), HasSubstr("ept0 01 0 1 -10"));
    EXPECT_EQ(Done(SET_VOLUNE, 1, 16), "");
    EXPECT_EQ(Done(SET_VOLUNE, 1, -1), "");
    EXPECT_THAT(Done(OPEN_HEADSET_MODE, 1, 0), HasSubstr("ept0 01 1 1 -10"));
}

TEST_F(VoiceServer, Plays_tones_and_digits_to_the_user)
{
    EXPECT_THAT(Done(PLAY_TONE, 18, 1), HasSubstr("ept0 0b 0 18 0 -1"));
    EXPECT_THAT(Done(PLAY_TONE, 46, 1), HasSubstr("ept0 0b 0 20 0 -1"));
    EXPECT_THAT(Done(PLAY_TONE, 80, 1), HasSubstr("ept0 0b 0 23 0 200"));
    EXPECT_THAT(Done(PLAY_TONE, 0, 0), HasSubstr("ept0 0b 0 0 0 -1"));
    EXPECT_THAT(Done(PLAY_TONE, 69, 1), HasSubstr("ept0 0b 0 7 0 "));
    EXPECT_THAT(Done(PLAY_LOCAL_DTMF, 0, 15), HasSubstr("ept0 0b 0 13 0 "));
}

TEST_F(VoiceServer, Handles_other_messages_while_digits_are_queued)
{
    const auto type = [&](int callId, int digits) {
        const std::string toFarEnd("\2\0\0\0", 4);
        for (int digit = 0; digit < digits; ++digit)
            engine.Tell(SEND_REMOTE_DTMF, callId, ENGINE_TONE_DIGITS + digit, toFarEnd);
    };
    Lines seen;
    const auto isSeen = [&](const std::string& line) {
        const Lines more = Recorded("ept0");
        seen.insert(seen.end(), more.begin(), more.end());
        return std::find(seen.begin(), seen.end(), line) != seen.end();
    };
    const std::string digits[] = {"ept0 0b 0 2 1 100", "ept0 0b 0 3 1 100", "ept0 0b 0 4 1 100"};
    const std::string muted = "ept0 01 0 7 0";
    engine.Tell(TALK_START, 1, anna.Call());
    Recorded();
    type(1, 3);
    engine.Tell(TALK_MUTE, 1, 1);
    EXPECT_TRUE(Eventually([&] { return isSeen(digits[2]); }, 5));
    EXPECT_TRUE(isSeen(digits[0]) && isSeen(muted));
    EXPECT_LT(std::find(seen.begin(), seen.end(), muted), std::find(seen.begin(), seen.end(), digits[2]));

    type(1, 3);
    engine.Tell(TALK_START, 1, 0);
    engine.Tell(TALK_START, 2, bert.Call());
    Recorded();
    seen.clear();
    type(2, 1);                                 // queued after the remaining digits of the first call
    EXPECT_TRUE(Eventually([&] { return isSeen(digits[0]); }, 5));
    EXPECT_EQ(seen, Lines{digits[0]});
}

TEST_F(VoiceServer, Stops_the_tone_when_audio_arrives)
{
    engine.Tell(TALK_START, 1, anna.Call());
    EXPECT_THAT(Done(PLAY_TONE, 32, 3), HasSubstr("ept0 0b 0 20 0 -1"));
    EXPECT_TRUE(Eventually([&] {
        anna.Speak();
        return engine.Log().find("tone play last stop tone") != std::string::npos;
    }));
    EXPECT_THAT(Done(PLAY_TONE, 32, 3), Not(HasSubstr("ept0 0b 0 20")));
}

TEST_F(VoiceServer, Mutes_received_audio_only_while_a_tone_plays_in_the_call)
{
    engine.Tell(TALK_START, 1, anna.Call());
    EXPECT_THAT(Done(PLAY_TONE, 32, 2), HasSubstr("ept0 06 0 0 20 1"));
    EXPECT_THAT(Done(PLAY_TONE, 0, 0), HasSubstr("ept0 06 0 0 20 0"));
    EXPECT_THAT(Done(TALK_HOLD, 1, 1), HasSubstr("ept0 06 0 0 20 3"));
    EXPECT_THAT(Done(PLAY_TONE, 32, 2), Not(HasSubstr("ept0 06")));
    EXPECT_THAT(Done(PLAY_TONE, 0, 0), Not(HasSubstr("ept0 06")));
}

TEST_F(VoiceServer, Ending_all_calls_ends_the_conference)
{
    engine.Tell(TALK_CONFERECE, 0, 1);
    engine.Tell(TALK_START, -2, 0);
    EXPECT_THAT(Logged(TALK_CONFERECE, 0, 0), HasSubstr("conf NOT start yet!"));
}

TEST_F(VoiceServer, Switches_to_the_codec_that_the_far_end_sends)
{
    etlSetProfileInt("/config/user/vpm.cfg", "Profile", "rtp_adaptation", 1);
    engine.Tell(BROAD_MSG_CONFIG_CHANGE, ST_VOICE, 0);
    engine.Tell(TALK_START, 1, anna.Call());
    EXPECT_TRUE(Eventually([&] {
        anna.Speak(true, 8);
        const auto packet = anna.Receive();
        return packet && packet->payload == 8;
    }, 5));
    engine.Tell(TALK_START, 1, 0);
    unlink("/config/user/vpm.cfg");
}

TEST_F(VoiceServer, Reloads_the_tones_when_their_settings_change)
{
    std::ofstream("/config/user/vpm.cfg") << "[vpm_tone_Country]\nCountry=Custom\n[Tone Param]\nDial=!425/300\n";
    engine.Tell(BROAD_MSG_CONFIG_CHANGE, ST_TONES, 0);
    EXPECT_THAT(Done(PLAY_TONE, 18, 1), HasSubstr("ept0 0b 0 18 0 300"));
    unlink("/config/user/vpm.cfg");
}

TEST(VoiceSettings, Jitter_buffer_delays_are_limited_to_their_range)
{
    static const KernelDevices kDevices = g_kdev;
    static std::vector<int32_t> jitter;
    g_kdev.ioctl = [](int fd, unsigned long request, uintptr_t argument) {
        const auto* words = reinterpret_cast<const uintptr_t*>(argument);
        if (request == EPT_MODIFY_STREAM) {
            const auto& parm = *reinterpret_cast<const stream_parm*>(words[1]);
            jitter.assign(std::begin(parm.jitter), std::end(parm.jitter));
        }
        return kDevices.ioctl(fd, request, argument);
    };
    const struct { int adaptive, min, nominal, max; std::vector<int32_t> expected; } kCases[] = {
        {1, 0, 100, 350, {0, 60, 300, 100}},
        {1, 100, 80, 70, {0, 80, 80, 80}},
        {0, 60, 200, 300, {0, 200, 200, 200}},
    };
    std::filesystem::create_directories("/config/user");
    for (const auto& row : kCases) {
        const std::pair<const char*, int> kSettings[] = {
            {"Adaptive", row.adaptive}, {"Min", row.min}, {"Nominal", row.nominal}, {"Max", row.max}};
        for (const auto& [key, value] : kSettings)
            etlSetProfileInt("/config/user/vpm.cfg", "Jitter", key, value);
        const RunningEngine engine;
        engine.Tell(TALK_START, 1, FarEnd(20010).Call());
        EXPECT_EQ(jitter, row.expected) << row.nominal;
    }
    unlink("/config/user/vpm.cfg");
    g_kdev = kDevices;
}

TEST_F(VoiceServer, Plays_one_ring_file_after_the_other)
{
    WriteRing("/tmp/ring.wav");
    for (int time = 0; time < 2; ++time) {
        engine.Tell(PLAY_FILE, 1, 1, "/tmp/ring.wav");
        EXPECT_TRUE(SpeakerSounds());
    }
    engine.Tell(PLAY_FILE, 0, 0);
    engine.Tell(TALK_START, 1, anna.Call());
    EXPECT_TRUE(anna.Receive());
}

TEST_F(VoiceServer, Plays_the_default_ringtone_if_a_file_cannot_be_played)
{
    const WaveInfo stereo = {1, 2, 8000, 32000, 16, 0, 0};
    Write("/tmp/ring.wav", Riff(Chunk("fmt ", FormatOf(stereo)) + Chunk("data", std::string(32000, '\0'))));
    for (const char* path : {"/tmp/ring.wav", "/tmp/deleted.wav"}) {
        engine.Tell(PLAY_FILE, 1, 1, path);
        EXPECT_TRUE(SpeakerSounds()) << path;
        engine.Tell(PLAY_FILE, 0, 0);
    }
}

TEST_F(VoiceServer, Ends_a_recording_at_its_limit)
{
    engine.Tell(TALK_START, 1, anna.Call());
    engine.Tell(RECORD_FILE, 1, 4, "/tmp/short.wav");
    EXPECT_TRUE(Eventually([&] {
        anna.Speak();
        usleep(20000);
        return engine.Log().find("OVERFLOW DROP") != std::string::npos;
    }, 5));
    EXPECT_LE(ReadText("/tmp/short.wav").size(), 4096u + 44);
    engine.Tell(RECORD_FILE, 0, 0);
}

TEST_F(VoiceServer, Records_a_call_and_pauses_while_it_is_on_hold)
{
    engine.Tell(TALK_START, 1, anna.Call());
    engine.Tell(RECORD_FILE, 1, 0, "/tmp/talk.wav");
    EXPECT_TRUE(Eventually([&] {
        anna.Speak();
        usleep(20000);
        const std::string file = ReadText("/tmp/talk.wav");
        return file.size() > 44 && file.find_first_not_of('\0', 44) != std::string::npos;
    }));
    engine.Tell(TALK_HOLD, 1, 1);
    const size_t paused = ReadText("/tmp/talk.wav").size();
    usleep(50000);
    EXPECT_EQ(ReadText("/tmp/talk.wav").size(), paused);
    engine.Tell(TALK_RESET, 1, anna.Call());
    engine.Tell(OPEN_HANDFREE_MODE, 1, 0);
    EXPECT_TRUE(Eventually([&] { return ReadText("/tmp/talk.wav").size() > paused; }));
    engine.Tell(RECORD_FILE, 0, 0);
}
