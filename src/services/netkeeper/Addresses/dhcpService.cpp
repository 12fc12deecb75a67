#include "dhcpService.h"
#include <unistd.h>
#include <algorithm>
#include <filesystem>
#include <iterator>
#include <utility>
#include "DhcpOptions.h"
#include "Icmpv6.h"
#include "NetSettings.h"
#include "System/killThread.h"
#include "System/newSystem.h"
#include "WanAddress.h"
#include "etlFile.h"
#include "etlIni.h"
#include "machine.h"
#include "messages.h"
#include "netkeeperLog.h"

using ETL_StringHelper::fmtString;

namespace {

constexpr int kCheckInterval = 3000, kLinkLocalInterval = 200; // ms
constexpr const char* kIPv4Clients[] = {kBusyboxDhcpClient, kDhcpClient};

// The clients run this program for each event.
std::string GetScriptPath()
{
    return std::filesystem::read_symlink("/proc/self/exe");
}

void SetAddressPending(std::atomic<int32_t>& state)
{
    state = ADDRESS_PENDING;
    msgBroadpostThreadMsg(MSG_NETWORK_WAIT, 0, 0);
}

void RunDhcpv6Client(const std::string& interfaceName)
{
    const std::string script = GetScriptPath();
    const char* const arguments[] = {"/boot/bin/dhcpv6_client", "-6", "-nw", "-lf", "/config/dhcpv6.leases",
                                     "-sf", script.c_str(), interfaceName.c_str(), nullptr};
    const char* const environment[] = {"LD_LIBRARY_PATH=$LD_LIBRARY_PATH:/phone/lib:/boot/lib", nullptr};
    const int status = g_machine.run(arguments, environment, true);
    if (status == -1)
        NKPR_ERROR("dhcpv6 run fail\n");
    else if (WIFEXITED(status) && WEXITSTATUS(status) == 127)
        NKPR_ERROR("dhcpv6 client run fail\n");
}
}

int dhcpService::CreateService()
{
    NKPR_INFO("%s::CreateService\n", m_name);
    return rawRequestIP();
}

void dhcpService::DestroyService()
{
    NKPR_INFO("%s::DestroyService\n", m_name);
    rawReleaseIP();
}

int dhcpService::OnSettingChanged()
{
    NKPR_INFO("%s::OnSettingChanged\n", m_name);
    return 1;
}

int dhcpService::OnNetworkChanged()
{
    NKPR_INFO("%s::OnNetworkChanged\n", m_name);
    m_lostTimer.SetTimer(kCheckInterval, nullptr, this, &dhcpService::OnTimerCheckIPLosed);
    return 1;
}

int dhcpService::OnCableDisconnected(int)
{
    NKPR_INFO("%s::OnCableDisconnected\n", m_name);
    rawReleaseIP();
    return 1;
}

int dhcpService::OnCableConnected(int)
{
    NKPR_INFO("%s::OnCableConnected\n", m_name);
    return rawRequestIP();
}

// Checks from now on whether the client still runs. If it could be started, it is already in the background.
void dhcpService::WatchClient()
{
    m_client = FindClient(0);
    m_clientTimer.SetTimer(kCheckInterval, nullptr, this, &dhcpService::OnTimerCheckClient);
}

// Restarts a client that has ended: without it the lease would not be renewed.
int dhcpService::OnTimerCheckClient(int)
{
    const int before = std::exchange(m_client, FindClient(m_client));
    if (!before || m_client)
        return 1;
    NKPR_WARNING("%s: the client has ended, now start it again ...\n", m_name);
    return rawRequestIP();
}

int dhcpIPv4Server::rawRequestIP()
{
    NKPR_INFO("dhcpService::rawRequestIP\n");
    NetworkInfo& info = *OpenNetworkInfo();
    if (!info.link)
        return 1;
    SetAddressPending(info.ipv4State);
    killClient();
    const char* client = pathFileExist("/phone/bin/busybox") ? "/phone/bin/busybox udhcpc" : "/sbin/udhcpc";
    newSystem(fmtString("%s -b -i %s -a -s %s &", client, GetWANInterfaceName().c_str(), GetScriptPath().c_str()));
    WatchClient();
    return 1;
}

void dhcpIPv4Server::rawReleaseIP()
{
    NKPR_INFO("dhcpService::rawReleaseIP\n");
    unlink(kDhcpOptionFile);
    m_clientTimer.KillTimer();
    killClient();
    m_lostTimer.KillTimer();
    ReleaseIPv4Address();
}

void dhcpIPv4Server::killClient()
{
    NKPR_INFO("To killThread : [%s],[%s]\n", kIPv4Clients[0], kIPv4Clients[1]);
    killThread(kIPv4Clients, std::size(kIPv4Clients));
}

int dhcpIPv4Server::FindClient(int last) const
{
    return FindProgram(kIPv4Clients, std::size(kIPv4Clients), last);
}

