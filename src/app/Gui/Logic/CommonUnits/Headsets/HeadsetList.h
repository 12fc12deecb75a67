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
    BT_STATE GetState(const std::string& mac) const;        // BT_STATE_INIT if not in the list
    bool IsConnectedDevice() const;             // some headset is connected
    bool HasState(std::initializer_list<BT_STATE> states) const;        // some headset is in one of these states

    bool Change(const std::string& mac, const std::function<void(DeviceInfo&)>& change);   // false: not listed
    void SetState(const std::string& mac, BT_STATE state);
    void AddScanned(const std::string& mac, BT_DEVICE_TYPE type);       // or marks a listed one as scanned
    void ForgetScanned();                       // keeps the headsets, but no longer as scanned
    void RemoveUnknownDevice();                 // removes scanned devices of unknown type
    bool Move(const std::string& mac, bool up); // past the next paired headset
    void Remove(const std::string& mac);
    void Clear();
    void SyncDevice(const std::list<DeviceInfo>& stored);       // makes the list contain the stack's headsets

    void LoadConfig();                          // adds saved headsets that are not listed yet
    bool SaveListToFile() const;                // only paired headsets; an empty list does not change the file

private:
    struct Headset : DeviceInfo {
        bool scanned = false;
    };
    using List = std::list<Headset>;
    List::iterator At(const std::string& mac);

    mutable std::mutex m_lock;
    List m_devices;
};
