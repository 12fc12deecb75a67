// Ports, switch and network programs of one phone family, and the address services on them. Thread "netServer".
#pragma once
#include <memory>
#include "Addresses/dhcpService.h"
#include "Addresses/pppoeService.h"
#include "Addresses/staticService.h"

class netDeviceObject {
public:
    virtual ~netDeviceObject() = default;

    virtual bool IsWANCableConnected(int socket) = 0;      // any packet socket
    virtual int SetPromisc();
    virtual int Set802dot1x() = 0;
    virtual int SetVlan() = 0;
    virtual int StartIPService();
    virtual int SetLanPort() { return 1; }
    virtual int SetQoS(int /*value*/) { return 1; }
    virtual int SetVPN() = 0;
    enum PORT { PORT_WAN = 1, PORT_PC = 2 };
    virtual int SetPortSpeed(int /*port*/) { return 1; }
    virtual int SetLLDP() { return 1; }
    virtual int SetMTU();
    virtual int ReleaseIP() { return 1; }
    virtual int ReleaseDevice() { return 1; }
    virtual int SetSnmp() { return 1; }

    baseService* GetIPv4Service();      // of the WAN type in the shared record
    baseService* GetIPv6Service(int ipv6WanType);

    int SetupNetwork();      // takes 6 s, with LLDP up to 26
    void ReleaseNetwork();
    void OnCableConnected();
    void OnCableDisconnected();
    void OnNetworkChange();
    void OnSettingChange(int wanType);
    int ResetVlan();
    int UpdateQoS();

    // ---- Not called in this phone

    int ApplyMTU() { return SetMTU(); }

private:
    void WaitForLldpVlan();
    void PrepareIPv6();
    static void StartService(baseService*& running, baseService* service);
    void StopServices();

    staticIPv4Server m_staticIPv4;
    staticIPv6Server m_staticIPv6;
    dhcpIPv4Server m_dhcpIPv4;
    dhcpIPv6Server m_dhcpIPv6;
    pppoeService m_pppoe;
    nullService m_none;
    bool m_ready = false;                      // past the wait for LLDP
    baseService* m_runningIPv4 = nullptr;      // created and not yet destroyed
    baseService* m_runningIPv6 = nullptr;
};

// The device object of this phone's family; null for a family without one.
std::unique_ptr<netDeviceObject> CreateNetDevice();
