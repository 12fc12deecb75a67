/*
 * Drives the voice functions as the GUI does and checks what reaches the media engine, the
 * wireless adapter and the lamps. A second process plays the engine and writes each message as
 * text to a file, from which Sent returns what is new. Doubles of other libraries answer from a
 * few flags and note their calls in g_told. The phone, its settings and the engine process live on
 * from test to test, so tests put back what they change. The last test uses a real engine instead
 * and measures the sound that it plays.
 */
#include <gmock/gmock.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <string>
#include <thread>
#include <vector>
#include "Bluetooth.h"
#include "CommonAPI.h"
#include "GuiThread.h"
#include "InputHook.h"
#include "Manager/VoiceManager.h"
#include "MessageText.h"
#include "Peer.h"
#include "TalkUI.h"
#include "TestMode.h"
#include "UIManager.h"
#include "callcore.h"
#include "configParser.h"
#include "etlFile.h"
#include "keypanel.h"
#include "lamps.h"
#include "phonekit.h"
#include "startup.h"
#include "trace.h"

using testing::StartsWith;

// Doubles of other libraries: what they return, and what they were asked to do.
static bool g_call = false, g_ringing = false, g_talking = false, g_held = false;
// Tests compare the whole list, so order and repetition count. SetUp empties it.
static std::vector<std::string> g_told;
static void Tell(const std::string& text) { g_told.push_back(text); }

bool talkLogic_SessionExist(bool) { return g_call; }
bool talkLogic_IsSessionInTalking() { return g_talking; }
// A held call makes this false while talkLogic_IsSessionPlayingRing stays true, which is how a
// test sets up one call ringing beside another on hold.
bool talkLogic_IsAllSessionRinging() { return g_ringing && !g_held; }
bool talkLogic_IsSessionPlayingRing() { return g_ringing; }
bool talkLogic_IsPlayKeyDTMF(int) { return true; }
bool talkLogic_GetMuteStatus() { return false; }
void talkLogic_GetTalkAndColorRingbackStatus(bool& talk, bool& ringback) { talk = g_talking, ringback = false; }
bool IsDigitKey(int key) { return key >= '0' && key <= '9'; }
// The caller's string is changed as well as returned.
std::string CommonUnits_Hide2Real(std::string& path, PHFileType)
{
    return path = CommonAPI_TranslateString(path, "Resource:", "/phone/resource/sysdata/sound/");
}
void CommonUnits_AddStatus(int id, const std::string&) { Tell("status " + std::to_string(id)); }
void CommonUnits_RemoveStatus(int) {}
void Bluetooth_HSPlayRing() { Tell("bluetooth rings"); }
void Bluetooth_HSStopRing() {}
void talkUI_UpdateChannelIcon() {}
bool UIManager_IsInIdle() { return true; }
bool UIManager_IsInTalk() { return true; }
bool TestMode_IsTestRunning() { return false; }
int dsskey_EHSCtrl(int index, int command)
{
    Tell("ehs " + std::to_string(index) + " " + std::to_string(command));
    return 0;
}
// Only switching on is noted, so a lamp that goes out does not disturb the exact comparisons of
// g_told.
int ledlamp::ledlamp_PostEvent(LAMP_EVENTTYPE event, bool on)
{
    if (on)
        Tell("lamp " + std::to_string(event));
    return 1;
}

// A fake media engine in another process, which records the messages that it gets.
TEST(Peer, DISABLED_media_engine)
{
    // The DISABLED_ prefix keeps an ordinary test run from entering this body, which would block
    // in msgDefaultThreadRun. It is meant for the process that Peer starts.
    msgRegistWorkThread("vaServer", [](msgObject& msg) {
        // Opened once per process and for appending. An engine that is started again continues
        // after the old text, so the read position kept in Sent remains valid.
        static FILE* log = fopen("/tmp/engine", "a");
        // The reply tells Sent that the engine has reached this message. It is not written to the
        // log.
        if (msg.id == 1)
            return msg.ReplyMessage(1);
        if (msg.id < TALK_START || msg.id > LOOP_TEST)
            return 0;
        // The first four bytes of the payload, or 0 if it is shorter. They are printed in hex
        // after the payload's size: a conference of calls 7 and 8 gives [8:7], two ids of four
        // bytes with 7 first.
        const int32_t first = msg.GetExtraSize() >= 4 ? *static_cast<int32_t*>(msg.GetExtraData()) : 0;
        fputs(MessageText(msg.id, msg.wParam, msg.lParam).c_str(), log);
        if (msg.id == PLAY_FILE && msg.GetExtraSize())
            fprintf(log, "%s", static_cast<char*>(msg.GetExtraData()));
        else if (msg.GetExtraSize())
            fprintf(log, "[%d:%x]", msg.GetExtraSize(), first);
        fputc(' ', log);
        // Without the flush the text would stay in this process's buffer and the test would read
        // an old file.
        return fflush(log);
    });
    msgDefaultThreadRun();
}

