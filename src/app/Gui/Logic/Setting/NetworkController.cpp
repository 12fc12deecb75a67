#include "absent.h"

#include "NetworkController.h"

namespace NS_SETTING {

int CNetworkController::GetWanIPMode() const
{
    Absent(__func__);
    return {};
}

bool CNetworkController::SetWanIPMode(int mode)
{
    Absent(__func__);
    return {};
}

bool CNetworkController::GetWanTypeData(NetworkWanTypeData* data) const
{
    Absent(__func__);
    return {};
}

void CNetworkController::SetWanTypeData(const NetworkWanTypeData& data)
{
    Absent(__func__);
}

bool CNetworkController::GetIPv6WanTypeData(NetworkWanTypeData* data) const
{
    Absent(__func__);
    return {};
}

void CNetworkController::SetIPv6WanTypeData(const NetworkWanTypeData& data)
{
    Absent(__func__);
}

bool CNetworkController::GetWanStaticData(NetworkWanStaticIpData* data) const
{
    Absent(__func__);
    return {};
}

void CNetworkController::SetWanStaticData(const NetworkWanStaticIpData& data)
{
    Absent(__func__);
}

bool CNetworkController::GetWanStaticIPv6Data(NetworkWanStaticIpData* data) const
{
    Absent(__func__);
    return {};
}

bool CNetworkController::SetWanStaticIPv6Data(const NetworkWanStaticIpData& data)
{
    Absent(__func__);
    return {};
}

bool CNetworkController::GetWanPppoeData(NetworkWanPppoeData* data) const
{
    Absent(__func__);
    return {};
}

void CNetworkController::SetWanPppoeData(const NetworkWanPppoeData& data)
{
    Absent(__func__);
}

bool CNetworkController::GetVlanData(NetworkVlanData* data) const
{
    Absent(__func__);
    return {};
}

void CNetworkController::SetVlanData(const NetworkVlanData& data)
{
    Absent(__func__);
}

bool CNetworkController::Get802Dot1xData(Network802Dot1xData* data) const
{
    Absent(__func__);
    return {};
}

void CNetworkController::Set802Dot1xData(const Network802Dot1xData& data)
{
    Absent(__func__);
}

bool CNetworkController::GetVpnData(NetworkVpnData* data) const
{
    Absent(__func__);
    return {};
}

void CNetworkController::SetVpnData(const NetworkVpnData& data)
{
    Absent(__func__);
}

bool CNetworkController::IsOpenVPNConfigExist() const
{
    Absent(__func__);
    return {};
}

bool CNetworkController::GetWebServerData(NetworkWebServerData* data) const
{
    Absent(__func__);
    return {};
}

void CNetworkController::SetWebServerData(const NetworkWebServerData& data)
{
    Absent(__func__);
}

int CNetworkController::GetPCPortMode() const
{
    Absent(__func__);
    return {};
}

void CNetworkController::SetPCPortMode(int mode)
{
    Absent(__func__);
}

bool CNetworkController::GetRouterData(NetworkRouterData* data) const
{
    Absent(__func__);
    return {};
}

bool CNetworkController::SetRouterData(const NetworkRouterData* data)
{
    Absent(__func__);
    return {};
}

bool CNetworkController::OnConfigureMessage(ETL_MsgQueueHelper::msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
