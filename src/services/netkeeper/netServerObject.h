// The thread "netServer": brings the network up and watches cable, VLAN and address conflicts.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include "Addresses/ArpLink.h"
#include "Devices/VlanState.h"
#include "Devices/netDeviceObject.h"
#include "ReadWatch.h"
#include "etlIni.h"
#include "etlMessage.h"

class netServerObject : public chThreadLocal {
public:
    using DeviceFactory = std::unique_ptr<netDeviceObject> (*)();
    explicit netServerObject(DeviceFactory createDevice = CreateNetDevice);
    ~netServerObject() override;
    static netServerObject* GetInstance();      // null while there is none

    int TryThreadMessage(msgObject& msg) override;
    int AfterThreadLaunched() override;
    int BeforeThreadShutdown() override;

    enum PROBE_MODE { PROBE_ASK = 0, PROBE_ANNOUNCE = 1, PROBE_REPLY = 2 };      // the last two only send
    // MAC text of another host that has the address (network order), else empty.
    std::string ProbeIPConflict(uint32_t address, int milliseconds, int mode);
    std::string WatchARP(uint32_t address, int milliseconds);      // checks one received frame for such a host
    int OnConflictTimer(msgObject& msg);
    int OnLinkTimer(msgObject& msg);

private:
    void OnResetUpNetwork(msgObject& msg);
    int OnCheckIPUsed(msgObject& msg);
    void OnCreateHostThread(msgObject& msg);
    void OnNetworkChanged(msgObject& msg);
    void OnConfigChanged(msgObject& msg);
    int OnCheckVlanChanged(msgObject& msg);
    int OnCheckNetworkComplete(msgObject& msg);
    int OnStartupStep(msgObject& msg);

    void SetupNetwork();
    void OnCableConnected();
    void OnCableDisconnected();
    void ReleaseAllAddresses();
    void ClearSharedAddresses();
    void UseVlan(const VlanChoice& vlan, int enable);
    void LogNetworkInfo();
    bool IsAddressMissing() const;

    bool IsIPv4Watched() const;
    void OnArpFrame();
    void CheckIPv4Conflict();
    void BeginIPv4Conflict(uint32_t address, const std::string& mac);
    void EndIPv4Conflict(uint32_t address);      // unless the other host still has the address
    void CheckIPv6Conflict();
    bool IsStillTaken(uint32_t address);
    void BroadcastConflictEnd();
    void WatchForConflicts();

    const DeviceFactory m_createDevice;
    NetworkInfo* m_info = nullptr;
    int m_savedWanType = -1;
    chThreadTimer m_linkTimer;
    chThreadTimer m_conflictTimer;
    chThreadTimer m_startupTimer;
    CArpLink m_arp;
    CReadWatch m_arpWatch;
    std::unique_ptr<netDeviceObject> m_device;
    std::optional<ETL_RegistryHelper::chRegistryMonitor> m_vlanMonitor;
    int m_startupCalls = 0;
    bool m_complete = false;      // the wait for the first addresses is over
};
