/*
 * Checks how the network settings, the active VLAN and the system's own state lead to the WAN
 * interface, its addresses and the resolver file. A test writes settings or fields of the shared
 * NetworkInfo, calls the network functions and compares their results or the file they wrote. The
 * tests that read addresses back need a real interface, so they create a VirtualCable and change
 * it with shell commands. Settings written after the fixture's constructor reach NetworkInfo only
 * through another RefreshNetworkInfoSettings().
 */
#include <arpa/inet.h>
#include <cstring>
#include <fstream>
#include <gmock/gmock.h>
#include <net/route.h>
#include <sys/ioctl.h>
#include "Addresses/Icmpv6.h"
#include "Addresses/WanAddress.h"
#include "NewPhone.h"
#include "Servers.h"
#include "System/SystemNetwork.h"
#include "VirtualCable.h"

namespace {

uint32_t Address(const char* text) { return inet_addr(text); }

// Adds a default route as a router advertisement does.
void LearnRouter(const char* interfaceName, const char* address)
{
    // The zeroed destination and prefix length stand for ::/0, which makes this a default route.
    in6_rtmsg route{};
    inet_pton(AF_INET6, address, &route.rtmsg_gateway);
    route.rtmsg_metric = 1024;
    // RTF_DEFAULT is the kernel's mark for a default route learned by neighbour discovery.
    route.rtmsg_flags = RTF_UP | RTF_GATEWAY | RTF_DEFAULT;
    route.rtmsg_ifindex = GetInterfaceIndex(interfaceName);
    const int socket = ::socket(AF_INET6, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    EXPECT_EQ(ioctl(socket, SIOCADDRT, &route), 0);
    close(socket);
}

class SystemNetwork : public NewPhone {
protected:
    // The pointer is valid here, since member initialisers run before the constructor's body.
    SystemNetwork() { RefreshNetworkInfoSettings(info); }

    NetworkInfo* const info = OpenNetworkInfo();
};

}

TEST_F(SystemNetwork, The_WAN_interface_depends_on_phone_family_bridge_mode_and_VLAN)
{
    // With the bridge on, families 0 to 2 use esw0, but family 4 stays on eth0. The VLAN id is
    // appended to esw0 in family 1 only, and to eth0 in families 0 and 4. The type -1 gives the
    // bare device even though the VLAN is enabled.
    const struct { int family, wanType, bridge, vlan; const char* name; } cases[] = {
        {1, WAN_DHCP,   1, 1, "esw0.100"}, {0, WAN_DHCP,   1, 1, "esw0"},     {2, WAN_STATIC, 1, 1, "esw0"},
        {0, WAN_DHCP,   0, 1, "eth0.100"}, {4, WAN_DHCP,   1, 1, "eth0.100"}, {4, WAN_STATIC, 1, 0, "eth0"},
        {1, WAN_PPPOE,  1, 1, "ppp0"},     {1, -1,         1, 1, "esw0"},     {1, -1,         0, 1, "eth0"},
    };
    for (const auto& each : cases) {
        deviceFamily = each.family;
        info->wanType = each.wanType;
        info->bridgeMode = each.bridge;
        info->vlanEnable = each.vlan;
        info->vlanId = 100;
        EXPECT_EQ(GetWANInterfaceName(), each.name) << "family " << each.family << " type " << each.wanType;
    }
}

TEST_F(SystemNetwork, Settings_out_of_range_are_replaced_by_defaults)
{
    // Each value lies just outside its range: a VLAN priority has three bits, so 7 is the highest,
    // and the ids 0 and 4095 are reserved. A bad id switches its VLAN off, while a bad priority
    // becomes 0.
    Configure("Network", "eWANType", 3);
    Configure("VLAN", "bEnable", 1);
    Configure("VLAN", "nID", 0);
    Configure("VLAN", "nPriority", 8);
    Configure("VLAN", "bPcSwitch", 1);
    Configure("VLAN", "nPcVid", 4095);
    RefreshNetworkInfoSettings(info);
    EXPECT_EQ(info->wanType, WAN_DHCP);
    EXPECT_EQ(info->vlanEnable, 0);
    EXPECT_EQ(info->vlanPriority, 0);
    EXPECT_EQ(info->pcVlanEnable, 0);
}

TEST_F(SystemNetwork, PPPoE_disables_the_bridge_to_the_PC_port)
{
    deviceFamily = 1;
    Configure("Network", "eWANType", WAN_PPPOE);
    RefreshNetworkInfoSettings(info);
    EXPECT_EQ(info->bridgeMode, 0);
    EXPECT_EQ(GetCfgBridgeMode(), 0);
}

TEST_F(SystemNetwork, The_active_VLAN_takes_precedence_over_the_configured_one)
{
    Configure("VLAN", "bEnable", 1);
    EXPECT_EQ(GetVlanID(), 1) << "enabled without an id: the one that the pages show";
    Configure("VLAN", "nID", 7);
    EXPECT_EQ(GetVlanID(), 7);
    // The id 4095 means that no VLAN is active. GetVlanEnable() therefore returns 0 although the
    // settings enable VLAN 7, and id and priority still come from the active entry.
    SetCurrentVlan({1, 4095, 3, kNoQoS});
    EXPECT_EQ(GetVlanID(), 4095);
    EXPECT_EQ(GetVlanEnable(), 0);
    EXPECT_EQ(GetVlanPriority(), 3);
}

TEST_F(SystemNetwork, LLDP_overrides_the_configured_VLAN_only_once_it_has_learned_one)
{
    Configure("VLAN", "bEnable", 1);
    Configure("VLAN", "nID", 7);
    SetCurrentVlan({1, 7, 0, kNoQoS});
    VlanChoice vlan;
    // The 9 is the id offered by DHCP, and the configured 7 wins over it.
    EXPECT_TRUE(ChooseVlan(9, vlan));
    EXPECT_EQ(vlan.id, 7);

    // Once LLDP has stored an id and is enabled, its 20 wins over both the configured 7 and the 9
    // from DHCP.
    etlSetRegistryInt(kVlanFile, "LldpVlan", "VlanID", 20);
    etlSetRegistryInt(kVlanFile, "LldpVlan", "Enable", 1);
    EXPECT_TRUE(ChooseVlan(9, vlan));
    EXPECT_EQ(vlan.id, 20);
}

TEST_F(SystemNetwork, The_VLAN_from_DHCP_is_used_if_there_is_no_other)
{
    VlanChoice vlan;
    EXPECT_TRUE(ChooseVlan(9, vlan));
    EXPECT_EQ(vlan.id, 9);
    // 0 and 4095 are not usable ids, so without another source there is no VLAN to choose.
    EXPECT_FALSE(ChooseVlan(0, vlan));
    EXPECT_FALSE(ChooseVlan(4095, vlan));
}

TEST_F(SystemNetwork, The_resolver_file_lists_domain_IPv6_and_IPv4_servers)
{
    info->ipMode = IP_MODE_BOTH;
    inet_pton(AF_INET6, "2001:db8::53", info->ipv6Dns1);
    memset(info->ipv6Dns2, 0, sizeof info->ipv6Dns2);
    info->dns1 = Address("10.0.0.1");
    info->dns2 = Address("10.0.0.2");
    WriteDNSFile(info, "six.test", 1);
    // The second call comes from the IPv4 side and must not displace the domain that the IPv6 side
    // has set.
    WriteDNSFile(info, "four.test", 0);
    EXPECT_EQ(ReadText("/etc/resolv.conf"),
              "domain six.test\nnameserver 2001:db8::53\nnameserver 10.0.0.1\nnameserver 10.0.0.2\n");
    info->ipMode = IP_MODE_V4;
    // Both values mean that there is no second server, so neither may produce a nameserver line.
    for (const uint32_t unset : {kUnknownAddress, 0u}) {
        info->dns2 = unset;
        // The line break would turn the rest of the name into a nameserver line of its own. The
        // name is not taken, and the file keeps the earlier domain.
        WriteDNSFile(info, "a.test\nnameserver 6.6.6.6", 1);
        EXPECT_EQ(ReadText("/etc/resolv.conf"), "domain six.test\nnameserver 10.0.0.1\n");
    }
}

TEST_F(SystemNetwork, The_first_line_of_a_key_is_replaced_or_else_a_new_one_appended)
{
    // A commented line does not count as the key, nor does a longer key such as USERS. Spaces
    // around key and separator are accepted when searching but not written back, and a missing
    // final newline is added.
    const struct { const char *before, *after; } cases[] = {
        {"ETH=eth0\nUSER=old\nUSER=older\n", "ETH=eth0\nUSER=new\nUSER=older\n"},
        {"#USER=old\n  # USER=x\n",          "#USER=old\n  # USER=x\nUSER=new\n"},
        {" USER = old",                      "USER=new\n"},
        {"USERS=old\n\n",                    "USERS=old\n\nUSER=new\n"},
    };
    for (const auto& each : cases) {
        std::ofstream("/tmp/keys") << each.before;
        WriteKeyLine("/tmp/keys", "USER", "new", '=');
        EXPECT_EQ(ReadText("/tmp/keys"), each.after);
    }
    // A missing file is left missing, not created with the one line.
    WriteKeyLine("/tmp/none", "USER", "new", '=');
    EXPECT_FALSE(pathFileExist("/tmp/none"));
}

TEST_F(SystemNetwork, Addresses_routes_and_servers_are_read_back_from_the_system)
{
    VirtualCable cable;
    // The fixed MAC address is checked at the end; "nodad" makes the IPv6 address usable at once.
    cable.Run("ip link set eth0 address 02:00:00:00:00:05; ip addr add 10.9.0.5/24 dev eth0;"
              "ip route add default via 10.9.0.1;"
              "ip addr add 2001:db8:9::5/64 dev eth0 nodad");
    EXPECT_EQ(GetInterfaceAddress(""), Address("10.9.0.5"));
    EXPECT_EQ(GetInterfaceNetmask("eth0"), Address("255.255.255.0"));
    EXPECT_EQ(GetInterfaceAddress("eth9"), kUnknownAddress);

    // The IPv6 server comes first to show that dns1 and dns2 take the IPv4 entries only. The
    // gateway comes from the kernel's route, not from this file.
    std::ofstream("/etc/resolv.conf") << "domain a.test\nnameserver 2001:db8::1\n"
                                         "nameserver 10.9.0.1\nnameserver 10.9.0.2\n";
    ReadRouteAndDNS(info);
    EXPECT_EQ(IPv4Text(info->gateway), "10.9.0.1");
    EXPECT_EQ(IPv4Text(info->dns1), "10.9.0.1");
    EXPECT_EQ(IPv4Text(info->dns2), "10.9.0.2");

    std::string address;
    int prefix = 0;
    EXPECT_TRUE(GetIPv6Address(address, &prefix, IPV6_GLOBAL));
    EXPECT_EQ(address, "2001:db8:9::5");
    EXPECT_EQ(prefix, 64);

    // The interface is a veth pair that merely has the name of a VLAN interface. Its peer "far"
    // holds 2001:db8:7::6 and so can answer the check for duplicates below.
    cable.Run("ip link add eth0.100 type veth peer name far; ip link set far up; ip link set eth0.100 up;"
              "ip addr add 2001:db8:7::5/64 dev eth0.100 nodad; ip addr add 2001:db8:7::6/64 dev far nodad");
    LearnRouter("eth0", "2001:db8:9::1");
    LearnRouter("eth0.100", "2001:db8:7::1");
    // Both interfaces now have a global address and a router. These two fields make eth0.100 the
    // WAN interface, so its address and router must be found, not those of eth0.
    info->vlanEnable = 1;
    info->vlanId = 100;
    EXPECT_TRUE(FindIPv6Address(address, prefix));
    EXPECT_EQ(address, "2001:db8:7::5") << "on a VLAN";
    EXPECT_TRUE(GetIPv6DefaultGateway(address));
    EXPECT_EQ(address, "2001:db8:7::1");
    EXPECT_TRUE(IsIPv6AddressDuplicated("2001:db8:7::6", GetWANInterfaceName()));
    info->vlanEnable = 0;
    cable.Run("ip link del eth0.100");

    MacAddress mac;
    // The cable creates no ppp0; the address expected for it is the one given to eth0.
    ASSERT_TRUE(GetInterfaceMAC(mac, "ppp0"));
    EXPECT_EQ(FormatMAC(mac.data()), "02:00:00:00:00:05");
}

TEST_F(SystemNetwork, Link_local_and_duplicate_IPv6_addresses_are_not_used)
{
    VirtualCable cable;
    // The other host takes the address first, so that the phone's attempt to use it fails.
    cable.RunOnOtherHost("ip addr add 2001:db8:9::6/64 dev srv");
    // VirtualCable turns duplicate detection off, so it is turned on again before the address is
    // added. The loop waits until the kernel has marked the address as a duplicate, for 10 s at
    // most. After that eth0 has only this address and its link-local one, and neither may be
    // returned.
    cable.Run("cd /proc/sys/net/ipv6/conf/eth0; echo 1 >accept_dad; echo 0 >router_solicitation_delay;"
              "ip addr add 2001:db8:9::6/64 dev eth0; ip route add default via fe80::1 dev eth0;"
              "timeout 10 sh -c 'until ip -6 addr show dev eth0 dadfailed | grep -q 2001; do sleep .01; done'");
    std::string address;
    int prefix;
    EXPECT_FALSE(FindIPv6Address(address, prefix)) << address;
    cable.Run("ip addr add 2001:db8:9::7/64 dev eth0 nodad");
    EXPECT_TRUE(FindIPv6Address(address, prefix));
    EXPECT_EQ(address, "2001:db8:9::7");
}
