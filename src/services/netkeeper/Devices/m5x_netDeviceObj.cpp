/*
 * Applies VLANs, link modes and PC port settings on a phone where the driver of "eth0" controls
 * both ports. VLANs and speeds go through the ioctl functions of netConfig, the PC port switches
 * through files in /proc/emac. The settings are read afresh at each call, and the Set methods
 * return 1 whatever the driver or a command answers, so failures show up in the log at best.
 */
#include "NetSettings.h"
#include "System/SnmpAgent.h"
#include "System/SystemNetwork.h"
#include "System/newSystem.h"
#include "VlanState.h"
#include "etlFile.h"
#include "etlIni.h"
#include "netConfig.h"
#include "netDeviceFamilies.h"
#include "netkeeperLog.h"

using ETL_StringHelper::fmtString;
using layoutTable::networkFile;

namespace {

// The port numbers that the driver of "eth0" takes, which need not match those passed to
// SetPortSpeed.
enum DRIVER_PORT { DRIVER_WAN = 0, DRIVER_PC = 1 };

void SetWanVlan(const NetworkInfo& info)
{
    // The call also creates the interface "eth0.<id>", which ifconfig needs, so nothing is brought
    // up after a failure.
    if (m5x_net_set_vlan("eth0", info.vlanEnable, info.vlanId, info.vlanPriority, info.vlanCfi, 0, DRIVER_WAN) != 0)
        return;
    newSystem(fmtString("/sbin/ifconfig eth0.%d up", info.vlanId.load()));
    NKPR_INFO("Set VLAN suc\n");
}

}

bool m5x_netDeviceObj::IsWANCableConnected(int)
{
    int state;
    // Only an answer of 0 means a link, so a driver or socket error counts as no cable.
    return GetEthLinkState("eth0", &state) == 0;
}

int m5x_netDeviceObj::Set802dot1x()
{
    familyDevice::Set802dot1x();
    StartLogoffDaemon();
    return 1;
}

int m5x_netDeviceObj::SetVlan()
{
    NKPR_INFO("m5x_netDeviceObject::SetVlan\n");
    const NetworkInfo& info = *OpenNetworkInfo();
    if ((info.vlanEnable || info.pcVlanEnable) && GetCfgAddDefaultVlan())
        newSystem("echo 1 > /proc/emac/phone_recutp");
    // Once the file exists, the request is made for a disabled VLAN too, with enable 0.
    if (info.vlanEnable || pathFileExist(kVlanFile))
        SetWanVlan(info);
    const int mode = etlGetRegistryInt(networkFile, "VLAN", "nPcMode", 0);
    // The PC port gets a VLAN of its own only while it is bridged. The mode goes with this port
    // alone; SetWanVlan passes 0.
    if (info.bridgeMode && info.pcVlanEnable)
        m5x_net_set_vlan("eth0", 1, info.pcVlanId, info.pcVlanPriority, info.pcVlanCfi, mode, DRIVER_PC);
    return 1;
}

int m5x_netDeviceObj::SetLanPort()
{
    NKPR_INFO("m5x_netDeviceObj::SetLanPort\n");
    if (etlGetRegistryInt(networkFile, "LAN", "SpanToPCPort", 0))
        newSystem("echo 1 > /proc/emac/span_to_pc");
    // Unlike the span setting, this one is written both ways; without a configured value the port
    // stays in use.
    const bool used = etlGetRegistryInt(networkFile, "LAN", "UsePcPort", 1);
    newSystem(used ? "echo 0 > /proc/emac/eth1_down" : "echo 1 > /proc/emac/eth1_down");
    return 1;
}

int m5x_netDeviceObj::SetPortSpeed(int port)
{
    NKPR_INFO("m5x_netDeviceObj::SetPortSpeed\n");
    const LinkMode& mode = ReadLinkMode(port);
    set_linkMode(mode.speed, mode.fullDuplex, port == PORT_WAN ? DRIVER_WAN : DRIVER_PC);
    return 1;
}

int m5x_netDeviceObj::SetSnmp()
{
    RestartSnmpAgent();
    return 1;
}
