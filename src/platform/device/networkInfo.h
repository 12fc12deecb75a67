// The state of the network: the shared object "networkInfo", which netkeeper creates and writes field by field,
// without a lock. Everybody else asks DeviceLib.h.
#pragma once
#include <cstddef>
#include <cstdint>

struct NetworkInfo {
    uint32_t ownerTask;                                            //   0
    uint8_t  mac[12];                                              //   4 address in the first 6
    int32_t  ipv4State, ipv6State;                                 //  16 -1 released, 0 initial, 1 no address, 2 in use
    int32_t  wanType;                                              //  24 0 DHCP, 1 PPPoE, 2 static
    int32_t  ipv6WanType;                                          //  28 0 DHCPv6, 1 static
    int32_t  ipMode;                                               //  32 0 IPv4 only, 1 IPv6 only, 2 both
    int32_t  ipv6Conflict, link, ipv4Conflict;                     //  36
    uint32_t ipv4Address, netmask, gateway, dns1, dns2;            //  48 network order; 0xffffffff unknown
    int32_t  bridgeMode;                                           //  68
    int32_t  reserved72[2];
    int32_t  timeFlag, timeOffsetA, timeOffsetB;                   //  80 seconds
    int32_t  reserved92;
    int32_t  ipv6View;                                             //  96
    int32_t  vlanEnable, vlanId, vlanCfi, vlanPriority, qos;       // 100
    int32_t  ipv6Prefix;                                           // 120
    uint8_t  ipv6Address[16], ipv6Mask[16], ipv6Gateway[16], ipv6Dns1[16], ipv6Dns2[16];   // 124
    int32_t  pcVlanEnable, pcVlanId, pcVlanCfi, pcVlanPriority;    // 204
};
static_assert(sizeof(NetworkInfo) == 220 && offsetof(NetworkInfo, ipv4Address) == 48
              && offsetof(NetworkInfo, ipv6Address) == 124 && offsetof(NetworkInfo, pcVlanEnable) == 204);
