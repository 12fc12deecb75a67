/*
 * Runs the phone's Bluetooth code against a simulated adapter with two headsets and checks what a
 * user would notice. Requests go to the thread "bluetooththread", and its answers come back as
 * messages to the GUI thread, where handlers note them in static variables. Both sides run at the
 * same time, so the tests poll with GuiThread::Until instead of looking once. Timers run out only
 * when FireTimers is called, and g_calls decides what call control answers. Bluetooth is started
 * once for the whole suite, so SetUp first has to clear what the previous test left.
 */
#include "Bluetooth.h"
#include <gmock/gmock.h>
#include "FakeCalls.h"
#include "Files.h"
#include "GuiThread.h"
#include "InputHook.h"
#include "Peer.h"
#include "Timers.h"
#include "audiopath.h"
#include "configParser.h"
#include "etlFile.h"
#include "messages.h"
#include "phonekit.h"
#include "standin.h"

using testing::ElementsAre, testing::Field;

static const char* const kAnna = "00:11:22:33:44:0A";
static const char* const kBen = "00:11:22:33:44:0B";

bool voice_IsBluetoothMode() { return true; }
// Requests for an audio channel are only noted here, so a test can tell whether a connecting
// headset switched the audio.
static std::vector<CHANNEL_MODE> g_channels;
void voice_SwitchChannel(CHANNEL_MODE mode) { g_channels.push_back(mode); }
static uintptr_t g_key = 0;

static int OnKey(msgObject& msg)
{
    g_key = msg.wParam;
    return 1;
}

static void FireTimers() { FireTimers("bluetooththread"); }

static int g_pinRequests = 0;
static int OnPinRequest(msgObject&) { return ++g_pinRequests; }

class Headset : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        pathCreateDirectory("/config/data");
        standin_set("bt", "adapter", "1");
        // An entry holds address, name and PIN. Anna's headset pairs with 4711 and fails with
        // 0000. Ben's has no PIN, and the tests connect it without answering a PIN request.
        standin_set("bt", "devices", "00:11:22:33:44:0A,Anna,4711 00:11:22:33:44:0B,Ben,");
        configParser_SetConfigInt("BluetoothSwitch", 1);
        Bluetooth_Init();
        // FireTimers reaches only timers that are already set, and the start timer may not be set
        // at the first look. It is therefore fired again at each look until Bluetooth is ready.
        ASSERT_TRUE(Eventually([] {
            FireTimers();                       // Bluetooth starts some seconds after its thread
            return Bluetooth_GetDeviceState() == DEVICE_STATE_READY;
        }));
    }
    void SetUp() override
    {
        g_pinRequests = 0;
        Bluetooth_DeleteDevice(nullptr);
        // All three conditions are needed: an empty list does not prove that the connection has
        // ended or that the screen has changed, and a leftover headset state would end the next
        // test's waits too early.
        ASSERT_TRUE(GuiThread::Until([] {       // the previous test's headset has also left the screen
            return Devices().empty() && !Bluetooth_IsConnected() && Shown() != STATUS_BLUETOOTH_HEADSET;
        }));
        Scan();
    }

    static void Scan()
    {
        // Stops scanning as soon as both headsets are found, then waits for the ready state, so
        // that no test begins while the scan is still ending.
        Bluetooth_StartScanDevice();
        ASSERT_TRUE(GuiThread::Until([] { return Devices().size() == 2; }));
        Bluetooth_StopScanDevice();
        ASSERT_TRUE(GuiThread::Until([] { return Bluetooth_GetDeviceState() == DEVICE_STATE_READY; }));
    }
    // Blocks until the thread has worked off what was queued before this message. Tests call it
    // before FireTimers, because a timer that the thread has not set yet would not be fired.
    static void WaitForThread()
    {
        msgSendMsgToThread(msgGetThreadByName("bluetooththread"), BT_MSG_ENABLE, 1, 0);     // already on: only waits
    }
    static std::list<DeviceInfo> Devices()
    {
        std::list<DeviceInfo> devices;
        Bluetooth_GetDeviceList(devices);
        return devices;
    }
    static BT_STATE StateOf(const char* mac)
    {
        DeviceInfo device;
        Bluetooth_GetBluetoothInfoByMac(mac, device);
        return device.state;
    }
    static int Shown()
    {
        TopPhoneStateList list;
        CommonUnits_GetTopStateList(&list);
        return list.items[0].id;
    }

    // Members are destroyed in reverse order, so the PIN handler goes before the GUI thread object
    // it works with. Keep m_gui first.
    const GuiThread m_gui;                      // the phone's side
    const CMessageHandlers m_messages{{BT_MSG_ASK_PIN, BT_MSG_ASK_PIN, OnPinRequest}};
};

