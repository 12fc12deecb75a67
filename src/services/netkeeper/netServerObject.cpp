#include "netServerObject.h"
#include <atomic>
#include <cstring>
#include "Addresses/WanAddress.h"
#include "Devices/DeviceFamily.h"
#include "MessageTable.h"
#include "NetSettings.h"
#include "RemoteLog.h"
#include "System/HostNames.h"
#include "System/newSystem.h"
#include "etlBase.h"
#include "etlFile.h"
#include "messages.h"
#include "netkeeperLog.h"

namespace {

constexpr int kLinkInterval = 300, kLinkBackInterval = 100, kStartupInterval = 3000;      // ms
constexpr int kStartupCallsWithoutAddress = 5;
constexpr const char* kNetworkChangedScript = "/phone/scripts/on-network-changed.sh";

std::atomic<netServerObject*> g_netServer;

const char* WanTypeName(int type)
{
    switch (type) {
        case WAN_DHCP: return "DHCP";
        case WAN_PPPOE: return "PPPoE";
        case WAN_STATIC: return "Static IP";
        default: return "Unknow";
    }
}

}

netServerObject::netServerObject(DeviceFactory createDevice) : chThreadLocal("netServer"), m_createDevice(createDevice)
{
    g_netServer = this;
}

netServerObject::~netServerObject() { g_netServer = nullptr; }

netServerObject* netServerObject::GetInstance() { return g_netServer; }

int netServerObject::TryThreadMessage(msgObject& msg)
{
    static constexpr MessageHandler<netServerObject> kHandlers[] = {
        {MSG_RESETUP_NETWORK,        &netServerObject::OnResetUpNetwork},
        {MSG_CHECK_IP_USED,          &netServerObject::OnCheckIPUsed},
        {MSG_GET_HOST_BY_NAME,       &netServerObject::OnCreateHostThread},
        {MSG_NETWORK_CHANGED,        &netServerObject::OnNetworkChanged},
        {BROAD_MSG_CONFIG_CHANGE,    &netServerObject::OnConfigChanged},
        {MSG_DHCP_VLAN,              &netServerObject::OnCheckVlanChanged},
        {MSG_CHECK_NETWORK_COMPLETE, &netServerObject::OnCheckNetworkComplete},
    };
    return HandleByTable(*this, kHandlers, msg) ? 1 : chThreadLocal::TryThreadMessage(msg);
}

int netServerObject::AfterThreadLaunched()
{
    NKPR_INFO("netServerObject::AfterThreadLaunched()\n");
    m_info = OpenNetworkInfo();
    m_info->ownerTask = GetTaskId();
    etlErrorMessage(m_arp.Open(), __FILE__, __LINE__, "m_sockARP.IsValidSocket()");
    m_device = m_createDevice();
    if (!m_device)
        return 0;
    m_info->wanType = m_savedWanType = -1;
    NKPR_INFO("The system is first run\n");
    m_info->link = m_device->IsWANCableConnected(m_arp.Socket());
    m_linkTimer.SetTimer(kLinkInterval, nullptr, this, &netServerObject::OnLinkTimer);
    WatchForConflicts();
    PostThreadMsg(MSG_RESETUP_NETWORK, 0, 0);
    return 1;
}

int netServerObject::BeforeThreadShutdown()
{
    NKPR_INFO("netServerObject::BeforeThreadShutdown()\n");
    m_vlanMonitor.reset();
    for (chThreadTimer* timer : {&m_linkTimer, &m_conflictTimer, &m_startupTimer})
        timer->KillTimer();
    m_arpWatch.End();
    if (m_device)
        m_device->ReleaseNetwork();
    m_device.reset();
    m_arp.Close();
    StopHostWorkers();
    etlErrorMessage(IsCalledByThisThread(), __FILE__, __LINE__, "IsCalledByThisThread()");
    return 1;
}

