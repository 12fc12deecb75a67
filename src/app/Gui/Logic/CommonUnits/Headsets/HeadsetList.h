// The headsets that the phone knows, in the user's order, and those that the last scan found. Any thread.
#pragma once
#include <functional>
#include <mutex>
#include "Bluetooth.h"

bool IsPairedState(BT_STATE state);

class CHeadsetList {
public:
    std::list<DeviceInfo> GetDeviceList() const;
    std::list<DeviceInfo> GetScanedDeviceList() const;
    bool GetBluetoothInfoByMac(const std::string& mac, DeviceInfo& device) const;
    BT_STATE GetState(const std::string& mac) const;        // BT_STATE_INIT for one that is not there
    bool IsConnectedDevice() const;             // some headset is connected
    bool HasState(std::initializer_list<BT_STATE> states) const;        // some headset is in one of them

    bool Change(const std::string& mac, const std::function<void(DeviceInfo&)>& change);   // false: not there
    void SetState(const std::string& mac, BT_STATE state);
    void AddScanned(const std::string& mac, BT_DEVICE_TYPE type);       // or marks it if it is known
    void ForgetScanned();                       // they stay in the list
    void RemoveUnknownDevice();                 // removes scanned devices of unknown type
    bool Move(const std::string& mac, bool up); // past the next one that is paired
    void Remove(const std::string& mac);
    void Clear();
    void SyncDevice(const std::list<DeviceInfo>& stored);       // keeps those that the stack has, and adds the others

    void LoadConfig();                          // adds those that are not there yet
    bool SaveListToFile() const;                // the paired ones; an empty list leaves the file alone

private:
    struct Headset : DeviceInfo {
        bool scanned = false;
    };
    using List = std::list<Headset>;
    List::iterator At(const std::string& mac);

    mutable std::mutex m_lock;
    List m_devices;
};
