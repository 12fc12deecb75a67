#include "WanAddress.h"
#include <arpa/inet.h>
#include <algorithm>
#include <cstring>
#include "AddressText.h"
#include "NetSettings.h"
#include "System/newSystem.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "etlString.h"
#include "messages.h"
#include "netkeeperLog.h"

namespace {

bool IsIPv4Text(const std::string& text)
{
    return ParseIPv4(text) != kUnknownAddress || text == "255.255.255.255";
}
template <class... Texts>
int RunIf(bool valid, const char* command, const Texts&... values)
{
    if (!valid) {
        NKPR_WARNING("command not run, since an address is invalid: %s\n", command);
        return -1;
    }
    return newSystem(ETL_StringHelper::fmtString(command, values.c_str()...));
}
}

uint32_t ParseIPv4(const std::string& text)
{
    in_addr address;
    return inet_pton(AF_INET, text.c_str(), &address) == 1 ? address.s_addr : kUnknownAddress;
}

void StoreIPv6(uint8_t* field, const std::string& text)
{
    in6_addr address;
    if (inet_pton(AF_INET6, text.c_str(), &address) != 1)
        address = in6addr_any;
    memcpy(field, &address, sizeof(address));
}

bool IsIPv6HostText(const std::string& text)
{
    in6_addr address;
    return inet_pton(AF_INET6, text.c_str(), &address) == 1 && !IN6_IS_ADDR_UNSPECIFIED(&address) &&
           !IN6_IS_ADDR_LOOPBACK(&address) && !IN6_IS_ADDR_MULTICAST(&address);
}

bool IsPrefixText(const std::string& text)
{
    const bool number = !text.empty() && text.size() <= 3 && text.find_first_not_of("0123456789") == std::string::npos;
    return number && std::stoi(text) <= 128;
}

int SetInterfaceIPv4(const std::string& name, const std::string& address, const std::string& netmask)
{
    return RunIf(IsHostAddress(address.c_str()) && IsIPv4Text(netmask),
                 "/sbin/ifconfig %s %s netmask %s >/dev/null 2>&1", name, address, netmask);
}

int ClearInterfaceIPv4(const std::string& name)
{
    return RunIf(true, "/sbin/ifconfig %s 0.0.0.0 > /dev/null 2>&1", name);
}

int SetIPv4Gateway(const std::string& name, const std::string& gateway)
{
    const uint32_t old = GetIPv4DefaultGateway(name);
    const int status =
        RunIf(IsHostAddress(gateway.c_str()), "route add default gw %s dev %s >/dev/null 2>&1", gateway, name);
    if (status == 0 && old != kUnknownAddress && old != ParseIPv4(gateway))
        RunIf(true, "route del default gw %s dev %s >/dev/null 2>&1", IPv4Text(old), name);
    return status;
}

int AddInterfaceIPv6(const std::string& name, const std::string& address, const std::string& prefix)
{
    return RunIf(IsIPv6HostText(address) && IsPrefixText(prefix), "/sbin/ifconfig %s add %s/%s > /dev/null 2>&1",
                 name, address, prefix);
}

int RemoveInterfaceIPv6(const std::string& name, const std::string& address, const std::string& prefix)
{
    return RunIf(IsIPv6HostText(address) && IsPrefixText(prefix), "/sbin/ifconfig %s del %s/%s > /dev/null 2>&1",
                 name, address, prefix);
}

int AddIPv6Gateway(const std::string& name, const std::string& gateway)
{
    return RunIf(IsIPv6HostText(gateway), "route -A inet6 add default gw %s dev %s > /dev/null 2>&1", gateway, name);
}

std::string GetIPv6Setting(const char* key, const char* fallback)
{
    return std::string(etlGetRegistryString(layoutTable::networkFile, "Network", key, fallback));
}

bool IsIPv6DNSConfigured()
{
    return etlGetRegistryInt(layoutTable::networkFile, "Network", "IPv6StaticDNS", 0) != 0;
}

void StoreConfiguredIPv6DNS()
{
    StoreIPv6(OpenNetworkInfo()->ipv6Dns1, GetIPv6Setting("IPv6WanPrimaryDNS"));
    StoreIPv6(OpenNetworkInfo()->ipv6Dns2, GetIPv6Setting("IPv6WanSecondaryDNS"));
}

void BroadcastToFamily0(uint32_t address)
{
    if (deviceFamily != 0)
        return;
    msgBroadpostThreadMsg(BROAD_MSG_IP_READY, 0, 0);
    msgBroadpostThreadMsg(BROAD_MSG_IP_STATE, address, 0);
}

void ReleaseIPv4Address()
{
    NetworkInfo& info = *OpenNetworkInfo();
    info.ipv4State = ADDRESS_RELEASED;
    for (auto* field : {&info.ipv4Address, &info.netmask, &info.gateway, &info.dns1, &info.dns2})
        *field = kUnknownAddress;
    ClearInterfaceIPv4(GetWANInterfaceName());
}

void ReleaseIPv6Address()
{
    RemoveStoredIPv6Address();
    NetworkInfo& info = *OpenNetworkInfo();
    info.ipv6State = ADDRESS_RELEASED;
    for (uint8_t* field : {info.ipv6Gateway, info.ipv6Dns1, info.ipv6Dns2})
        std::fill_n(field, 16, 0);
}

void RemoveStoredIPv6Address()
{
    NetworkInfo& info = *OpenNetworkInfo();
    const std::string address = IPv6Text(info.ipv6Address);
    if (IsIPv6HostText(address))
        RemoveInterfaceIPv6(GetWANInterfaceName(), address, std::to_string(info.ipv6Prefix));
    if (info.ipv6State == ADDRESS_IN_USE)       // first, since an address in use must not be empty
        info.ipv6State = ADDRESS_PENDING;
    std::fill_n(info.ipv6Address, 16, 0);
    info.ipv6Prefix = 0;
}

// If the kernel's table has no global address, the query returns the source of outgoing packets, without a prefix.
bool FindIPv6Address(std::string& address, int& prefix)
{
    prefix = 0;
    return GetIPv6Address(address, &prefix, IPV6_GLOBAL) && prefix > 0;
}

void RemoveFoundIPv6Address()
{
    std::string address;
    int prefix;
    if (FindIPv6Address(address, prefix))
        RemoveInterfaceIPv6(GetWANInterfaceName(), address, std::to_string(prefix));
}