// Shares one GUI thread and one engine among its tests, because the voice manager is a single
// instance that cannot be made anew for each of them.
class Voice : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        s_gui = new GuiThread;
        g_engine = new Peer("media_engine");
        // The engine is another process and needs time to register. Messages sent before that
        // would have no receiver.
        ASSERT_TRUE(Eventually([] { return msgGetThreadByName("vaServer") != 0; }));
        // Set before voice_Init, since nothing goes to the engine while it is false.
        g_bAfterInit = true;
        voice_Init();
    }
    static void TearDownTestSuite()
    {
        delete g_engine;
        delete s_gui;
    }
    void SetUp() override
    {
        g_call = g_ringing = g_talking = g_held = false;
        // Going through hands-free to idle brings the phone to the same channel whatever the last
        // test left behind. The messages this causes are then read and thrown away, and g_told is
        // cleared last because switching may add to it.
        voice_SwitchChannel(CHANNEL_HANDFREE);
        voice_SwitchChannel(CHANNEL_IDLE);
        Sent();
        g_told.clear();
    }

    // The messages that the engine has got since Sent was last called.
    static std::string Sent()
    {
        // Shared by all tests, as the log only grows. If 40 characters have been read, the next
        // call returns the text from position 40 on. A log that became shorter would make substr
        // throw.
        static size_t seen = 0;
        // Waits for the engine's answer before reading, so that messages sent earlier are already
        // in the file.
        EXPECT_EQ(msgSendMsgToThread(msgGetThreadByName("vaServer"), 1, 0, 0), 1);
        EtlText all;
        etlDumpTextFileA("/tmp/engine", all);
        const std::string fresh = std::string(all).substr(seen);
        seen += fresh.size();
        return fresh;
    }
    static inline GuiThread* s_gui = nullptr;
    // Static and replaceable, because one test stops the engine and starts another in its place.
    static Peer* g_engine;
};
Peer* Voice::g_engine;

TEST_F(Voice, The_audio_device_follows_keys_and_channel_requests)
{
    g_call = true;
    voice_SwitchChannel(CHANNEL_TALK);
    // Each entry is the message with its two parameters, followed by a space, so an extra or
    // missing message fails the comparison.
    EXPECT_EQ(Sent(), "speaker(1,0) volume(1,8) ");
    EXPECT_TRUE(voice_OnChannelKeyPress(PHONE_KEY_OFF_HOOK));
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HANDSET);
    voice_SwitchChannel(CHANNEL_GROUP);
    voice_SwitchChannel(CHANNEL_GROUP);                     // again: back to the handset
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HANDSET);
    voice_SwitchChannel(CHANNEL_HANDFREE_MUTED);
    // Drops the messages so far, so that the next check sees only the change to the handset.
    Sent();
    voice_SwitchChannel(CHANNEL_HANDSET);
    // The order matters here: the mute has to be lifted before the handset opens. What follows,
    // such as a volume, is left open.
    EXPECT_THAT(Sent(), StartsWith("mute(1,0) handset(1,0) "));
    EXPECT_TRUE(voice_OnChannelKeyPress(PHONE_KEY_HEADSET));
    EXPECT_TRUE(voice_GetHeadsetStatus());
    // Checked before the second press of the headset key, so it covers one choice of the headset.
    EXPECT_EQ(g_told, (std::vector<std::string>{"lamp 32", "status 17"}));
    voice_OnChannelKeyPress(PHONE_KEY_HEADSET);
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HANDSET);
    // Puts the handset down again for the tests that follow.
    voice_OnChannelKeyPress(PHONE_KEY_ON_HOOK);
}