void netServerObject::OnResetUpNetwork(msgObject&)
{
    NKPR_INFO("netServerObject::OnResetUpNetwork\n");
    const bool isNewType = m_savedWanType != ReadConfWANType();
    if (m_device && isNewType)
        m_device->ReleaseNetwork();      // while the record still names the interface of the old type
    NKPR_INFO("Conf_GetNetWorkConfigFromFile\n");
    RefreshNetworkInfoSettings(m_info);
    if (deviceFamily <= 3)
        newSystem(m_info->bridgeMode ? "echo WANPORT=esw0\nLANPORT=1 > /tmp/iface"
                                     : "echo WANPORT=eth0\nLANPORT=0 > /tmp/iface");
    if (m_device && isNewType)
        SetupNetwork();
    else if (m_device)
        m_device->OnSettingChange(m_savedWanType);
}

void netServerObject::SetupNetwork()
{
    m_info->ipv4State = m_info->ipv6State = ADDRESS_INITIAL;
    const bool wasTaken = m_info->ipv4Conflict || m_info->ipv6Conflict;
    m_info->ipv4Conflict = m_info->ipv6Conflict = 0;
    if (wasTaken)      // the address in conflict is no longer used
        BroadcastConflictEnd();
    m_savedWanType = m_info->wanType;
    m_vlanMonitor.emplace().MonitorSection(kVlanFile, "LldpVlan", this, &netServerObject::OnCheckVlanChanged);
    m_device->SetupNetwork();
    MacAddress mac;
    if (GetInterfaceMAC(mac, GetWANInterfaceName()))
        memcpy(m_info->mac, mac.data(), mac.size());
    NKPR_INFO("The MAC is %s\n", FormatMAC(m_info->mac).c_str());
}

int netServerObject::OnLinkTimer(msgObject&)
{
    const int connected = m_device->IsWANCableConnected(m_arp.Socket());
    if (m_info->link.exchange(connected) == connected)
        return 1;
    if (connected)
        OnCableConnected();
    else
        OnCableDisconnected();
    m_linkTimer.SetTimer(connected ? kLinkInterval : kLinkBackInterval, nullptr, this, &netServerObject::OnLinkTimer);
    return 1;
}

void netServerObject::OnCableConnected()
{
    NKPR_WARNING("netServerObject::OnCableConnected\n");
    if (deviceFamily == 0)
        msgBroadpostThreadMsg(BROAD_MSG_CABLE_STATE, 0, 1);
    msgBroadpostThreadMsg(MSG_CABLE_CONNECTED, 0, 0);
    ReleaseAllAddresses();
    m_device->OnCableConnected();
}

void netServerObject::OnCableDisconnected()
{
    NKPR_WARNING("netServerObject::OnCableDisconnected\n");
    ClearSharedAddresses();
    if (deviceFamily == 0)
        msgBroadpostThreadMsg(BROAD_MSG_CABLE_STATE, 0, 0);
    msgBroadpostThreadMsg(MSG_CABLE_DISCONNECTED, 0, 0);
    m_device->OnCableDisconnected();
}

void netServerObject::ReleaseAllAddresses()
{
    NKPR_INFO(" connect ?  release all ip\n");
    ClearInterfaceIPv4(GetWANInterfaceName());
    RemoveFoundIPv6Address();
}

void netServerObject::ClearSharedAddresses()
{
    NKPR_INFO(" disconnect ?  clear share ip\n");
    for (auto* field : {&m_info->ipv4Address, &m_info->netmask, &m_info->gateway, &m_info->dns1, &m_info->dns2})
        *field = kUnknownAddress;
    for (uint8_t* field : {m_info->ipv6Address, m_info->ipv6Gateway, m_info->ipv6Dns1, m_info->ipv6Dns2})
        memset(field, 0, sizeof m_info->ipv6Address);
    m_info->ipv4State = m_info->ipv6State = ADDRESS_RELEASED;
}

