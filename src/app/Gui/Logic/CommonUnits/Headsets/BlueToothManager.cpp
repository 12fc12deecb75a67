#include "absent.h"

#include "BlueToothManager.h"

struct CBlueToothManager::State {};

CBlueToothManager::CBlueToothManager() : chThreadLocal("bluetooththread"), m_pState(std::make_unique<State>()) {}
CBlueToothManager::~CBlueToothManager() = default;

CBlueToothManager* CBlueToothManager::GetInstance()
{
    static auto* const instance = new CBlueToothManager;
    return instance;
}

bool CBlueToothManager::IsEnable() const
{
    Absent(__func__);
    return {};
}

DEVICE_STATE CBlueToothManager::GetDeviceState() const
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::GetDeviceInfo(DeviceInfo& own) const
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::GetDeviceList(std::list<DeviceInfo>& devices) const
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::GetScanedDeviceList(std::list<DeviceInfo>& devices) const
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::GetBluetoothInfoByMac(const char* mac, DeviceInfo& device) const
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::IsConnectedDevice() const
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::IsBTHSUsable() const
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::SetEnable(bool on)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::StartScanDevice()
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::StopScanDevice()
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::ConnectDevice(const std::string& mac)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::DisconnectDevice(const std::string& mac)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::DeleteDevice(const char* mac)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::AdjustDevicePos(const std::string& mac, bool up)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::SetAutoConnect(const std::string& mac, bool on)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::SetDeviceName(const std::string& name)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::AnswerPin(const std::string& mac, const std::string& pin)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::AnswerConfirmPIN(bool accept)
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::HSPlayRing()
{
    Absent(__func__);
    return {};
}

bool CBlueToothManager::HSStopRing()
{
    Absent(__func__);
    return {};
}

int CBlueToothManager::AfterThreadLaunched()
{
    Absent(__func__);
    return {};
}

int CBlueToothManager::TryThreadMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}