TEST_F(Headset, A_headset_can_be_paired_and_reconnects_after_it_was_lost)
{
    EXPECT_THAT(Devices(), ElementsAre(Field(&DeviceInfo::name, "Anna"), Field(&DeviceInfo::name, "Ben")));
    Bluetooth_ConnectDevice(kAnna);
    ASSERT_TRUE(GuiThread::Until([] { return g_pinRequests > 0; }));
    Bluetooth_AnswerPin(kAnna, "4711");
    EXPECT_TRUE(GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }));

    // The loss of the connection comes from the headset's side here, not from the user, so the
    // phone is expected to connect again when its timer runs out.
    standin_bt_event(BT_PF_HS_DISCONNECTED, kAnna);
    EXPECT_TRUE(GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH; }));
    WaitForThread();
    FireTimers();
    EXPECT_TRUE(GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }));
    EXPECT_EQ(StateOf(kAnna), BT_STATE_CONNECTED);
    // The pairing must also reach the configuration file, not just the list in memory.
    EXPECT_NE(ReadText("/config/data/bluetoothconfig.xml").find("Anna"), std::string::npos);
}

TEST_F(Headset, The_headset_button_answers_hangs_up_and_redials)
{
    const CMessageHandlers keys{{PHONE_MSG_EXP_KEY, PHONE_MSG_EXP_KEY, OnKey}};
    Bluetooth_ConnectDevice(kBen);
    ASSERT_TRUE(GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }));
    for (const bool rings : {true, false}) {
        // The values fill exist and allRing in this order; the field named rings stays false. With
        // {true, true} the button must send the key that answers, with {true, false} the one that
        // hangs up.
        g_calls = {true, rings};
        standin_bt_event(BT_PF_HS_ANSWER_REQUEST, kBen);
        EXPECT_TRUE(
            GuiThread::Until([=] { return g_key == uintptr_t(rings ? PHONE_KEY_EHS_OPEN : PHONE_KEY_EHS_CLOSE); }));
    }
    // The states are no call, a call in focus that rings, and a running call. For {true, false,
    // true} the flag calls is true && !true, so false; only {true} makes it true.
    for (const FakeCalls& state : {FakeCalls{}, {true, false, true}, {true}}) {
        const bool calls = state.exist && !state.rings;         // otherwise no call is placed, as on a locked phone
        g_calls = state;
        // The handler has no captures, so it can reach only a static variable. A static is
        // initialised once, hence the separate reset in each round.
        static bool isDone;
        isDone = false;
        const CMessageHandlers requests{
            {PHONE_MSG_BT_REDIAL, PHONE_MSG_BT_REDIAL, [](msgObject&) { isDone = true; return 0; }}};
        standin_bt_event(BT_PF_HS_CALL_REDIAL, kBen);
        // The redial message alone is not enough: the headset status must also settle, to true
        // only while a call is running.
        EXPECT_TRUE(GuiThread::Until([=] { return isDone && voice_GetHeadsetStatus() == calls; }));
    }
    // g_calls is shared by all tests, so the calls have to end here.
    g_calls = {};
}

TEST_F(Headset, A_connecting_headset_takes_over_the_audio_only_during_a_call)
{
    static int connected;
    connected = 0;
    // Adds up wParam, so a notice with 0 leaves the count alone. The first round waits for 1 and
    // the second for 2, as the count is not reset between them.
    const CMessageHandlers notices{
        {BT_MSG_HEADSET, BT_MSG_HEADSET, [](msgObject& msg) { connected += msg.wParam; return 0; }}};
    for (const bool talks : {false, true}) {
        g_calls = {talks, false};
        // Forgets the channels of the round before, so that only this connection's request counts.
        // Without a call the list must stay empty, with one it must not.
        g_channels.clear();
        Bluetooth_ConnectDevice(kBen);
        ASSERT_TRUE(GuiThread::Until([=] { return connected == (talks ? 2 : 1); }));
        EXPECT_EQ(g_channels.empty(), !talks);
    }
    g_calls = {};
}

TEST_F(Headset, A_second_headset_connects_after_the_running_pairing_has_ended)
{
    Bluetooth_ConnectDevice(kAnna);
    ASSERT_TRUE(GuiThread::Until([] { return StateOf(kAnna) == BT_STATE_PAIRING; }));
    // Ben's headset is requested while Anna's is still pairing. The request must be kept until the
    // wrong PIN has ended that pairing, and then be carried out without another call.
    Bluetooth_ConnectDevice(kBen);
    Bluetooth_AnswerPin(kAnna, "0000");         // a wrong one
    EXPECT_TRUE(GuiThread::Until([] { return StateOf(kBen) == BT_STATE_CONNECTED; }));
    EXPECT_EQ(StateOf(kAnna), BT_STATE_INIT);
}

