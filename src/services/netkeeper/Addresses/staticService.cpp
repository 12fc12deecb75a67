#include "staticService.h"
#include "Icmpv6.h"
#include "NetSettings.h"
#include "WanAddress.h"
#include "messages.h"
#include "netServerObject.h"
#include "netkeeperLog.h"

namespace {

constexpr int kRetryInterval = 3000, kProbeTime = 500, kPauseBeforeProbe = 1000; // ms

// Reports that another host has the address that the phone should take.
void BroadcastAddressConflict(uint32_t address, const std::string& mac)
{
    const int size = static_cast<int>(mac.size() + 1);
    if (deviceFamily == 0)
        msgBroadpostThreadMsgEx(BROAD_MSG_IP_STATE, address, 1, size, mac.c_str());
    msgBroadpostThreadMsgEx(MSG_IP_CONFLICT, 1, 0, size, mac.c_str());
}

void BroadcastAddressInUse()
{
    msgBroadpostThreadMsg(MSG_NETWORK_CHANGED, 0, 0);
    msgBroadpostThreadMsg(MSG_IP_CONFLICT, 0, 0);
}

std::string ProbeIPv4(uint32_t address)
{
    netServerObject* server = netServerObject::GetInstance();
    return server ? server->ProbeIPConflict(address, kProbeTime, netServerObject::PROBE_ASK) : "";
}
}

int staticService::CreateService()
{
    NKPR_INFO("staticService::CreateService\n");
    return OnDelayToResetIP(0);
}

void staticService::DestroyService()
{
    NKPR_INFO("staticService::DestroyService\n");
    rawClearIP();
}

int staticService::OnSettingChanged()
{
    NKPR_INFO("staticService::OnSettingChanged\n");
    rawClearIP();
    return OnDelayToResetIP(0);
}

int staticService::OnNetworkChanged()
{
    NKPR_INFO("staticService::OnNetworkChanged\n");
    return 1;
}

int staticService::OnCableDisconnected(int)
{
    NKPR_INFO("staticService::OnCableDisconnected\n");
    rawClearIP();
    return 1;
}

int staticService::OnCableConnected(int)
{
    NKPR_INFO("staticService::OnCableConnected\n");
    return OnDelayToResetIP(0);
}

int staticIPv4Server::OnDelayToResetIP(int)
{
    NKPR_INFO("staticService::OnDelayToResetIP\n");
    m_retryTimer.KillTimer();
    NetworkInfo& info = *OpenNetworkInfo();
    if (!info.link)
        return 1;
    const uint32_t address = ParseIPv4(GetCfgStaticIP());
    info.ipv4Address = address;
    etlSleep(kPauseBeforeProbe);

    const std::string mac = ProbeIPv4(address);
    info.ipv4Conflict = !mac.empty();
    if (mac.empty())
        return rawResetIPFromConfig();
    NKPR_WARNING("IP %s now used by %s, retry later ...\n", IPv4Text(address).c_str(), mac.c_str());
    info.ipv4State = ADDRESS_PENDING;
    BroadcastAddressConflict(address, mac);
    m_retryTimer.SetTimer(kRetryInterval, nullptr, this, &staticIPv4Server::OnDelayToResetIP);
    return 1;
}

int staticIPv4Server::rawResetIPFromConfig()
{
    NKPR_INFO("staticService::rawResetIPFromConfig\n");
    NetworkInfo& info = *OpenNetworkInfo();
    const std::string interfaceName = GetWANInterfaceName();
    info.dns1 = ParseIPv4(GetCfgPrimaryDNS());
    info.dns2 = ParseIPv4(GetCfgSecondaryDNS());
    WriteDNSFile(&info, "", 0);
    if (SetInterfaceIPv4(interfaceName, GetCfgStaticIP(), GetCfgSubnetMask()) != 0) {
        info.ipv4State = ADDRESS_PENDING;
        return 1;
    }
    SetIPv4Gateway(interfaceName, GetCfgGateway());

    info.ipv4Address = ParseIPv4(GetCfgStaticIP());
    info.netmask = ParseIPv4(GetCfgSubnetMask());
    info.gateway = ParseIPv4(GetCfgGateway());
    info.ipv4State = ADDRESS_IN_USE;
    BroadcastAddressInUse();
    BroadcastToFamily0(info.ipv4Address);
    return 1;
}

void staticIPv4Server::rawClearIP()
{
    NKPR_INFO("staticService::rawClearIP\n");
    m_retryTimer.KillTimer();
    ReleaseIPv4Address();
}

int staticIPv6Server::OnDelayToResetIP(int)
{
    NKPR_INFO("staticIPv6Server::OnDelayToResetIP\n");
    m_retryTimer.KillTimer();
    NetworkInfo& info = *OpenNetworkInfo();
    if (!info.link)
        return 1;
    const std::string address = GetIPv6Setting("IPv6WanIP");
    if (!IsIPv6HostText(address)) {
        info.ipMode = IP_MODE_V4;
        return 1;
    }
    etlSleep(kPauseBeforeProbe);
    StoreIPv6(info.ipv6Address, address);
    info.ipv6Conflict = IsIPv6AddressDuplicated(address.c_str(), GetWANInterfaceName());
    if (!info.ipv6Conflict)
        return rawResetIPFromConfig(registryOpen(layoutTable::networkFile, "Network"));
    NKPR_WARNING("IP %s now used by %s, retry later ...\n", address.c_str(), "");
    info.ipv6State = ADDRESS_PENDING;
    msgBroadpostThreadMsg(MSG_IP_CONFLICT, 2, 0);
    m_retryTimer.SetTimer(kRetryInterval, nullptr, this, &staticIPv6Server::OnDelayToResetIP);
    return 1;
}

int staticIPv6Server::rawResetIPFromConfig(_HREGISTRY_* settings)
{
    NKPR_INFO("staticService::rawResetIPFromConfig\n");
    NetworkInfo& info = *OpenNetworkInfo();
    const std::string interfaceName = GetWANInterfaceName();
    const std::string address(registryGetString(settings, "IPv6WanIP", "::"));
    const std::string gateway(registryGetString(settings, "IPv6WanGateway", "::"));
    const std::string prefix = GetCfgIPv6Prefix();
    StoreConfiguredIPv6DNS();
    WriteDNSFile(&info, "", 1);
    RemoveInterfaceIPv6(interfaceName, address, prefix);      // adding an address that is still there would fail
    if (AddInterfaceIPv6(interfaceName, address, prefix) != 0) {
        info.ipv6State = ADDRESS_PENDING;
        return 1;
    }
    AddIPv6Gateway(interfaceName, gateway);

    StoreIPv6(info.ipv6Address, address);
    StoreIPv6(info.ipv6Gateway, gateway);
    info.ipv6Prefix = atoi(prefix.c_str());
    info.ipv6State = ADDRESS_IN_USE;
    BroadcastAddressInUse();
    return 1;
}

void staticIPv6Server::rawClearIP()
{
    NKPR_INFO("staticIPv6Server::rawClearIP\n");
    m_retryTimer.KillTimer();
    clearIPv6Address();
}

void staticIPv6Server::clearIPv6Address()
{
    ReleaseIPv6Address();
}
