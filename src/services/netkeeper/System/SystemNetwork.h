// The shared record "networkInfo" and what the system knows about its interfaces, routes and name servers.
#pragma once
#include <array>
#include <cstdint>
#include <ctime>
#include <string>
#include <vector>
#include "networkInfo.h"

enum ADDRESS_STATE { ADDRESS_RELEASED = -1, ADDRESS_INITIAL = 0, ADDRESS_PENDING = 1, ADDRESS_IN_USE = 2 };
enum WAN_TYPE { WAN_DHCP = 0, WAN_PPPOE = 1, WAN_STATIC = 2 };
enum IP_MODE { IP_MODE_V4 = 0, IP_MODE_V6 = 1, IP_MODE_BOTH = 2 };
inline constexpr uint32_t kUnknownAddress = 0xffffffff;
using MacAddress = std::array<uint8_t, 6>;

NetworkInfo* OpenNetworkInfo();
int RefreshNetworkInfoSettings(NetworkInfo* info);      // 0 without record
int ReadConfWANType();
bool IsWanVlanInForce();

std::string GetWANInterfaceName();
uint32_t GetInterfaceAddress(const std::string& name);      // "" the WAN interface; kUnknownAddress: none
uint32_t GetInterfaceNetmask(const std::string& name);
uint32_t GetIPv4DefaultGateway(const std::string& name);      // of any interface when the name is empty
int GetInterfaceIndex(const std::string& name);      // -1: no such interface
bool GetInterfaceMAC(MacAddress& mac, const std::string& name);
std::string FormatMAC(const uint8_t* mac);
std::string IPv4Text(uint32_t address);      // network order
std::string IPv6Text(const uint8_t* address);
bool IsValidIPv6Text(const std::string& text);

int ReadRouteAndDNS(NetworkInfo* info);      // the system's current gateway and name servers
void WriteDNSFile(NetworkInfo* info, const std::string& domain, int family);      // domain learnt by: 0 IPv4, 1 IPv6
void WriteKeyLine(const std::string& file, const std::string& key, const std::string& value, char separator);

enum IPV6_SCOPE { IPV6_GLOBAL = 0, IPV6_LINK_LOCAL = 0x20 };
struct IPv6Address {
    std::string text;
    int prefix;
    bool isOutdated;      // deprecated: its preferred lifetime has ended
};
std::vector<IPv6Address> ReadWanIPv6Addresses(int scope);      // that can be used, the outdated ones last
bool GetIPv6Address(std::string& address, int* prefix, int scope);
bool GetIPv6DefaultGateway(std::string& gateway);
bool get_output_if(std::string& address);      // source address of packets to global IPv6 hosts

// Text of the value in force; left unchanged when it is unknown.
void GetAddressText(std::string& text);
void GetNetmaskText(std::string& text);
void GetGatewayText(std::string& text);
void GetPrimaryDNSText(std::string& text);
void GetSecondaryDNSText(std::string& text);

time_t GetLocalTime();