TEST_F(Voice, Hanging_up_the_handset_is_noticed_while_the_headset_is_in_use)
{
    // The setting outlives the test and is therefore set back to 1 at the end.
    configParser_SetConfigInt("HeadSetKeyInTalkSwitch", 0);
    g_call = g_talking = true;
    voice_OnChannelKeyPress(PHONE_KEY_OFF_HOOK);
    voice_OnChannelKeyPress(PHONE_KEY_HEADSET);
    // The result is false because the key chooses no channel, yet the handset status must still
    // change.
    EXPECT_FALSE(voice_OnChannelKeyPress(PHONE_KEY_ON_HOOK));
    EXPECT_FALSE(voice_GetHandsetStatus());
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HEADSET);
    configParser_SetConfigInt("HeadSetKeyInTalkSwitch", 1);
}

TEST_F(Voice, In_training_mode_the_handset_works_as_a_second_headset)
{
    configParser_SetConfigInt("HeadsetTrainingSwitch", 1);
    g_call = true;
    voice_SwitchChannel(CHANNEL_HEADSET);
    voice_OnChannelKeyPress(PHONE_KEY_OFF_HOOK);
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_TWO_HEADSETS);
    // Only the handset leaves: the first headset keeps the call, so the channel is neither idle
    // nor hands-free.
    voice_OnChannelKeyPress(PHONE_KEY_ON_HOOK);
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HEADSET);
    configParser_SetConfigInt("HeadsetTrainingSwitch", 0);
}

TEST_F(Voice, Requests_are_passed_on_to_the_media_engine)
{
    VOICE_PARAM param{};
    int calls[] = {7, 8};
    // The rows run in order on the same phone, from the start of talk 7 to its end. In brackets
    // stand the payload's size in bytes and its first integer. An invalid call id of -1 must send
    // nothing. The digit 'A' goes out as 74 and not as its character code 65, and 'x', which is no
    // DTMF digit, as 0.
    const struct { std::function<void()> request; std::string sent; } requests[] = {
        {[&] { voice_StartTalk(7, &param, false, 0); },     "talk(7,1)[1124:0] "},
        {[&] { voice_SetupNetwork(7, &param); },            "reset talk(7,1)[1124:0] "},
        {[&] { voice_SetFarMute(7, &param, true); },        "reset talk(7,1)[1124:0] "},
        {[&] { voice_SetFarMute(-1, &param, true); },       ""},
        {[&] { voice_SetMuteVoice(7, true); },              "mute(7,1) "},
        {[&] { voice_Hold(7); },                            "hold talk(7,1) "},
        {[&] { voice_StartConf(2, calls, 0, false); },      "mix(2,1)[8:7] "},
        {[&] { voice_StopConf(2, calls, 0); },              "mix(2,0)[8:7] "},
        {[&] { voice_SendRemoteDTMF(7, 'A', DTMF_BOTH); },  "send DTMF(7,74)[4:3] "},
        {[&] { voice_SendRemoteDTMF(7, 'x', DTMF_LOCAL); }, "send DTMF(7,0)[4:1] "},
        {[&] { voice_EnterEchoTest(); },                    "echo test(1,0) "},
        {[&] { voice_RecordEchoTest(); },                   "echo test(2,0) "},
        {[&] { voice_PlayEchoTest(); },                     "echo test(3,0) "},
        {[&] { voice_ExitEchoTest(); },                     "echo test(0,0) "},
        {[&] { voice_StopTalk(7); },                        "talk(7,0) "},
    };
    for (const auto& entry : requests) {
        // Sent is read after every single request, so a message that came too late or too often
        // shows up at the row that caused it or the one after.
        entry.request();
        EXPECT_EQ(Sent(), entry.sent);
    }
    // param was zeroed at the start, so any write by voice_SetFarMute to the caller's block would
    // show here.
    EXPECT_EQ(param.audioDirection, 0);         // far mute changes a copy
}

