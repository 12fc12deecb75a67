#include "NetSettings.h"
#include "System/SystemNetwork.h"
#include "System/newSystem.h"
#include "etlString.h"
#include "netConfig.h"
#include "netDeviceFamilies.h"
#include "netkeeperLog.h"

using ETL_StringHelper::fmtString;

namespace {

void SetPortVlan(const char* port, int id, int priority, int cfi)
{
    if (SetSwitchVlan(port, id, priority, cfi) == 0)
        newSystem(fmtString("/sbin/ifconfig %s.%d up", port, id));
}

}

bool r7x_netDeviceObj::IsWANCableConnected(int) { return IsPortLinkUp(WanPort()); }

int r7x_netDeviceObj::Set802dot1x()
{
    NKPR_INFO("r7x_netDeviceObj::Set802dot1x\n");
    SetPort8021x(WanPort(), true);
    RunSupplicant();
    return 1;
}

int r7x_netDeviceObj::SetVlan()
{
    NKPR_INFO("r7x_netDeviceObj::SetVlan\n");
    const NetworkInfo& info = *OpenNetworkInfo();
    if (info.vlanEnable)
        SetPortVlan(WanPort(), info.vlanId, info.vlanPriority, info.vlanCfi);
    if (info.pcVlanEnable && !IsBridged())
        SetPortVlan("eth1", info.pcVlanId, info.pcVlanPriority, info.pcVlanCfi);
    return 1;
}

int r7x_netDeviceObj::SetLanPort()
{
    NKPR_INFO("r7x_netDeviceObj::SetLanPort\n");
    const NetworkInfo& info = *OpenNetworkInfo();
    if (!IsBridged()) {
        const std::string port = info.pcVlanEnable ? "eth1." + std::to_string(info.pcVlanId) : "eth1";
        newSystem((Script("Lanconfig.sh ") + port).c_str());
        newSystem(fmtString("/phone/bin/iptables -t nat -A POSTROUTING -o %s -j MASQUERADE",
                            GetWANInterfaceName().c_str()));
    }
    newSystem("echo 1 > /proc/net/firewall_start");
    if (!IsBridged())
        newSystem("echo 1 > /proc/sys/net/ipv4/ip_forward");
    return 1;
}

int r7x_netDeviceObj::SetQoS(int)
{
    NKPR_INFO("r7x_netDeviceObj::SetQoS\n");
    newSystem((Script("qos.sh") + " > /dev/null 2>&1").c_str());
    SetPortQoS(WanPort(), 1);
    return 1;
}

// The ports of the r7x do not support 1000 Mbit/s: this setting means automatic.
int r7x_netDeviceObj::SetPortSpeed(int port)
{
    NKPR_INFO("r7x_netDeviceObj::SetPortSpeed\n");
    const LinkMode& mode = ReadLinkMode(port);
    const bool automatic = mode.speed == 0 || mode.speed == 1000;
    const bool isWan = port == PORT_WAN;
    if (isWan || !IsBridged())
        SetPortLinkMode(isWan ? WanPort() : "eth1", automatic ? 0 : mode.speed, !automatic && mode.fullDuplex);
    return 1;
}
