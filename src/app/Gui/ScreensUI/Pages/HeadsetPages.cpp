// Bluetooth headsets.
#include "Bluetooth.h"
#include "FindRow.h"
#include "PageHelp.h"
#include "PageTable.h"
#include "messages.h"

static bool HasAdapter() { return Bluetooth_IsEnable() && Bluetooth_GetDeviceState() != DEVICE_STATE_NONE; }
static bool HasAdapter(CPage&, const ListRow&) { return HasAdapter(); }

static std::string BluetoothState()
{
    return Bluetooth_IsEnable() && !HasAdapter() ? "No adapter" : OnOff(Bluetooth_IsEnable());
}

static ListRows Headsets(CPage& page)
{
    const int state = Bluetooth_GetDeviceState();
    page.SetNote(!Bluetooth_IsEnable()            ? "Bluetooth is off"
                 : state == DEVICE_STATE_NONE     ? "Plug in the Bluetooth adapter"
                 : state == DEVICE_STATE_SCANNING ? "Searching\u2026"
                                                  : "No headsets");
    if (state == DEVICE_STATE_SCANNING)
        page.SetName("Bluetooth: searching\u2026");
    std::list<DeviceInfo> devices;
    Bluetooth_GetDeviceList(devices);
    static const struct { BT_STATE id; const char* name; } kStates[] = {
        {BT_STATE_INIT, "Found"},     {BT_STATE_PAIRING, "Pairing"},     {BT_STATE_ANSWER_PIN, "Pairing"},
        {BT_STATE_PAIRED, "Paired"},  {BT_STATE_CONNECTED, "Connected"}, {BT_STATE_CONNECTING, "Connecting"},
        {BT_STATE_DISCONNECT, "Paired"},
    };
    ListRows rows;
    for (const DeviceInfo& device : devices)
        rows.push_back({device.name,
                        FindRow(kStates, device.state)->name + std::string(device.autoConnect ? "" : ", by hand"),
                        "menu/bluetooth", device, false, device.mac});
    return rows;
}

static void Connect(CPage&, const ListRow& row)
{
    Bluetooth_StopScanDevice();                 // a search would block the connection
    Bluetooth_ConnectDevice(row.As<DeviceInfo>().mac.c_str());
}
static void Disconnect(CPage&, const ListRow& row) { Bluetooth_DisconnectDevice(row.As<DeviceInfo>().mac.c_str()); }
static bool IsConnected(CPage&, const ListRow& row)     // or will be in a moment
{
    const BT_STATE state = row.record.has_value() ? row.As<DeviceInfo>().state : BT_STATE_INIT;
    return state == BT_STATE_CONNECTED || state == BT_STATE_CONNECTING;
}

static void SwitchAutoConnect(CPage&, const ListRow& row)
{
    const auto& device = row.As<DeviceInfo>();
    Bluetooth_SetAutoConnect(device.mac.c_str(), !device.autoConnect);
}

static Form BluetoothName(CPage&)
{
    DeviceInfo phone;
    Bluetooth_GetDeviceInfo(phone);
    return MakeForm<DeviceInfo>(phone, {{"Bluetooth name", &DeviceInfo::name, "FeaturesBluetooth"}},
                                [](const DeviceInfo& data, bool changed) -> std::string {
                                    if (changed && !HasAdapter())
                                        return "Bluetooth cannot be used now. Nothing was stored.";
                                    if (changed)
                                        Bluetooth_SetDeviceName(data.name.c_str());
                                    return "";
                                });
}

static Form BluetoothPin(CPage& page) // of the headset that is the subject
{
    const auto mac = page.Subject<std::string>();
    page.SetCancel([=] { Bluetooth_AnswerPin(mac.c_str(), ""); });
    return MakeForm<OneText>({}, {{"PIN", &OneText::text}}, [=, &page](const OneText& pin, bool) {
        page.SetCancel(nullptr);
        Bluetooth_AnswerPin(mac.c_str(), pin.text.c_str());
        return "";
    });
}

const std::vector<PageEntry> kHeadsetPages = {
    {"bluetooth",
     "Bluetooth",
     "menu/bluetooth",
     Headsets,
     {{"Connect", Connect, nullptr, SOFTKEY_PLAIN,
       [](CPage& page, const ListRow& row) { return !IsConnected(page, row); }},
      {"Disconnect", Disconnect, "Disconnect %1?", SOFTKEY_PLAIN, IsConnected},
      {"Search", [](CPage&) { Bluetooth_StartScanDevice(); }, nullptr, SOFTKEY_PLAIN, HasAdapter},
      OfItem("FeaturesBluetooth", {"Turn On", [](CPage&) { Bluetooth_SetEnable(true); }, nullptr, SOFTKEY_PLAIN,
                                   [](CPage&, const ListRow&) { return !Bluetooth_IsEnable(); }}),
      OfItem("FeaturesBluetooth", {"Turn Off", [](CPage&) { Bluetooth_SetEnable(false); }, nullptr, SOFTKEY_PLAIN,
                                   [](CPage&, const ListRow&) { return Bluetooth_IsEnable(); }}),
      {"Remove", [](CPage&, const ListRow& row) { Bluetooth_DeleteDevice(row.As<DeviceInfo>().mac.c_str()); },
       "Remove %1?"},
      {"Move Up",
       [](CPage&, const ListRow& row) { Bluetooth_AdjustDevicePos(row.As<DeviceInfo>().mac.c_str(), true); }},
      {"Auto-connect", SwitchAutoConnect},
      {"Name", [](CPage&) { OpenPage("bluetooth_name"); }, nullptr, SOFTKEY_PLAIN, HasAdapter}},
     {BT_MSG_RESULT, BT_MSG_HEADSET},
     BluetoothState},
    {"bluetooth_name", "Bluetooth name", "", BluetoothName},
    {"bluetooth_pin", "PIN of the headset", "", BluetoothPin},
};