TEST_F(Headset, A_wrong_PIN_is_reported_as_a_failure_but_an_empty_one_is_not)
{
    static int failures;
    // Counts only results of connecting that report no success. Other operations also arrive as
    // BT_MSG_RESULT and must not change the number.
    const CMessageHandlers results{{BT_MSG_RESULT, BT_MSG_RESULT, [](msgObject& msg) {
                                        failures += msg.wParam == OPERATION_CONNECT && msg.lParam == 0;
                                        return 0;
                                    }}};
    for (const std::string pin : {"0000", ""}) {
        failures = g_pinRequests = 0;
        Bluetooth_ConnectDevice(kAnna);
        ASSERT_TRUE(GuiThread::Until([] { return g_pinRequests > 0; }));
        Bluetooth_AnswerPin(kAnna, pin.c_str());
        ASSERT_TRUE(GuiThread::Until([] { return StateOf(kAnna) == BT_STATE_INIT; }));
        // The state can change before the result message has arrived. Waiting for the thread and
        // then draining the GUI queue makes sure that an unwanted failure would be counted before
        // the check for 0.
        WaitForThread();
        GuiThread::Drain();
        EXPECT_EQ(failures, pin.empty() ? 0 : 1);
    }
}

TEST_F(Headset, The_previous_headset_reconnects_if_a_new_one_cannot_connect)
{
    const auto connected = [] { return GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }); };
    Bluetooth_ConnectDevice(kBen);
    ASSERT_TRUE(connected());
    Bluetooth_ConnectDevice(kAnna);
    ASSERT_TRUE(GuiThread::Until([] { return g_pinRequests > 0; }));
    Bluetooth_AnswerPin(kAnna, "0000");         // a wrong one
    // Ben's headset had to give way to the new one, so after the failed pairing none is shown.
    // Only the timer brings Ben's back.
    ASSERT_TRUE(GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH; }));
    WaitForThread();
    FireTimers();
    EXPECT_TRUE(connected());
    EXPECT_EQ(StateOf(kBen), BT_STATE_CONNECTED);
}

TEST_F(Headset, A_headset_that_the_user_disconnected_does_not_reconnect_by_itself)
{
    const auto connected = [] { return GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }); };
    const auto sendAway = [](const char* mac) {
        Bluetooth_DisconnectDevice(mac);
        return GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH; });
    };
    Bluetooth_ConnectDevice(kAnna);
    ASSERT_TRUE(GuiThread::Until([] { return g_pinRequests > 0; }));
    Bluetooth_AnswerPin(kAnna, "4711");
    ASSERT_TRUE(connected());
    // Connecting Ben's headset replaces Anna's without the user having sent hers away, so hers may
    // still return later.
    Bluetooth_ConnectDevice(kBen);
    ASSERT_TRUE(GuiThread::Until([] { return StateOf(kBen) == BT_STATE_CONNECTED; }));
    ASSERT_TRUE(sendAway(kBen));
    WaitForThread();
    FireTimers();
    ASSERT_TRUE(connected());                   // Anna's headset reconnects by itself
    ASSERT_TRUE(sendAway(kAnna));
    // Nothing can be polled for when nothing should happen. Each round therefore plays a complete
    // exchange: the timer reaches the thread, the thread asks the phone, the phone answers, and
    // the thread acts on the answer. A reconnection would show within it.
    for (int round = 0; round < 2; ++round) {
        WaitForThread();
        FireTimers();
        WaitForThread();                        // the thread asks the phone whether there is a call
        GuiThread::Drain();
        WaitForThread();
    }
    EXPECT_EQ(StateOf(kBen), BT_STATE_DISCONNECT);
    EXPECT_EQ(StateOf(kAnna), BT_STATE_DISCONNECT);
}

TEST_F(Headset, Paired_headsets_disappear_while_Bluetooth_is_off_and_return_with_it)
{
    Bluetooth_ConnectDevice(kBen);
    ASSERT_TRUE(GuiThread::Until([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }));
    Bluetooth_SetEnable(false);
    EXPECT_TRUE(GuiThread::Until([] { return Devices().empty(); }));
    EXPECT_TRUE(GuiThread::Until([] { return Shown() != STATUS_BLUETOOTH_HEADSET; }));
    Bluetooth_SetEnable(true);
    WaitForThread();
    // Only Ben's headset was paired. Anna's was merely found by the scan, so it does not return
    // when Bluetooth is switched on again.
    EXPECT_THAT(Devices(), ElementsAre(Field(&DeviceInfo::name, "Ben")));
}
