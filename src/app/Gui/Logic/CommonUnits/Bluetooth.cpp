#include "Bluetooth.h"
#include <cstring>
#include "Headsets/BlueToothManager.h"
#include "messages.h"

void Bluetooth_Init() { uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(CBlueToothManager::GetInstance()); }

static unsigned Thread() { return msgGetThreadByName("bluetooththread"); }

static bool Post(uint32_t id, bool value = false)
{
    msgPostMsgToThread(Thread(), id, value, 0);
    return true;
}

static bool Post(uint32_t id, bool value, const char* text)
{
    if (text)
        msgPostMsgToThreadEx(Thread(), id, value, 0, int(strlen(text) + 1), text);
    return text;
}

// The adapter

void Bluetooth_SetEnable(bool on) { Post(BT_MSG_ENABLE, on); }
bool Bluetooth_IsEnable() { return CBlueToothManager::GetInstance()->IsEnable(); }
DEVICE_STATE Bluetooth_GetDeviceState() { return CBlueToothManager::GetInstance()->GetDeviceState(); }
bool Bluetooth_GetDeviceInfo(DeviceInfo& own) { return CBlueToothManager::GetInstance()->GetDeviceInfo(own); }
bool Bluetooth_SetDeviceName(const char* name) { return Post(BT_MSG_SET_NAME, false, name); }
bool Bluetooth_StartScanDevice() { return Post(BT_MSG_SCAN, true); }
bool Bluetooth_StopScanDevice() { return Post(BT_MSG_SCAN, false); }

// Headsets

static const CHeadsetList& Headsets() { return CBlueToothManager::GetInstance()->GetHeadsets(); }

bool Bluetooth_GetDeviceList(std::list<DeviceInfo>& devices)
{
    devices.splice(devices.end(), Headsets().GetDeviceList());
    return true;
}

bool Bluetooth_GetScanedDeviceList(std::list<DeviceInfo>& devices)
{
    devices.splice(devices.end(), Headsets().GetScanedDeviceList());
    return true;
}

bool Bluetooth_GetBluetoothInfoByMac(const char* mac, DeviceInfo& device)
{
    return mac && Headsets().GetBluetoothInfoByMac(mac, device);
}

bool Bluetooth_IsConnected() { return Headsets().IsConnectedDevice(); }
bool Bluetooth_ConnectDevice(const char* mac) { return Post(BT_MSG_CONNECT, true, mac); }
bool Bluetooth_DisconnectDevice(const char* mac) { return Post(BT_MSG_CONNECT, false, mac); }
bool Bluetooth_DeleteDevice(const char* mac) { return mac ? Post(BT_MSG_DELETE, false, mac) : Post(BT_MSG_DELETE); }
bool Bluetooth_AdjustDevicePos(const char* mac, bool up) { return Post(BT_MSG_MOVE, up, mac); }
void Bluetooth_SetAutoConnect(const char* mac, bool on) { Post(BT_MSG_AUTO_CONNECT, on, mac); }

bool Bluetooth_AnswerPin(const char* mac, const char* pin)
{
    return mac && pin && Post(BT_MSG_ANSWER_PIN, false, (std::string(mac) + "&" + pin).c_str());
}

// Calls

void Bluetooth_HSPlayRing() { Post(BT_MSG_RING, true); }
void Bluetooth_HSStopRing() { Post(BT_MSG_RING, false); }
bool Bluetooth_CallIn(const char* number) { return Post(BT_MSG_CALL_IN, false, number); }
bool Bluetooth_Callout(const char* number) { return Post(BT_MSG_CALL_OUT, false, number); }
bool Bluetooth_AnswerCall() { return Post(BT_MSG_CALL_ANSWER); }
bool Bluetooth_EndCall() { return Post(BT_MSG_CALL_END); }
