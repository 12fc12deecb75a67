#include <net/if.h>
#include <cstdio>
#include "System/SystemNetwork.h"
#include "System/newSystem.h"
#include "VlanState.h"
#include "etlString.h"
#include "netConfig.h"
#include "netDeviceFamilies.h"
#include "netkeeperLog.h"

using ETL_StringHelper::fmtString;

int singlePortDevice::FindVlanInterface()
{
    int id = 0;
    struct if_nameindex* const interfaces = if_nameindex();
    for (auto* each = interfaces; each && each->if_name; ++each)
        sscanf(each->if_name, "eth0.%d", &id);
    if_freenameindex(interfaces);
    return id;
}

void singlePortDevice::RemoveVlanInterface()
{
    if (!m_vlanInterface)
        return;
    newSystem(fmtString("ifconfig eth0.%d down", m_vlanInterface));
    newSystem(fmtString("vconfig del eth0 %d", m_vlanInterface));
    m_vlanInterface = 0;
}

int singlePortDevice::SetVlan()
{
    NKPR_INFO("%s::SetVlan\n", ClassName());
    RemoveVlanInterface();
    NetworkInfo& info = *OpenNetworkInfo();
    info.vlanEnable = info.vlanEnable && IsWanVlanInForce();
    if (!info.vlanEnable)
        return 1;
    const int id = GetVlanID();
    newSystem(fmtString("vconfig add eth0 %d", id));
    newSystem(fmtString("ifconfig eth0.%d up", id));
    newSystem(fmtString("/sbin/vconfig set_egress_map eth0.%d 0 %d", id, GetVlanPriority()));
    m_vlanInterface = id;
    return 1;
}

bool q4x_netDeviceObj::IsWANCableConnected(int socket)
{
    NKPR_INFO("q4x_netDeviceObj::IsWANCableConnected(SOCKET sock)\n");
    return IsQ4xLinkUp(socket);
}

bool dect_netDeviceObj::IsWANCableConnected(int) { return IsPortLinkUp("eth0"); }