TEST_F(Voice, DTMF_digits_are_kept_out_of_the_log)
{
    RunCmdRecord everything{1, 0, "ANY=7", 0}, usual{1, 0, "ANY=4", 0};
    // Logging is turned up first, because a digit written only at a detailed level would otherwise
    // go unnoticed.
    run_cmd_log_apply(&everything);
    std::string logs[2];
    for (int digit = 0; digit < 2; ++digit) {
        // Captured separately for each digit, so that the two runs can be compared as whole texts.
        testing::internal::CaptureStderr();
        voice_PlayDTMF('1' + digit, true);
        voice_SendRemoteDTMF(7, '1' + digit, DTMF_BOTH);
        logs[digit] = testing::internal::GetCapturedStderr();
    }
    run_cmd_log_apply(&usual);
    // Two empty logs would be equal too and prove nothing.
    EXPECT_NE(logs[0], "");
    // The runs differ only in the digit, '1' or '2'. A log line that showed it would make the
    // texts differ.
    EXPECT_EQ(logs[0], logs[1]);
}

TEST_F(Voice, The_next_call_still_uses_the_headset_after_the_media_engine_restarts)
{
    // Chosen while there is no call, so only the flag in the manager can carry the choice over the
    // restart.
    voice_OnChannelKeyPress(PHONE_KEY_HEADSET);
    voice_SetVolume(9, VOLUME_CURRENT, false);
    Sent();
    // The pointer is cleared before the old engine is destroyed, so it does not dangle while the
    // new one is being made.
    delete std::exchange(g_engine, nullptr);
    g_engine = new Peer("media_engine");
    ASSERT_TRUE(Eventually([] { return msgGetThreadByName("vaServer") != 0; }));
    VOICE_PARAM param{};
    voice_StartTalk(7, &param, false, 0);
    // The new engine knows nothing of the earlier device, so the headset and its volume must be
    // sent again, and before the talk starts.
    EXPECT_EQ(Sent(), "headset(1,0) volume(1,9) talk(7,1)[1124:0] volume(1,8) ");
    voice_StopTalk(7);
    // A second press gives up the headset, which would otherwise stay chosen in later tests.
    voice_OnChannelKeyPress(PHONE_KEY_HEADSET);
}

TEST_F(Voice, A_Bluetooth_headset_replaces_the_wired_one_while_connected)
{
    // The first parameter tells connected, 1, from gone, 0.
    msgObject connected(BT_MSG_HEADSET, 1, 0), gone(BT_MSG_HEADSET, 0, 0);
    g_call = true;
    voice_SwitchChannel(CHANNEL_HEADSET);
    EXPECT_THAT(Sent(), StartsWith("headset(1,0) "));
    EtlMsgHandler_GuiThread()->TryThreadMessage(connected);
    // An exact comparison: changing to Bluetooth may send this one message and nothing else.
    EXPECT_EQ(Sent(), "Bluetooth headset(1,0) ");
    EXPECT_TRUE(voice_IsBluetoothMode());
    EtlMsgHandler_GuiThread()->TryThreadMessage(gone);
    // The lost headset was in use, so the call has to move on to hands-free.
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HANDFREE);

    voice_SwitchChannel(CHANNEL_HEADSET);
    EtlMsgHandler_GuiThread()->TryThreadMessage(connected);
    voice_SwitchChannel(CHANNEL_HANDSET);       // the headset disconnects while another device is in use
    EtlMsgHandler_GuiThread()->TryThreadMessage(gone);
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HANDSET);
    // The disconnection left the handset alone but must have cancelled the choice of the headset,
    // or this would open it again.
    voice_SwitchChannel(CHANNEL_TALK);          // the next call
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HANDFREE);
}