int dhcpIPv4Server::OnTimerCheckIPLosed(int)
{
    NKPR_INFO("dhcpService::OnTimerCheckIPLosed\n");
    if (GetInterfaceAddress(GetWANInterfaceName()) != kUnknownAddress)
        return 1;
    NKPR_INFO("IP losed, now renew it ...\n");
    NetworkInfo& info = *OpenNetworkInfo();
    info.ipv4Address = info.netmask = kUnknownAddress;
    SetAddressPending(info.ipv4State);
    m_lostTimer.KillTimer();
    return 1;
}

int dhcpIPv6Server::rawRequestIP()
{
    NKPR_INFO("dhcpIPv6Server::rawRequestIP\n");
    NetworkInfo& info = *OpenNetworkInfo();
    if (!info.link)
        return 1;
    SetAddressPending(info.ipv6State);
    killClient();
    m_startTimer.SetTimer(kLinkLocalInterval, nullptr, this, &dhcpIPv6Server::OnTimerStartClient);
    return OnTimerStartClient(0);
}

// Waits for the link-local address, the source of requests to servers and routers. An interface that has just come up
// first checks it for duplicates.
int dhcpIPv6Server::OnTimerStartClient(int)
{
    const auto linkLocal = ReadWanIPv6Addresses(IPV6_LINK_LOCAL);
    if (linkLocal.empty())
        return 1;
    m_startTimer.KillTimer();
    if (etlGetRegistryInt(layoutTable::networkFile, "Network", "IPv6AutoIPConf", 0))
        StartAutoconfiguration(linkLocal[0].text);
    if (pathFileExist("/boot/bin/dhcpv6_client")) {
        RunDhcpv6Client(GetWANInterfaceName());
        WatchClient();
    }
    return 1;
}

void dhcpIPv6Server::StartAutoconfiguration(const std::string& linkLocal)
{
    NKPR_INFO("Start ICMPv6 Timer\n");
    newSystem("echo 1 > /proc/sys/net/ipv6/conf/default/autoconf");
    newSystem(fmtString("echo 1 > /proc/sys/net/ipv6/conf/%s/autoconf", GetWANInterfaceName().c_str()));
    SendRouterSolicitation(linkLocal.c_str(), OpenNetworkInfo()->mac, GetWANInterfaceName());
    m_addressTimer.SetTimer(kCheckInterval, nullptr, this, &dhcpIPv6Server::OnTimerCheckAddress);
}

void dhcpIPv6Server::rawReleaseIP()
{
    NKPR_INFO("dhcpIPv6Server::rawReleaseIP\n");
    unlink(kDhcpOptionFile);
    for (chThreadTimer* timer : {&m_startTimer, &m_clientTimer, &m_lostTimer, &m_addressTimer})
        timer->KillTimer();
    killClient();
    clearIPv6Address();
}

// Also deletes the stored address, so that the next event or check does not find the old one.
void dhcpIPv6Server::killClient()
{
    NKPR_INFO("To killThread : [%s],[%s]\n", kDhcpv6Client, kBusyboxDhcpClient);
    killThread(&kDhcpv6Client, 1);
    RemoveStoredIPv6Address();
}

int dhcpIPv6Server::FindClient(int last) const { return FindProgram(&kDhcpv6Client, 1, last); }

void dhcpIPv6Server::clearIPv6Address()
{
    ReleaseIPv6Address();
}

int dhcpIPv6Server::OnTimerCheckIPLosed(int)
{
    NKPR_INFO("dhcpIPv6Server::OnTimerCheckIPLosed\n");
    std::string address;
    int prefix;
    if (FindIPv6Address(address, prefix))
        return 1;
    NKPR_WARNING("IP losed, now renew it ...\n");
    RemoveStoredIPv6Address();
    SetAddressPending(OpenNetworkInfo()->ipv6State);
    m_lostTimer.KillTimer();
    return 1;
}

// Autoconfiguration sends no event, so this looks for a new address on the interface, also after a change of prefix.
int dhcpIPv6Server::OnTimerCheckAddress(int)
{
    NetworkInfo& info = *OpenNetworkInfo();
    const auto addresses = ReadWanIPv6Addresses(IPV6_GLOBAL);
    const auto holds = [&, stored = IPv6Text(info.ipv6Address)](const IPv6Address& each) {
        return each.text == stored && each.prefix == info.ipv6Prefix && each.isOutdated == addresses[0].isOutdated;
    };
    if (!info.link || addresses.empty() || std::any_of(addresses.begin(), addresses.end(), holds))
        return 1;

    StoreIPv6(info.ipv6Address, addresses[0].text);
    info.ipv6Prefix = addresses[0].prefix;
    std::string gateway;
    if (GetIPv6DefaultGateway(gateway))
        StoreIPv6(info.ipv6Gateway, gateway);
    if (IsIPv6DNSConfigured()) {
        StoreConfiguredIPv6DNS();
        WriteDNSFile(&info, "", 1);
    }
    info.ipv6State = ADDRESS_IN_USE;
    msgBroadpostThreadMsg(MSG_NETWORK_CHANGED, 0, 0);
    msgBroadpostThreadMsg(MSG_IP_CONFLICT, 0, 0);
    return 1;
}
