#include "Bluetooth.h"
#include <gmock/gmock.h>
#include "Files.h"
#include "Peer.h"
#include "Timers.h"
#include "configParser.h"
#include "etlFile.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"
#include "standin.h"

using testing::ElementsAre, testing::Field, testing::IsEmpty;

static const char* const kAnna = "00:11:22:33:44:0A";
static const char* const kBen = "00:11:22:33:44:0B";

static void FireTimers() { FireTimers("bluetooththread"); }

static int g_pinRequests = 0;
static int OnPinRequest(msgObject&) { return ++g_pinRequests; }

class Headset : public testing::Test {
protected:
    static chThreadLocal& Gui() { return *EtlMsgHandler_GuiThread(); }

    static void SetUpTestSuite()
    {
        uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&Gui());
        pathCreateDirectory("/config/data");
        standin_set("bt", "adapter", "1");
        standin_set("bt", "devices", "00:11:22:33:44:0A,Anna,4711 00:11:22:33:44:0B,Ben,");
        configParser_SetConfigInt("BluetoothSwitch", 1);
        EtlMsgHandler_RegisterMsgHandle(BT_MSG_ASK_PIN, BT_MSG_ASK_PIN, OnPinRequest);
        Bluetooth_Init();
        ASSERT_TRUE(Soon([] {
            FireTimers();                       // it begins some seconds after its thread
            return Bluetooth_GetDeviceState() == DEVICE_STATE_READY;
        }));
    }
    static void TearDownTestSuite()
    {
        EtlMsgHandler_UnregisterMsgHandle(BT_MSG_ASK_PIN, BT_MSG_ASK_PIN, OnPinRequest);
        uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&Gui());
    }
    void SetUp() override
    {
        Bluetooth_DeleteDevice(nullptr);
        ASSERT_TRUE(Soon([] { return Devices().empty() && !Bluetooth_IsConnected(); }));
        Scan();
    }

    // The phone's side runs on this thread.
    template <class Condition>
    static bool Soon(Condition condition)
    {
        return Eventually([&] {
            while (Gui().ProcessOne()) {
            }
            return condition();
        });
    }
    static void Scan()
    {
        Bluetooth_StartScanDevice();
        ASSERT_TRUE(Soon([] { return Devices().size() == 2; }));
        Bluetooth_StopScanDevice();
        ASSERT_TRUE(Soon([] { return Bluetooth_GetDeviceState() == DEVICE_STATE_READY; }));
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
};

TEST_F(Headset, Is_found_paired_connected_lost_and_found_again)
{
    EXPECT_THAT(Devices(), ElementsAre(Field(&DeviceInfo::name, "Anna"), Field(&DeviceInfo::name, "Ben")));
    Bluetooth_ConnectDevice(kAnna);
    ASSERT_TRUE(Soon([] { return g_pinRequests == 1; }));
    Bluetooth_AnswerPin(kAnna, "4711");
    EXPECT_TRUE(Soon([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }));

    standin_bt_event(BT_PF_HS_DISCONNECTED, kAnna);
    EXPECT_TRUE(Soon([] { return Shown() == STATUS_BLUETOOTH; }));
    FireTimers();
    EXPECT_TRUE(Soon([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }));
    EXPECT_EQ(StateOf(kAnna), BT_STATE_CONNECTED);
    EXPECT_NE(ReadText("/config/data/bluetoothconfig.xml").find("Anna"), std::string::npos);
}

TEST_F(Headset, Waits_for_the_one_that_is_being_paired)
{
    Bluetooth_ConnectDevice(kAnna);
    ASSERT_TRUE(Soon([] { return StateOf(kAnna) == BT_STATE_PAIRING; }));
    Bluetooth_ConnectDevice(kBen);
    Bluetooth_AnswerPin(kAnna, "0000");         // a wrong one
    EXPECT_TRUE(Soon([] { return StateOf(kBen) == BT_STATE_CONNECTED; }));
    EXPECT_EQ(StateOf(kAnna), BT_STATE_INIT);
}

TEST_F(Headset, Stays_away_when_the_user_sends_it_away)
{
    Bluetooth_ConnectDevice(kBen);
    ASSERT_TRUE(Soon([] { return Shown() == STATUS_BLUETOOTH_HEADSET; }));
    Bluetooth_DisconnectDevice(kBen);
    ASSERT_TRUE(Soon([] { return Shown() == STATUS_BLUETOOTH; }));
    FireTimers();
    Bluetooth_SetEnable(true);                  // waits for the thread
    while (Gui().ProcessOne()) {
    }
    Bluetooth_SetEnable(true);
    EXPECT_EQ(StateOf(kBen), BT_STATE_DISCONNECT);
}

TEST_F(Headset, Is_forgotten_while_Bluetooth_is_off_and_known_again_after_it)
{
    Bluetooth_ConnectDevice(kBen);
    ASSERT_TRUE(Soon([] { return Bluetooth_IsConnected(); }));
    Bluetooth_SetEnable(false);
    EXPECT_THAT(Devices(), IsEmpty());
    EXPECT_TRUE(Soon([] { return Shown() != STATUS_BLUETOOTH_HEADSET; }));
    Bluetooth_SetEnable(true);
    EXPECT_THAT(Devices(), ElementsAre(Field(&DeviceInfo::name, "Ben")));
}
