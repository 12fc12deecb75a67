#include "SystemNetwork.h"
#include <arpa/inet.h>
#include "Devices/VlanState.h"
#include "NetSettings.h"
#include "etlIni.h"
#include "etlLock.h"
#include "netkeeperLog.h"

using namespace layoutTable;

namespace {

void SetDefaults(NetworkInfo& info)
{
    info.wanType = -1;
    for (auto* address : {&info.ipv4Address, &info.netmask, &info.gateway, &info.dns1, &info.dns2})
        *address = kUnknownAddress;
    info.bridgeMode = 1;
    info.reserved72[0] = info.reserved72[1] = -1;
}

NetworkInfo* CreateOrOpen()
{
    bool created = false;
    chNamedObjectManager::Lock();
    auto* info = static_cast<NetworkInfo*>(
        chNamedObjectManager::GetNamedObject("networkInfo", sizeof(NetworkInfo), &created));
    if (created)
        SetDefaults(*info);
    chNamedObjectManager::Unlock();
    return info;
}

void RefreshBridgeMode(NetworkInfo& info)
{
    info.bridgeMode = GetCfgBridgeMode();
    if (info.wanType == WAN_PPPOE && info.bridgeMode)
        SetCfgBridgeMode(info.bridgeMode = 0);
    if (deviceFamily > 3)
        SetCfgBridgeMode(info.bridgeMode = 1);
}

int ClampedPriority(int priority) { return priority > 7 ? 0 : priority; }

void RefreshVlans(NetworkInfo& info)
{
    info.vlanId = GetVlanID();
    info.vlanEnable = IsVlanId(info.vlanId) ? GetVlanEnable() : 0;
    info.vlanCfi = GetCfgVlanCFI();
    info.vlanPriority = ClampedPriority(GetVlanPriority());

    info.pcVlanId = GetCfgPCVlanID();
    info.pcVlanEnable = IsVlanId(info.pcVlanId) ? GetCfgPCVlanEnable() : 0;
    info.pcVlanCfi = 0;
    info.pcVlanPriority = ClampedPriority(GetCfgPCVlanPriority());
}

void PutAddressText(std::string& text, uint32_t ipv4, const uint8_t* ipv6)
{
    if (OpenNetworkInfo()->ipv6View)
        text = IPv6Text(ipv6);
    else if (ipv4 != kUnknownAddress)
        text = IPv4Text(ipv4);
}

}

NetworkInfo* OpenNetworkInfo()
{
    static NetworkInfo* info = CreateOrOpen();
    return info;
}

int RefreshNetworkInfoSettings(NetworkInfo* info)
{
    if (!info)
        return 0;
    info->ipv6WanType = etlGetRegistryInt(networkFile, "Network", "IPv6WANType", 0);
    info->ipMode = etlGetRegistryInt(networkFile, "Network", "IPAddressMode", IP_MODE_V4);
    info->wanType = ReadConfWANType();
    RefreshBridgeMode(*info);
    RefreshVlans(*info);
    return 1;
}

int ReadConfWANType()
{
    const char *file = networkFile, *section = wanSection, *key = wanTypeKey;
    NKPR_INFO("network_system_ini[cfg_num] = %s\t\t\t  network_section[cfg_num] = %s\t\t\t  wan_type[cfg_num] = %s\n",
              file, section, key);
    const int type = etlGetRegistryInt(file, section, key, WAN_DHCP);
    return type < WAN_DHCP || type > WAN_STATIC ? WAN_DHCP : type;
}

bool IsWanVlanInForce() { return GetVlanEnable() && IsVlanId(GetVlanID()) && OpenNetworkInfo()->wanType != WAN_PPPOE; }

std::string GetWANInterfaceName()
{
    const NetworkInfo& info = *OpenNetworkInfo();
    if (info.wanType == WAN_PPPOE)
        return "ppp0";
    const bool viaSwitch = info.bridgeMode && deviceFamily <= 3;
    const bool managedSwitch = viaSwitch && (deviceFamily == 0 || deviceFamily == 2);
    const bool hasVlan = info.vlanEnable && !managedSwitch && (info.wanType == WAN_DHCP || info.wanType == WAN_STATIC);
    return (viaSwitch ? "esw0" : "eth0") + (hasVlan ? "." + std::to_string(info.vlanId) : "");
}

std::string FormatMAC(const uint8_t* mac)
{
    char text[18];
    snprintf(text, sizeof text, "%.2x:%.2x:%.2x:%.2x:%.2x:%.2x", mac[0], mac[1], mac[2], mac[3], mac[4], mac[5]);
    return text;
}

std::string IPv4Text(uint32_t address)
{
    char text[INET_ADDRSTRLEN];
    return inet_ntop(AF_INET, &address, text, sizeof text);
}

std::string IPv6Text(const uint8_t* address)
{
    char text[INET6_ADDRSTRLEN];
    return inet_ntop(AF_INET6, address, text, sizeof text);
}

bool IsValidIPv6Text(const std::string& text)
{
    in6_addr address;
    return inet_pton(AF_INET6, text.c_str(), &address) == 1;
}

void GetAddressText(std::string& text)
{
    const NetworkInfo& info = *OpenNetworkInfo();
    text = "0.0.0.0";
    std::string current;
    if (info.ipv6View && GetIPv6Address(current, nullptr, IPV6_GLOBAL))
        text = current;
    else
        PutAddressText(text, info.ipv4Address, info.ipv6Address);
}

void GetNetmaskText(std::string& text)
{
    PutAddressText(text, OpenNetworkInfo()->netmask, OpenNetworkInfo()->ipv6Mask);
}
void GetGatewayText(std::string& text)
{
    PutAddressText(text, OpenNetworkInfo()->gateway, OpenNetworkInfo()->ipv6Gateway);
}
void GetPrimaryDNSText(std::string& text)
{
    PutAddressText(text, OpenNetworkInfo()->dns1, OpenNetworkInfo()->ipv6Dns1);
}
void GetSecondaryDNSText(std::string& text)
{
    PutAddressText(text, OpenNetworkInfo()->dns2, OpenNetworkInfo()->ipv6Dns2);
}

time_t GetLocalTime() { return time(nullptr) + OpenNetworkInfo()->timeOffsetA + OpenNetworkInfo()->timeOffsetB; }
