/*
 * Runs the phones whose ports hang on the switch "esw0", mostly with shell commands. IsBridged
 * splits the work: a bridging phone asks the switch for its link, while a router uses "eth0" or
 * its VLAN interface and gets NAT from SetUpRouter. SetVlan hands the settings to
 * SetUpSwitchVlans, brings the WAN interface up and then lets SetVlanMulticast tell the switch
 * where multicasts may go. The two families at the end differ here only in what they pass to
 * LimitTraffic.
 */
#include "NetSettings.h"
#include "SwitchVlan.h"
#include "System/SystemNetwork.h"
#include "System/newSystem.h"
#include "VlanState.h"
#include "etlBase.h"
#include "etlIni.h"
#include "netConfig.h"
#include "netDeviceFamilies.h"
#include "netkeeperLog.h"

using ETL_StringHelper::fmtString;
using layoutTable::networkFile;

namespace {

// With VLAN 100 enabled this is "eth0.100", the interface on which the router's traffic leaves.
std::string RouterWanPort()
{
    const NetworkInfo& info = *OpenNetworkInfo();
    return info.vlanEnable ? "eth0." + std::to_string(info.vlanId) : "eth0";
}

// Multicasts stay on the ports of their VLAN.
void ForwardMulticast(int vlanId, int ports)
{
    newSystem(fmtString("configtitanswitch vlanfwdallconfig %d fwdallmultports %d fwdunregmultports %d", vlanId, ports,
                        ports));
}

}

bool managedSwitchDevice::IsWANCableConnected(int)
{
    // Both functions return -1 on an error, so the comparison with 1 makes that "not connected".
    return (IsBridged() ? GetSwitchPortLink(1) : IsInterfaceRunning(RouterWanPort())) == 1;
}

int managedSwitchDevice::Set802dot1x()
{
    NKPR_INFO("%s::Set802dot1x\n", ClassName());
    // This comes before the supplicant starts, because 802.1X frames go to a reserved multicast
    // address that the switch must let through.
    ForwardReservedMulticast();
    RunSupplicant();
    if (IsBridged())
        StartLogoffDaemon();
    return 1;
}

int managedSwitchDevice::SetVlan()
{
    NKPR_INFO("%s::SetVlan\n", ClassName());
    const NetworkInfo& info = *OpenNetworkInfo();
    SwitchVlans vlans{};
    vlans.wanEnable = info.vlanEnable;
    vlans.wanPriority = static_cast<uint8_t>(info.vlanPriority);
    vlans.pcEnable = info.pcVlanEnable;
    vlans.pcPriority = static_cast<uint8_t>(info.pcVlanPriority);
    vlans.bridgeMode = info.bridgeMode;
    vlans.spanToPCPort = static_cast<uint8_t>(etlGetRegistryInt(networkFile, "LAN", "SpanToPCPort", 0));
    vlans.addDefaultVlan = GetCfgAddDefaultVlan();
    vlans.wanId = info.vlanId;
    vlans.pcId = info.pcVlanId;
    SetUpSwitchVlans(vlans);
    newSystem(fmtString("/sbin/ifconfig %s up", GetWANInterfaceName().c_str()));
    SetVlanMulticast();
    return 1;
}

void managedSwitchDevice::SetVlanMulticast()
{
    int wanEnable, wanId, priority, cfi;
    // The id is filled in even if the WAN VLAN is disabled, and SpareVlanId below gets it in both
    // cases.
    GetCurrentVlan(wanEnable, wanId, priority, cfi);
    const int pcId = GetCfgPCVlanID();
    // The second argument is a mask with bit 0 for port 1: 3 is 1 + 2, the way out and the PC.
    if (GetCfgPCVlanEnable())
        ForwardMulticast(pcId, 3);
    // 5 is 1 + 4, the way out and the phone itself.
    if (wanEnable)
        ForwardMulticast(wanId, 5);
    // 7 is all three ports, for those on neither VLAN.
    ForwardMulticast(SpareVlanId(wanId, pcId), 7);
}

int managedSwitchDevice::SetLanPort()
{
    NKPR_INFO("%s::SetLanPort\n", ClassName());
    const bool used = etlGetRegistryInt(networkFile, "LAN", "UsePcPort", 1);
    if (!IsBridged()) {
        SetUpRouter();
        if (!used)
            newSystem("echo 1 > /proc/emac/eth1_power");
        return 1;
    }
    newSystem("echo 1 > /proc/net/firewall_start");
    if (used)
        newSystem("echo 0 > /proc/emac/esw1_power");
    return 1;
}

void managedSwitchDevice::SetUpRouter()
{
    etlSleep(2000);
    newSystem(Script("Lanconfig.sh").c_str());
    // The rule names the VLAN interface if there is one, because packets leave through it and not
    // through plain "eth0".
    newSystem(fmtString("/sbin/iptables -t nat -A POSTROUTING -o %s -j MASQUERADE", RouterWanPort().c_str()));
    newSystem("echo 1 > /proc/net/firewall_start");
    // Forwarding is turned on last, after the NAT rule and the firewall.
    newSystem("echo 1 > /proc/sys/net/ipv4/ip_forward");
}

int managedSwitchDevice::SetPortSpeed(int port)
{
    NKPR_INFO("%s::SetPortSpeed\n", ClassName());
    const LinkMode& mode = ReadLinkMode(port);
    // The gigabit mode has an empty name in the table of ReadLinkMode, so "configswitch" can't
    // take it and the driver is asked instead.
    if (mode.speed == 1000)
        SetPortLinkMode(WanPort(), mode.speed, mode.fullDuplex);
    else
        newSystem(fmtString("configswitch port %d setspeed %s", port, mode.name));
    return 1;
}

int managedSwitchDevice::LimitTraffic(const std::string& scriptArgument)
{
    NKPR_INFO("%s::SetQoS\n", ClassName());
    // The argument must bring its own leading space: " 46" gives "qos.sh 46", and an empty one
    // runs the script without a value.
    newSystem((Script("qos.sh") + scriptArgument + " > /dev/null 2>&1").c_str());
    newSystem("configtitanswitch bcastctrl enable");
    newSystem("configtitanswitch limitpackets 200");
    return 1;
}

// Values from 64 up, such as kNoQoS, run the script without an argument; 46 is passed as " 46".
int d8x_netDeviceObj::SetQoS(int value) { return LimitTraffic(value < 64 ? " " + std::to_string(value) : ""); }
int p9x_netDeviceObj::SetQoS(int) { return LimitTraffic(""); }