int netServerObject::OnCheckVlanChanged(msgObject& msg)
{
    NKPR_INFO("netServerObject::OnCheckVlanChanged\n");
    VlanChoice vlan;
    if (!m_device || !ChooseVlan(static_cast<int>(msg.wParam), vlan))
        return 0;
    if (vlan.qos != m_info->qos) {
        m_info->qos = vlan.qos;
        m_device->UpdateQoS();
    }
    const int enable = IsVlanId(vlan.id) ? vlan.enable : 0;
    if (vlan.id == m_info->vlanId && vlan.priority == m_info->vlanPriority && enable == m_info->vlanEnable)
        return 0;
    UseVlan(vlan, enable);
    return 1;
}

// The old VLAN is taken down while the record still has its id.
void netServerObject::UseVlan(const VlanChoice& vlan, int enable)
{
    ReleaseAllAddresses();
    m_info->ipv4State = m_info->ipv6State = ADDRESS_PENDING;
    msgBroadpostThreadMsg(MSG_NETWORK_WAIT, 0, 0);
    m_info->vlanEnable = enable;
    if (!enable)
        m_device->ResetVlan();
    m_info->vlanId = vlan.id;
    m_info->vlanPriority = vlan.priority;
    SetCurrentVlan(vlan);
    if (enable)
        m_device->ResetVlan();
}

void netServerObject::OnNetworkChanged(msgObject& msg)
{
    NKPR_INFO("netServerObject::OnNetworkChanged\n");
    LogNetworkInfo();
    m_arp.Bind(GetWANInterfaceName());
    WatchForConflicts();      // of the new address, even if the old one was in conflict
    if (m_device)
        m_device->OnNetworkChange();
    OnStartupStep(msg);
    if (pathFileExist(kNetworkChangedScript))
        newSystem((std::string(kNetworkChangedScript) + " >/dev/null 2>&1").c_str());
}

void netServerObject::LogNetworkInfo()
{
    std::string address, netmask, gateway, dns1, dns2;
    GetAddressText(address);
    GetNetmaskText(netmask);
    GetGatewayText(gateway);
    GetPrimaryDNSText(dns1);
    GetSecondaryDNSText(dns2);
    NKPR_INFO("MAC=%s\n", FormatMAC(m_info->mac).c_str());
    NKPR_INFO("WAN Type = %s\n", WanTypeName(m_info->wanType));
    NKPR_INFO("IP = %s\n", address.c_str());
    NKPR_INFO("Netmask = %s\n", netmask.c_str());
    NKPR_INFO("Gateway = %s\n", gateway.c_str());
    NKPR_INFO("DNS = %s/%s\n", dns1.c_str(), dns2.c_str());
}

bool netServerObject::IsAddressMissing() const
{
    const bool complete = m_info->ipv4State == ADDRESS_IN_USE && m_info->ipv6State == ADDRESS_IN_USE;
    return m_info->wanType == WAN_DHCP && !complete;
}

// Waits about 15 s for both addresses of a DHCP phone, then continues with those that it has.
int netServerObject::OnStartupStep(msgObject&)
{
    NKPR_INFO("ontime startapp\n");
    if (m_complete)
        return 1;
    ++m_startupCalls;
    if (IsAddressMissing() && m_startupCalls <= kStartupCallsWithoutAddress) {
        if (m_startupCalls == 1)
            m_startupTimer.SetTimer(kStartupInterval, nullptr, this, &netServerObject::OnStartupStep);
        return 1;
    }
    StartRemoteLog();
    m_complete = true;
    m_startupTimer.KillTimer();
    return 1;
}

int netServerObject::OnCheckNetworkComplete(msgObject& msg)
{
    NKPR_INFO("recv MSG run check NetworkComplete\n");
    msg.ReplyMessage(m_complete);
    return m_complete;
}

void netServerObject::OnCreateHostThread(msgObject& msg)
{
    NKPR_INFO("netServerObject::OnCreateHostThread\n");
    msg.ReplyMessage(static_cast<int>(StartHostWorker()));
}

void netServerObject::OnConfigChanged(msgObject& msg)
{
    if (msg.wParam == ST_DATETIME || msg.wParam == ST_TIMEFORMAT)
        msgPostMsgToThread(msgGetThreadByName("taskLocalTime"), MSG_UPDATE_TIMEZONE, 0, 0);
}
