#include "netDeviceObject.h"
#include <net/if.h>
#include <netpacket/packet.h>
#include <cstdio>
#include <cstring>
#include "Addresses/WanAddress.h"
#include "NetSettings.h"
#include "System/SystemNetwork.h"
#include "System/killThread.h"
#include "System/newSystem.h"
#include "VlanState.h"
#include "etlSocket.h"
#include "netkeeperLog.h"

using ETL_StringHelper::fmtString;

namespace {

// Ends programs of an earlier set-up, perhaps of a daemon that was killed: an old DHCP client would go on setting its
// address, and two VPN clients with the same certificate would disconnect each other again and again.
void KillLeftoverPrograms()
{
    static const char* const kPrograms[] = {kDhcpv6Client, kBusyboxDhcpClient, kDhcpClient, "pppoe", "pppd",
                                            "openvpn",     "dot1x.exe",        "lldpd"};
    killThread(kPrograms, std::size(kPrograms));
}

}

int netDeviceObject::SetupNetwork()
{
    NKPR_INFO("netDeviceObject::SetupNetwork\n");
    KillLeftoverPrograms();
    etlSleep(1000);
    if (!OpenNetworkInfo()->bridgeMode)
        SetPromisc();
    SetPortSpeed(PORT_WAN);
    etlSleep(5000);
    Set802dot1x();
    SetLLDP();
    if (GetCfgLLDPEnable())
        WaitForLldpVlan();
    m_ready = true;
    SetVlan();
    StartIPService();
    SetVPN();
    if (deviceFamily <= 3 || deviceFamily == 6) {
        SetLanPort();
        SetPortSpeed(PORT_PC);
    }
    if (deviceFamily <= 3)
        SetQoS(kNoQoS);
    if (deviceFamily != 1 && deviceFamily != 2)
        SetMTU();
    if (deviceFamily == 6)
        SetSnmp();
    return 1;
}

void netDeviceObject::WaitForLldpVlan()
{
    m_ready = false;
    for (int i = 0; i < 20 && !HasLldpVlan(); ++i)
        etlSleep(1000);
    if (!HasLldpVlan())
        return;
    VlanChoice vlan;
    GetLldpVlan(vlan);
    SetCurrentVlan(vlan);
    NetworkInfo& info = *OpenNetworkInfo();
    info.vlanEnable = IsVlanId(vlan.id) ? vlan.enable : 0;
    info.vlanId = vlan.id;
    info.vlanPriority = vlan.priority;
}

int netDeviceObject::ResetVlan()
{
    if (!m_ready)
        return 1;
    killThread(&kVlanScript, 1);
    SetVlan();
    StartIPService();
    if (deviceFamily == 0 || deviceFamily == 2) {
        SetPortSpeed(PORT_WAN);
        SetPortSpeed(PORT_PC);
    }
    return 1;
}

// The interface is promiscuous only while the socket is open, so the process keeps one.
int netDeviceObject::SetPromisc()
{
    static chSocket socket;
    if (socket.IsValidSocket())
        return 0;
    if (!socket.CreateSocket(PF_PACKET, SOCK_DGRAM, 0)) {
        perror("socket(PF_PACKET)");
        return 1;
    }
    packet_mreq membership{};
    membership.mr_ifindex = GetInterfaceIndex("eth0");
    membership.mr_type = PACKET_MR_PROMISC;
    if (membership.mr_ifindex < 0)
        perror("ioctl[SIOCGIFINDEX]");
    else if (setsockopt(socket, SOL_PACKET, PACKET_ADD_MEMBERSHIP, &membership, sizeof membership) == 0)
        return 0;
    else
        NKPR_ERROR("Set promisc failed! \n");
    socket.DestroySocket();
    return 1;
}

