// The VLAN in force and the one learnt by LLDP, kept in "/tmp/vlan" while the phone runs.
#pragma once

inline constexpr const char* kVlanFile = "/tmp/vlan";
inline constexpr int kNoQoS = 99;

struct VlanChoice {
    int enable = 0;
    int id = 0;
    int priority = 0;
    int qos = kNoQoS;
};

bool IsVlanId(int id);                        // 1 to 4094
bool IsValidVlan(int id, int& priority);      // a priority above 7 becomes 0
bool HasLldpVlan();                           // LLDP has sent a VLAN id, enabled or not
bool GetLldpVlan(VlanChoice& vlan);           // true when it is enabled
int SetCurrentVlan(const VlanChoice& vlan);

// The VLAN that should be in force: learnt by LLDP, else configured, else sent by DHCP (0: none). False without one.
bool ChooseVlan(int dhcpId, VlanChoice& vlan);

int GetVlanID();
int GetVlanEnable();
int GetVlanPriority();
bool GetCurrentVlan(int& enable, int& id, int& priority, int& cfi);      // true when enabled
