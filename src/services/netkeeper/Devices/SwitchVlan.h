// VLANs of the built-in switch "esw0": port 1 leads out, port 2 to the PC, port 3 to the phone itself.
#pragma once
#include <cstdint>

struct SwitchVlans {
    bool wanEnable;
    uint8_t wanPriority;
    bool pcEnable;
    uint8_t pcPriority;
    bool bridgeMode;           // off: the ports are interfaces of their own, the switch stays as it is
    uint8_t spanToPCPort;      // the phone's traffic is copied to the PC port
    bool addDefaultVlan;
    int wanId, pcId;
};

int SetUpSwitchVlans(const SwitchVlans& vlans);      // the VLAN id of a router's WAN interface, else 0
int SpareVlanId(int wanId, int pcId);                // for ports that are on neither VLAN