TEST_F(Voice, Ringing_uses_the_speaker_and_then_restores_the_audio_channel)
{
    g_call = g_ringing = true;
    const std::string ring = "/phone/resource/sysdata/sound/Ring2.wav";
    voice_PlayRing(ring);
    // Asking again for the ring that is already playing must not restart it, so the expected text
    // has a single play file entry.
    voice_PlayRing(ring);
    EXPECT_EQ(Sent(), "speaker(1,0) volume(1,8) mute(-1,1) play file(1,1)" + ring + " ");
    // Volume 0 stops the file in the engine, and volume 5 starts it again from the same path. The
    // ring counts as playing throughout.
    voice_SetVolume(0, VOLUME_RING, false);                 // silent, yet ringing
    voice_SetVolume(5, VOLUME_RING, false);
    EXPECT_EQ(Sent(), "play file(0,0) volume(1,0) play file(1,1)" + ring + " volume(1,5) ");
    g_held = true;                              // another call is on hold
    // With g_held set, not all calls are ringing, but one still is, so the ring must not be taken
    // for a preview.
    voice_StopRingInMenu();
    EXPECT_TRUE(voice_IsPlayingRing());
    g_call = g_ringing = g_held = false;
    voice_StopRing();
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_IDLE);

    configParser_SetConfigString("CurrentRing", "Ring2.wav");
    // The path has 121 characters. The ring from the settings is expected in its place.
    voice_PlayRing("/" + std::string(120, 'r'));            // too long for the engine
    EXPECT_NE(Sent().find(")" + ring), std::string::npos);
    voice_PlayRing("/" + std::string(120, 'r'));
    // The replacement is already playing, so asking for the same overlong path again sends
    // nothing.
    EXPECT_EQ(Sent(), "");
    // Names a file that does not exist, which leaves the factory ring as the expected choice.
    configParser_SetConfigString("CurrentRing", "Deleted.wav");
    voice_PlayDefaultRing();
    EXPECT_NE(Sent().find(")/phone/resource/sysdata/sound/Ring1.wav"), std::string::npos);
    voice_OnChannelKeyPress(PHONE_KEY_ON_HOOK);             // chooses no other channel
    voice_StopRing();
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_IDLE);

    // Only g_call is set: the phone still has a call after the ring, so it must end on hands-free
    // and not on idle.
    g_call = true;                                          // a held call, while another one rings and is answered
    voice_PlayRing(ring);
    voice_OnChannelKeyPress(PHONE_KEY_ON_HOOK);
    voice_StopRing();
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HANDFREE);
}

TEST_F(Voice, A_tone_on_an_idle_phone_opens_the_speaker_but_no_channel)
{
    voice_PlayTone(TONE_MESSAGE, 0, CHANNEL_AUTO, 1);
    EXPECT_THAT(Sent(), StartsWith("speaker(1,0) "));
    voice_PlayTone(TONE_MESSAGE, 0, CHANNEL_AUTO, 1);
    // A request to stop some other tone must leave the current one playing. Together with the
    // repeated request above, it sends nothing.
    voice_StopTone(TONE_DIAL);
    EXPECT_EQ(Sent(), "");
    voice_OnChannelKeyPress(PHONE_KEY_ON_HOOK);
    EXPECT_FALSE(voice_GetHandfreeStatus());
    voice_StopTone(TONE_MESSAGE);
    // Going back to idle shows up as the handset being opened in place of the speaker.
    EXPECT_NE(Sent().find("handset(1,0)"), std::string::npos) << "the speaker is open without a call";

    const struct { int key; CHANNEL_MODE channel; } kRows[] = {{PHONE_KEY_HANDFREE, CHANNEL_HANDFREE},
                                                               {PHONE_KEY_OFF_HOOK, CHANNEL_HANDSET}};
    for (const auto& row : kRows) {             // the user's channel stays
        // The tone lasts 1 ms, but its timer is handled only by ProcessOne below. The key
        // therefore comes first, and the end of the tone must not undo the channel it chose.
        voice_PlayTone(TONE_MESSAGE, 1, CHANNEL_AUTO, 1);
        voice_OnChannelKeyPress(row.key);
        EXPECT_TRUE(EtlMsgHandler_GuiThread()->ProcessOne(2000));
        EXPECT_EQ(voice_GetCurrentChannel(), row.channel);
        voice_SwitchChannel(CHANNEL_IDLE);
    }
    voice_OnChannelKeyPress(PHONE_KEY_ON_HOOK);
}

TEST_F(Voice, A_tone_during_ringing_does_not_change_the_answering_device)
{
    g_call = g_ringing = true;
    voice_SwitchChannel(CHANNEL_HEADSET);
    // The headset is chosen first and the ring put over it, so there is a device to return to.
    voice_SwitchChannel(CHANNEL_RING);
    voice_PlayTone(TONE_PARK, 0, CHANNEL_HANDFREE, 1);
    voice_StopTone(TONE_PARK);
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_RING);
    // CHANNEL_AUTO becomes CHANNEL_TALK because g_call is set, and that must still find the
    // headset.
    voice_SwitchChannel(CHANNEL_AUTO);
    EXPECT_EQ(voice_GetCurrentChannel(), CHANNEL_HEADSET);
}

