#include "DhcpScript.h"
#include <cstdlib>
#include <iterator>
#include <sstream>
#include <vector>
#include "DhcpOptions.h"
#include "NetSettings.h"
#include "System/newSystem.h"
#include "WanAddress.h"
#include "etlMessage.h"
#include "etlString.h"
#include "messages.h"
#include "netkeeperLog.h"

namespace {

std::vector<std::string> SplitWords(const std::string& text)
{
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

std::string FirstWord(const std::string& text)
{
    const auto words = SplitWords(text);
    return words.empty() ? std::string() : words[0];
}

void StoreIPv4DNS(NetworkInfo& info)
{
    const auto servers = GetCfgStaticDNSEnable() ? std::vector<std::string>{GetCfgPrimaryDNS(), GetCfgSecondaryDNS()}
                                                 : SplitWords(GetDhcpEnvDNS());
    if (servers.empty())
        return;
    info.dns1 = ParseIPv4(servers[0]);
    info.dns2 = servers.size() > 1 ? ParseIPv4(servers[1]) : kUnknownAddress;   // the last lease may have named another
}

void BroadcastIPv4Address(uint32_t address)
{
    NKPR_INFO("BroadpostThreadMsg : **** MSG_NETWORK_CHANGED ***\n");
    msgBroadpostThreadMsg(MSG_NETWORK_CHANGED, 0, 0);
    BroadcastToFamily0(address);
    if (const int vlan = atoi(GetDhcpOption("VlanID").c_str()))
        msgBroadpostThreadMsg(MSG_DHCP_VLAN, vlan, 0);
}

void StoreIPv4Address(NetworkInfo& info, uint32_t address, uint32_t netmask)
{
    const bool changed = info.ipv4State != ADDRESS_IN_USE || info.ipv4Address != address || info.netmask != netmask;
    if (!info.link || !changed)
        return;
    info.ipv4Address = address;
    info.netmask = netmask;
    info.ipv4State = ADDRESS_IN_USE;
    BroadcastIPv4Address(address);
}

void ApplyLease(NetworkInfo& info, const std::string& interfaceName)
{
    NKPR_INFO("DHCP provided by %s for %s seconds\n", GetDhcpEnvServerId().c_str(), GetDhcpEnvLease().c_str());
    const std::string address = GetDhcpEnvIP(), netmask = GetDhcpEnvSubnet();
    const std::string router = FirstWord(GetDhcpEnvRouter()); // a lease may name several
    const bool applied = SetInterfaceIPv4(interfaceName, address, netmask) == 0;
    if (!router.empty())
        SetIPv4Gateway(interfaceName, router);
    StoreIPv4DNS(info);
    WriteDNSFile(&info, GetDhcpEnvDomain(), 0);

    info.gateway = ParseIPv4(router);
    if (applied)
        StoreIPv4Address(info, ParseIPv4(address), ParseIPv4(netmask));
    msgBroadpostThreadMsg(BROAD_MSG_DHCP_TIME, 0, 0);
    msgBroadpostThreadMsg(MSG_UPDATE_DHCP_OPTION, 0, 0);
}

struct Ipv6Event {
    std::string reason, address, nameServers, prefix, domain;
};

Ipv6Event ReadIpv6Event()
{
    const Ipv6Event event{GetDhcpEnv("reason"), GetDhcpEnv("new_ip6_address"), GetDhcpEnv("new_dhcp6_name_servers"),
                          GetDhcpEnv("new_ip6_prefixlen"), GetDhcpEnv("new_domain_name_servers")};
    NKPR_INFO("strReason= %s\n", event.reason.c_str());
    NKPR_INFO("strNewIPv6IP= %s\n", event.address.c_str());
    NKPR_INFO("strIPv6DNSs= %s\n", event.nameServers.c_str());
    NKPR_INFO("strIPv6PrefixLen= %s\n", event.prefix.c_str());
    NKPR_INFO("strIPv6ServerName= %s\n", event.domain.c_str());
    return event;
}

void StoreIPv6DNS(NetworkInfo& info, const Ipv6Event& event)
{
    const auto servers = SplitWords(event.nameServers);
    if (IsIPv6DNSConfigured()) {
        StoreConfiguredIPv6DNS();
    } else if (!servers.empty()) {
        StoreIPv6(info.ipv6Dns1, servers[0]);
        StoreIPv6(info.ipv6Dns2, servers.size() > 1 ? servers[1] : "");
    }
    WriteDNSFile(&info, event.domain, 1);
    msgBroadpostThreadMsg(MSG_UPDATE_DHCP_OPTION, 0, 0);
}

void StoreIPv6Address(NetworkInfo& info, const Ipv6Event& event)
{
    NKPR_INFO("OldIPV6=%s, OldIPv6Prefix=%s\n", event.address.c_str(), event.prefix.c_str());
    uint8_t address[16];
    StoreIPv6(address, event.address);
    const int prefix = atoi(event.prefix.c_str());
    if (std::equal(address, address + 16, info.ipv6Address) && info.ipv6Prefix == prefix &&
        info.ipv6State == ADDRESS_IN_USE)
        return;
    NKPR_INFO("update IPv6 network info\n");
    std::copy(address, address + 16, info.ipv6Address);
    info.ipv6Prefix = prefix;
    std::string gateway;
    if (GetIPv6DefaultGateway(gateway))
        StoreIPv6(info.ipv6Gateway, gateway);
    NKPR_INFO("IPv6 Gateway = %s\n", gateway.c_str());
    info.ipv6State = ADDRESS_IN_USE;
    msgBroadpostThreadMsg(MSG_NETWORK_CHANGED, 0, 0);
}

// An address that the interface already has cannot be added, but can be used.
bool UseIPv6Address(const std::string& interfaceName, const Ipv6Event& event)
{
    std::string present;
    int prefix;
    return AddInterfaceIPv6(interfaceName, event.address, event.prefix) == 0 ||
           (FindIPv6Address(present, prefix) && present == event.address);
}

// Replaces the address if the server has changed it, or its prefix length, at a renewal.
bool UpdateIPv6Address(const NetworkInfo& info, const std::string& interfaceName, const Ipv6Event& event)
{
    const bool same = event.address == IPv6Text(info.ipv6Address) && event.prefix == std::to_string(info.ipv6Prefix);
    if (same || !IsIPv6HostText(event.address) || !IsPrefixText(event.prefix))
        return true;
    RemoveStoredIPv6Address();
    return UseIPv6Address(interfaceName, event);
}

void DropIPv6Address(NetworkInfo& info)
{
    RemoveStoredIPv6Address();
    info.ipv6State = ADDRESS_PENDING;
    msgBroadpostThreadMsg(MSG_NETWORK_WAIT, 0, 0);
}
}

int OnDHCPCommand(int reason)
{
    NKPR_INFO("OnDHCPCommand[%d]\n", reason);
    NetworkInfo& info = *OpenNetworkInfo(); // the daemon's current state; saved settings may be newer
    NKPR_INFO("OnDHCPCommand[%d] bBridgeMode[%d] bWanVlanEnabled[%d]\n", reason, info.bridgeMode.load(),
              info.vlanEnable.load());
    const std::string interfaceName = GetWANInterfaceName();
    NKPR_INFO("AdaptName = %s\n", interfaceName.c_str());

    if (reason == DHCP_DECONFIG || reason == DHCP_LEASEFAIL)
        ClearInterfaceIPv4(interfaceName);
    else
        ApplyLease(info, interfaceName);
    return 0;
}

int OnDhcpIPv6Command()
{
    NKPR_INFO("\nOnDhcpIPv6Command\n");
    const Ipv6Event event = ReadIpv6Event();
    NetworkInfo& info = *OpenNetworkInfo();
    const std::string interfaceName = GetWANInterfaceName();

    if (event.reason == "PREINIT6") {
        newSystem(ETL_StringHelper::fmtString("/sbin/ifconfig %s up", interfaceName.c_str()));
        return 0;
    }
    bool isUsed = true;
    if (event.reason == "BOUND6") {
        if (event.address.empty() && event.prefix.empty())
            return 2;
        isUsed = UseIPv6Address(interfaceName, event);
    }
    if (event.reason == "RENEW6" || event.reason == "REBIND6")
        isUsed = UpdateIPv6Address(info, interfaceName, event);
    if (event.reason == "DEPREF6" && event.prefix.empty())
        return 2;

    StoreIPv6DNS(info, event);
    if (event.reason == "EXPIRE6" || event.reason == "RELEASE6" || event.reason == "STOP6")
        DropIPv6Address(info);
    else if (isUsed && IsIPv6HostText(event.address) && IsPrefixText(event.prefix)) // some only bring name servers
        StoreIPv6Address(info, event);
    msgBroadpostThreadMsg(BROAD_MSG_DHCP_TIME, 0, 0);
    return 0;
}