int netDeviceObject::StartIPService()
{
    NetworkInfo& info = *OpenNetworkInfo();
    MacAddress mac{};
    if (GetInterfaceMAC(mac, GetWANInterfaceName()))
        memcpy(info.mac, mac.data(), mac.size());
    NKPR_INFO("GET MAC is %s\n", FormatMAC(info.mac).c_str());
    info.ipMode = etlGetRegistryInt(layoutTable::networkFile, "Network", "IPAddressMode", IP_MODE_V4);
    PrepareIPv6();
    if (info.wanType != WAN_PPPOE)      // its interface appears with the connection
        newSystem(fmtString("/sbin/ifconfig %s up", GetWANInterfaceName().c_str()));
    if (info.ipMode != IP_MODE_V6)
        StartService(m_runningIPv4, GetIPv4Service());
    if (info.ipMode != IP_MODE_V4)
        StartService(m_runningIPv6, GetIPv6Service(info.ipv6WanType));
    return 1;
}

// Ends another service first, as after a change of settings: its client would replace the new address by its own.
void netDeviceObject::StartService(baseService*& running, baseService* service)
{
    if (running && running != service)
        running->DestroyService();
    running = service;
    running->CreateService();
}

void netDeviceObject::PrepareIPv6()
{
    const NetworkInfo& info = *OpenNetworkInfo();
    const std::string name = GetWANInterfaceName();
    if (info.ipMode != IP_MODE_V4) {
        newSystem("echo 1 > /proc/sys/net/ipv6/conf/default/accept_ra");
        newSystem(fmtString("echo 1 > /proc/sys/net/ipv6/conf/%s/accept_ra", name.c_str()));
        return;
    }
    if (!info.vlanEnable)
        return;
    newSystem(fmtString("echo 0 > /proc/sys/net/ipv6/conf/%s/autoconf", name.c_str()));
    RemoveFoundIPv6Address();
}

int netDeviceObject::SetMTU()
{
    newSystem(fmtString("/sbin/ifconfig %s mtu %d", GetWANInterfaceName().c_str(), GetCfgMTU()));
    return 1;
}

baseService* netDeviceObject::GetIPv4Service()
{
    switch (OpenNetworkInfo()->wanType) {
        case WAN_DHCP: return &m_dhcpIPv4;
        case WAN_PPPOE: return &m_pppoe;
        case WAN_STATIC: return &m_staticIPv4;
        default: return &m_none;
    }
}

baseService* netDeviceObject::GetIPv6Service(int ipv6WanType)
{
    switch (ipv6WanType) {
        case 0: return &m_dhcpIPv6;
        case 1: return &m_staticIPv6;
        default: return &m_none;
    }
}

void netDeviceObject::ReleaseNetwork()
{
    NKPR_INFO("netDeviceObject::ReleaseNetwork\n");
    StopServices();
    ReleaseIP();
    ReleaseDevice();
}

void netDeviceObject::StopServices()
{
    for (baseService** running : {&m_runningIPv4, &m_runningIPv6}) {
        if (*running)
            (*running)->DestroyService();
        *running = nullptr;
    }
}

void netDeviceObject::OnCableConnected()
{
    NKPR_INFO("netDeviceObject::OnCableConnected\n");
    StartIPService();
}

void netDeviceObject::OnCableDisconnected()
{
    NKPR_INFO("netDeviceObject::OnCableDisconnected\n");
    if (m_runningIPv4)
        m_runningIPv4->OnCableDisconnected(0);
    ReleaseIP();
}

// Services whose address is in use now start to check that it stays.
void netDeviceObject::OnNetworkChange()
{
    NKPR_INFO("netDeviceObject::OnNetworkChange\n");
    const NetworkInfo& info = *OpenNetworkInfo();
    if (m_runningIPv4 && info.ipv4State == ADDRESS_IN_USE)
        m_runningIPv4->OnNetworkChanged();
    if (m_runningIPv6 && info.ipv6State == ADDRESS_IN_USE)
        m_runningIPv6->OnNetworkChanged();
}

void netDeviceObject::OnSettingChange(int /*wanType*/)
{
    NKPR_INFO("netDeviceObject::OnSettingChange\n");
    if (OpenNetworkInfo()->ipMode == IP_MODE_V6)
        return;
    m_runningIPv4 = GetIPv4Service();
    m_runningIPv4->OnSettingChanged();
}

int netDeviceObject::UpdateQoS()
{
    SetQoS(OpenNetworkInfo()->qos);
    return 1;
}