TEST_F(Voice, A_wireless_headset_rings_and_its_button_takes_and_ends_calls)
{
    // The first parameter, 2, is the adapter's index and returns in each "ehs 2" entry.
    msgObject inserted(PHONE_MSG_EHS_INSERTED, 2, 0), removed(PHONE_MSG_EHS_REMOVED, 2, 0);
    EtlMsgHandler_GuiThread()->TryThreadMessage(inserted);
    EXPECT_EQ(voice_GetEHSIndex(), 2);
    g_ringing = true;
    voice_PlayRing("/a/Silent.wav");
    voice_PlayRing("/a/Ring.wav");
    voice_PlayRing("/a/Other.wav");
    EXPECT_FALSE(EtlMsgHandler_GuiThread()->ProcessOne(700));           // the headset rings on
    voice_StopRing();
    EXPECT_TRUE(EtlMsgHandler_GuiThread()->ProcessOne(2000));           // the link is set again
    // The second number is the command: 0 opens, 1 closes, 2 rings. The expected list is a close
    // on insertion, two rings, and a close when the link is set again, as it was not open before
    // the ring.
    EXPECT_EQ(g_told, (std::vector<std::string>{"ehs 2 1", "ehs 2 2", "ehs 2 2", "ehs 2 1"}));

    // Static, because the handler is a lambda without captures and stays registered after the test
    // has returned.
    static std::vector<uintptr_t> keys;
    EtlMsgHandler_RegisterMsgHandle(PHONE_MSG_EXP_KEY, PHONE_MSG_EXP_KEY,
                                    [](msgObject& msg) { keys.push_back(msg.wParam); return 0; });
    voice_EHSOnKeyPressed();
    voice_EHSOnKeyPressed();
    // The presses are only posted as messages. The keys list stays empty until the queue has been
    // worked off.
    while (EtlMsgHandler_GuiThread()->ProcessOne()) {
    }
    EXPECT_EQ(keys, (std::vector<uintptr_t>{PHONE_KEY_EHS_OPEN, PHONE_KEY_EHS_CLOSE}));
    voice_EHSOnKeyPressed();
    // The three presses so far gave open, close, open, so the adapter counts as open. Leaving the
    // headset must reset that, or the next press would send the close key.
    voice_SwitchChannel(CHANNEL_HANDFREE);      // the call leaves the headset, whose key then takes it back
    voice_EHSOnKeyPressed();
    while (EtlMsgHandler_GuiThread()->ProcessOne()) {
    }
    EXPECT_EQ(keys.back(), PHONE_KEY_EHS_OPEN);

    // Exactly one open command for index 2; a second one would fail as well.
    const auto isOpened = [] { return std::count(g_told.begin(), g_told.end(), "ehs 2 0") == 1; };
    g_ringing = false;
    g_call = true;
    for (const CHANNEL_MODE channel : {CHANNEL_HEADSET, CHANNEL_TWO_HEADSETS}) {
        voice_SwitchChannel(CHANNEL_HANDSET);   // closes the link
        voice_SwitchChannel(channel);
        g_told.clear();
        voice_SwitchEHSStatus();                // a call begins
        EXPECT_TRUE(isOpened());
        g_told.clear();
        voice_PlayTone(TONE_PARK, 1, CHANNEL_HANDFREE, 1);      // the link reopens after a tone on the speaker
        EXPECT_TRUE(EtlMsgHandler_GuiThread()->ProcessOne(2000));
        EXPECT_TRUE(isOpened());
    }
    voice_SwitchChannel(CHANNEL_HANDFREE);

    std::thread port([] {                       // the key is pressed while the adapter is pulled
        for (int i = 0; i < 50; ++i)
            voice_EHSOnKeyPressed();
    });
    EtlMsgHandler_GuiThread()->TryThreadMessage(removed);
    // Has to come before the end of the test: destroying a thread that was not joined ends the
    // program.
    port.join();
    EXPECT_EQ(voice_GetEHSIndex(), -1);
}

