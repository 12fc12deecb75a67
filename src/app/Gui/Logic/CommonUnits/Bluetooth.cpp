#include "absent.h"

#include "Bluetooth.h"

void Bluetooth_Init()
{
    Absent(__func__);
}

void Bluetooth_SetEnable(bool on)
{
    Absent(__func__);
}

bool Bluetooth_IsEnable()
{
    Absent(__func__);
    return {};
}

DEVICE_STATE Bluetooth_GetDeviceState()
{
    Absent(__func__);
    return {};
}

bool Bluetooth_GetDeviceInfo(DeviceInfo& own)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_SetDeviceName(const char* name)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_StartScanDevice()
{
    Absent(__func__);
    return {};
}

bool Bluetooth_StopScanDevice()
{
    Absent(__func__);
    return {};
}

bool Bluetooth_GetDeviceList(std::list<DeviceInfo>& devices)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_GetScanedDeviceList(std::list<DeviceInfo>& devices)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_GetBluetoothInfoByMac(const char* mac, DeviceInfo& device)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_IsConnected()
{
    Absent(__func__);
    return {};
}

bool Bluetooth_ConnectDevice(const char* mac)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_DisconnectDevice(const char* mac)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_DeleteDevice(const char* mac)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_AnswerPin(const char* mac, const char* pin)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_AdjustDevicePos(const char* mac, bool up)
{
    Absent(__func__);
    return {};
}

void Bluetooth_SetAutoConnect(const char* mac, bool on)
{
    Absent(__func__);
}

void Bluetooth_HSPlayRing()
{
    Absent(__func__);
}

void Bluetooth_HSStopRing()
{
    Absent(__func__);
}

bool Bluetooth_CallIn(const char* number)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_Callout(const char* number)
{
    Absent(__func__);
    return {};
}

bool Bluetooth_AnswerCall()
{
    Absent(__func__);
    return {};
}

bool Bluetooth_EndCall()
{
    Absent(__func__);
    return {};
}
