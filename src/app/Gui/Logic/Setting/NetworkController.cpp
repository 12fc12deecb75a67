#include "NetworkController.h"
#include "DeviceLib.h"
#include "SettingAccess.h"
#include "SettingRules.h"
#include "etlFile.h"
#include "etlMessage.h"
#include "messages.h"

namespace NS_SETTING {

int CNetworkController::GetWanIPMode() const { return netGetNetworkMode(); }
int CNetworkController::GetStoredIPMode() const { return ReadNumber("NetworkIPAddressMode"); }
bool CNetworkController::SetWanIPMode(int mode) { return Write("NetworkIPAddressMode", mode); }

// Addresses

bool CNetworkController::GetWanTypeData(NetworkWanTypeData* data) const
{
    return Fill(data, {ReadNumber("NetworkWanType")});
}

void CNetworkController::SetWanTypeData(const NetworkWanTypeData& data)
{
    Write("NetworkWanType", data.type);
    if (data.type == WAN_PPPOE)
        SwitchOffVlans();
}

bool CNetworkController::GetIPv6WanTypeData(NetworkWanTypeData* data) const
{
    return Fill(data, {ReadNumber("NetworkIPv6WANType")});
}
void CNetworkController::SetIPv6WanTypeData(const NetworkWanTypeData& data) { Write("NetworkIPv6WANType", data.type); }

bool CNetworkController::GetWanStaticData(NetworkWanStaticIpData* data) const
{
    return Fill(data, {ReadText("NetworkWanStaticIp"), ReadText("NetworkWanStaticMask"),
                       ReadText("NetworkWanStaticGateWay"), ReadText("NetworkWanStaticPriDns"),
                       ReadText("NetworkWanStaticSecDns")});
}

void CNetworkController::SetWanStaticData(const NetworkWanStaticIpData& data)
{
    Write("NetworkWanStaticIp", data.ip);
    Write("NetworkWanStaticMask", data.netmask);
    Write("NetworkWanStaticGateWay", data.gateway);
    Write("NetworkWanStaticPriDns", data.primaryDns);
    Write("NetworkWanStaticSecDns", data.secondaryDns);
}

bool CNetworkController::GetWanStaticIPv6Data(NetworkWanStaticIpData* data) const
{
    return Fill(data, {ReadText("NetworkIPv6WanIP"), ReadText("NetworkIPv6Prefix"), ReadText("NetworkIPv6WanGateway"),
                       ReadText("NetworkIPv6WanPrimaryDNS"), ReadText("NetworkIPv6WanSecondaryDNS")});
}

bool CNetworkController::SetWanStaticIPv6Data(const NetworkWanStaticIpData& data)
{
    bool changed = Write("NetworkIPv6WanIP", data.ip);
    changed = Write("NetworkIPv6Prefix", data.netmask) || changed;
    changed = Write("NetworkIPv6WanGateway", data.gateway) || changed;
    changed = Write("NetworkIPv6WanPrimaryDNS", data.primaryDns) || changed;
    return Write("NetworkIPv6WanSecondaryDNS", data.secondaryDns) || changed;
}

bool CNetworkController::GetWanPppoeData(NetworkWanPppoeData* data) const
{
    return Fill(data, {ReadText("NetworkPppoeUser"), ReadText("NetworkPppoePin")});
}

void CNetworkController::SetWanPppoeData(const NetworkWanPppoeData& data)
{
    Write("NetworkPppoeUser", data.user);
    Write("NetworkPppoePin", data.password);
}

// Access to the network

bool CNetworkController::GetVlanData(NetworkVlanData* data) const
{
    return Fill(data, {ReadNumber("VlanWanVid"), ReadNumber("VlanPcVid"), ReadNumber("VlanWanPriority"),
                       ReadNumber("VlanPcPriority"), ReadSwitch("VlanWanSwitch"), ReadSwitch("VlanPcSwitch")});
}

void CNetworkController::SetVlanData(const NetworkVlanData& data)
{
    Write("VlanWanSwitch", data.wanOn);
    Write("VlanWanVid", data.wanVid);
    Write("VlanWanPriority", data.wanPriority);
    Write("VlanPcSwitch", data.pcOn);
    Write("VlanPcVid", data.pcVid);
    Write("VlanPcPriority", data.pcPriority);
}

bool CNetworkController::Get802Dot1xData(Network802Dot1xData* data) const
{
    return Fill(data, {ReadText("Network802_1XIdentity"), ReadText("Network802_1XMD5Passwd"),
                       ReadNumber("Network802_1XMode")});
}

void CNetworkController::Set802Dot1xData(const Network802Dot1xData& data)
{
    Write("Network802_1XMode", data.mode);
    Write("Network802_1XIdentity", data.identity);
    Write("Network802_1XMD5Passwd", data.password);
}

bool CNetworkController::GetVpnData(NetworkVpnData* data) const { return Fill(data, {ReadSwitch("VpnSwitch")}); }
void CNetworkController::SetVpnData(const NetworkVpnData& data) { Write("VpnSwitch", data.on); }
bool CNetworkController::IsOpenVPNConfigExist() const { return pathFileExist("/config/openvpn/vpn.cnf"); }

// What the phone offers others

bool CNetworkController::GetWebServerData(NetworkWebServerData* data) const
{
    return Fill(data, {ReadNumber("HttpServerSwitch") != 0, ReadNumber("HttpsServerSwitch") != 0,
                       ReadText("HttpServerPort"), ReadText("HttpsServerPort")});
}

void CNetworkController::SetWebServerData(const NetworkWebServerData& data)
{
    Write("HttpServerSwitch", data.httpOn);
    Write("HttpServerPort", data.httpPort);
    Write("HttpsServerSwitch", data.httpsOn);
    Write("HttpsServerPort", data.httpsPort);
}

int CNetworkController::GetPCPortMode() const { return ReadNumber("NetworkLanType"); }
void CNetworkController::SetPCPortMode(int mode) { Write("NetworkLanType", mode); }

bool CNetworkController::GetRouterData(NetworkRouterData* data) const
{
    return Fill(data, {ReadText("NetworkLanRouterIP"), ReadText("NetworkLanSubnetMask"),
                       ReadNumber("NetworkLanEnableDHCP") != 0, ReadText("NetworkLanDHCPStartIP"),
                       ReadText("NetworkLanDHCPEndIP")});
}

bool CNetworkController::SetRouterData(const NetworkRouterData* data)
{
    if (!data)
        return false;
    Write("NetworkLanRouterIP", data->ip);
    Write("NetworkLanSubnetMask", data->netmask);
    Write("NetworkLanEnableDHCP", data->dhcpOn);
    Write("NetworkLanDHCPStartIP", data->dhcpStart);
    Write("NetworkLanDHCPEndIP", data->dhcpEnd);
    return true;
}

bool CNetworkController::OnConfigureMessage(msgObject& msg)
{
    if (msg.id != BROAD_MSG_CONFIG_CHANGE || msg.wParam != ST_NETWORK)
        return false;
    sysreboot(1);
    return true;
}

}