TEST_F(Voice, Nothing_is_sent_to_the_media_engine_before_start_up_is_finished)
{
    // The requests below are still remembered by the manager; only the messages to the engine are
    // held back.
    g_bAfterInit = false;
    voice_SwitchChannel(CHANNEL_HANDFREE);
    voice_SetVolume(11, VOLUME_CURRENT, false);
    EXPECT_EQ(Sent(), "");
    g_bAfterInit = true;
    // Hands-free was already the current channel, so the test leaves it first to make the second
    // request a real change.
    voice_SwitchChannel(CHANNEL_IDLE);
    voice_SwitchChannel(CHANNEL_HANDFREE);
    EXPECT_NE(Sent().find("speaker(1,0)"), std::string::npos);
}

TEST_F(Voice, Key_tones_follow_their_setting)
{
    // Of the three requests only this one may sound. The second is a digit on the idle screen that
    // is not forced, and the third comes while the setting is off, where even force does not help.
    voice_PlayDTMF('#', true);
    voice_PlayDTMF('5', false);                 // a digit on the idle screen starts dialling
    configParser_SetConfigInt("VolumeButtonSoundOn", 0);
    voice_PlayDTMF('1', true);
    configParser_SetConfigInt("VolumeButtonSoundOn", 1);
    EXPECT_EQ(Sent(), "play DTMF(0,15) ");
}

TEST(RingFile, Ring_files_are_recognised_by_their_WAV_header)
{
    const unsigned char header[] = {'R', 'I', 'F', 'F', 0x0A, 0, 0, 0, 'W', 'A', 'V', 'E', 'f', 'm', 't', ' ', 18,
                                    0, 0, 0, 7, 0, 1, 0, 0x40, 0x1F, 0, 0, 0x40, 0x1F, 0, 0, 1, 0};
    etlWriteBinFile("/tmp/good.wav", header, sizeof header);
    // The same bytes without the last one: a header that breaks off must be refused even though
    // all that is there is right.
    etlWriteBinFile("/tmp/short.wav", header, sizeof header - 1);
    EXPECT_TRUE(CVoiceManager::IsRingFile("/tmp/good.wav"));
    EXPECT_FALSE(CVoiceManager::IsRingFile("/tmp/short.wav"));
    EXPECT_FALSE(CVoiceManager::IsRingFile("/tmp/none.wav"));
}

// The rough frequency that sox measures in what the phone's loudspeaker has played.
static double HeardHertz()
{
    // The recording is raw and has no header, so its format must be given here. sox prints its
    // statistics on the error stream, hence the redirection.
    FILE* sox = popen("sox -t raw -r 8000 -e signed -b 16 -c 1 /tmp/standin/speaker -n stat 2>&1", "r");
    double hertz = 0;
    // Lines that do not match leave hertz untouched, so the result is 0 when sox reports no
    // frequency.
    for (char line[100]; fgets(line, sizeof line, sox);)
        sscanf(line, "Rough frequency: %lf", &hertz);
    pclose(sox);
    return hertz;
}

TEST(Sound, Tones_are_audible_on_the_loudspeaker_at_the_right_frequency)
{
    const GuiThread gui;
    // A real engine in place of the recorder, since the messages alone do not show whether a tone
    // can be heard.
    const Process engine({"mediaengine"});
    ASSERT_TRUE(Eventually([] { return msgGetThreadByName("vaServer") != 0; }));
    pathCreateDirectory("/tmp/standin");
    // Tones of two frequencies are expected at their mean: (350 + 440) / 2 = 395 for the dial tone
    // and 550 for the busy tone.
    const struct { TONE_TYPE tone; double hertz; } tones[] = {
        {TONE_DIAL, (350 + 440) / 2}, {TONE_BUSY, (480 + 620) / 2}, {TONE_CALLWAITING, 440},
    };
    for (const auto& expected : tones) {
        // Empties the recording, so that the tone before does not enter the measurement.
        etlWriteBinFile("/tmp/standin/speaker", "", 0);
        // A duration of 0 keeps the tone playing while the measurement is repeated until it fits.
        voice_PlayTone(expected.tone, 0, CHANNEL_HANDFREE, 1);
        // Allows less than 10 Hz either way, so the dial tone passes between 385 and 405.
        EXPECT_TRUE(Eventually([&] { return std::abs(HeardHertz() - expected.hertz) < 10; })) << HeardHertz();
        voice_StopTone(TONE_ANY);
    }
}
