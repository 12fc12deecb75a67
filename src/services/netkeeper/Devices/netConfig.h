// The Ethernet and switch drivers, asked by ioctl. Ports are "eth0", "eth1" and the switch "esw0".
// 0 on success; -1 on failure, which is logged.
#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>
#include "System/SystemNetwork.h"

// An output may be null. All but the link (1: up) are specific to the driver.
int GetPortStatus(const std::string& name, int* status1, int* status2, int* link, int* status0);
bool IsPortLinkUp(const std::string& name);
int SetPortLinkMode(const std::string& name, int speed, bool fullDuplex);      // Mbit/s, 0: automatic
int SetPortQoS(const std::string& name, int value);
int SetPort8021x(const std::string& name, bool enable);
int SetSwitchVlan(const std::string& name, int id, int priority, int cfi);

// Any command that the driver of a port knows, with the values that kPortCommands names for it.
using PortAnswer = std::array<int32_t, 4>;
int RunPortCommand(const std::string& name, int command, const std::vector<int>& values = {},
                   const MacAddress* mac = nullptr, PortAnswer* answer = nullptr);

int IsInterfaceRunning(const std::string& name);      // 1 or 0
int GetSwitchPortLink(int port);                      // 1 or 0; port 1 or 2 of "esw0"

// The driver of "eth0" on the m5x, which also controls the PC port: port 0 is the WAN port, 1 the PC port.
int GetEthLinkState(const std::string& name, int* state);      // 0 when the link is up
int set_linkMode(int speed, int fullDuplex, int port);
int m5x_net_set_vlan(const std::string& name, int enable, int id, int priority, int cfi, int mode, int port);

bool IsQ4xLinkUp(int socket);      // "eth0" of the q4x

// A named command of the switch "esw0".
struct SwitchBlock {
    char name[32]{};
    int32_t value = 0;
    uint8_t ports = 0;              // one port, or a mask: bit 0 is port 1
    uint8_t untaggedPorts = 0;
    uint8_t reserved38[6]{};
    uint8_t command = 0;
    uint8_t reserved45[3]{};
    int32_t status = 0;             // the answer
};
static_assert(sizeof(SwitchBlock) == 52 && offsetof(SwitchBlock, value) == 32 && offsetof(SwitchBlock, command) == 44 &&
              offsetof(SwitchBlock, status) == 48);
bool AskSwitch(int socket, SwitchBlock& block);
