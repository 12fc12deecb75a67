// The shared record "networkInfo" and what the system knows about its interfaces, routes and name servers.
#pragma once
#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <ctime>
#include <string>
#include "networkInfo.h"

// The record as this daemon uses it: NetworkInfo, with fields that several threads and processes may read and write.
struct NetworkRecord {
    std::atomic<uint32_t> ownerTask;
    uint8_t mac[12];
    std::atomic<int32_t> ipv4State, ipv6State, wanType, ipv6WanType, ipMode, ipv6Conflict, link, ipv4Conflict;
    std::atomic<uint32_t> ipv4Address, netmask, gateway, dns1, dns2;
    std::atomic<int32_t> bridgeMode, reserved72[2], timeFlag, timeOffsetA, timeOffsetB, reserved92, ipv6View;
    std::atomic<int32_t> vlanEnable, vlanId, vlanCfi, vlanPriority, qos, ipv6Prefix;
    uint8_t ipv6Address[16], ipv6Mask[16], ipv6Gateway[16], ipv6Dns1[16], ipv6Dns2[16];
    std::atomic<int32_t> pcVlanEnable, pcVlanId, pcVlanCfi, pcVlanPriority;
};
static_assert(sizeof(NetworkRecord) == sizeof(NetworkInfo) &&
              offsetof(NetworkRecord, ipv4Address) == offsetof(NetworkInfo, ipv4Address) &&
              offsetof(NetworkRecord, qos) == offsetof(NetworkInfo, qos) &&
              offsetof(NetworkRecord, pcVlanEnable) == offsetof(NetworkInfo, pcVlanEnable) &&
              std::atomic<int32_t>::is_always_lock_free);

enum ADDRESS_STATE { ADDRESS_RELEASED = -1, ADDRESS_INITIAL = 0, ADDRESS_WAITED_FOR = 1, ADDRESS_IN_USE = 2 };
enum WAN_TYPE { WAN_DHCP = 0, WAN_PPPOE = 1, WAN_STATIC = 2 };
enum IP_MODE { IP_MODE_V4 = 0, IP_MODE_V6 = 1, IP_MODE_BOTH = 2 };
inline constexpr uint32_t kUnknownAddress = 0xffffffff;
using MacAddress = std::array<uint8_t, 6>;

NetworkRecord* OpenNetworkInfo();
int RefreshNetworkInfoSettings(NetworkRecord* info);      // 0 without record
int ReadConfWANType();
bool IsWanVlanInForce();

std::string GetWANInterfaceName();
uint32_t GetInterfaceAddress(
    const std::string& name);      // an empty name means the WAN interface; kUnknownAddress: none
uint32_t GetInterfaceNetmask(const std::string& name);
int GetInterfaceIndex(const std::string& name);      // -1: no such interface
bool GetInterfaceMAC(MacAddress& mac, const std::string& name);
std::string FormatMAC(const uint8_t* mac);
std::string IPv4Text(uint32_t address);      // network order
std::string IPv6Text(const uint8_t* address);
bool IsValidIPv6Text(const std::string& text);

int ReadRouteAndDNS(NetworkRecord* info);      // gateway and name servers as the system has them now
void WriteDNSFile(NetworkRecord* info, const std::string& domain,
                  int family);      // family 0: IPv4 event, 1: IPv6 event
void WriteKeyLine(const std::string& file, const std::string& key, const std::string& value, char separator);

enum IPV6_SCOPE { IPV6_GLOBAL = 0, IPV6_LINK_LOCAL = 0x20 };
bool GetIPv6Address(std::string& address, int* prefix, int scope);
bool GetIPv6DefaultGateway(std::string& gateway);
bool get_output_if(std::string& address);      // where packets to a far IPv6 host would come from

// Text of the value in force; left unchanged when it is unknown.
void GetAddressText(std::string& text);
void GetNetmaskText(std::string& text);
void GetGatewayText(std::string& text);
void GetPrimaryDNSText(std::string& text);
void GetSecondaryDNSText(std::string& text);

time_t GetLocalTime();
