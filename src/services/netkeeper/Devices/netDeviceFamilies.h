// The phone families: how their ports are wired and which programs serve them.
#pragma once
#include "netDeviceObject.h"

// The functions that all families share. Each family has its own programs.
class familyDevice : public netDeviceObject {
public:
    int Set802dot1x() override;
    int SetVPN() override;
    int SetLLDP() override;

protected:
    struct LinkMode {
        int speed;                // Mbit/s, 0: automatic
        bool fullDuplex;
        const char* name;         // as "configswitch" takes it
    };

    static const char* ClassName();                  // in the log
    static std::string Script(const char* name);
    static bool IsBridged();                         // phone and PC port are connected by the switch "esw0"
    static const char* WanPort();                    // "esw0" or "eth0"
    static void ForwardReservedMulticast();          // of 802.1X and LLDP, through a bridging switch
    static void RunSupplicant();
    static void StartLogoffDaemon();                 // from 802.1X
    static const LinkMode& ReadLinkMode(int port);
};

// One port, "eth0". VLANs are interfaces made by vconfig.
class singlePortDevice : public familyDevice {
public:
    int SetVlan() override;

private:
    static int FindVlanInterface();
    void RemoveVlanInterface();

    int m_vlanInterface = FindVlanInterface();      // id of the existing VLAN, perhaps of an earlier run; 0: none
};

class q4x_netDeviceObj : public singlePortDevice {
public:
    bool IsWANCableConnected(int socket) override;
};

class dect_netDeviceObj : public singlePortDevice {
public:
    bool IsWANCableConnected(int socket) override;
};

// A managed switch that text commands control; in router mode "eth0" and a PC port that a script sets up.
class managedSwitchDevice : public familyDevice {
public:
    bool IsWANCableConnected(int socket) override;
    int Set802dot1x() override;
    int SetVlan() override;
    int SetLanPort() override;
    int SetPortSpeed(int port) override;

protected:
    static int LimitTraffic(const std::string& scriptArgument);

private:
    static void SetVlanMulticast();
    static void SetUpRouter();
};

class d8x_netDeviceObj : public managedSwitchDevice {
public:
    int SetQoS(int value) override;
};

class p9x_netDeviceObj : public managedSwitchDevice {
public:
    int SetQoS(int value) override;
};

// A switch that its driver controls; in router mode "eth0" and "eth1".
class r7x_netDeviceObj : public familyDevice {
public:
    bool IsWANCableConnected(int socket) override;
    int Set802dot1x() override;
    int SetVlan() override;
    int SetLanPort() override;
    int SetQoS(int value) override;
    int SetPortSpeed(int port) override;
};

// "eth0", whose driver also controls the PC port.
class m5x_netDeviceObj : public familyDevice {
public:
    bool IsWANCableConnected(int socket) override;
    int Set802dot1x() override;
    int SetVlan() override;
    int SetLanPort() override;
    int SetPortSpeed(int port) override;
    int SetSnmp() override;
};
