// The phone on a cable with a real DHCP server, routers and other hosts at its end.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <net/if.h>
#include <sys/ioctl.h>
#include <fstream>
#include "Broadcasts.h"
#include "NewPhone.h"
#include "RealPrograms.h"
#include "Servers.h"
#include "VirtualCable.h"
#include "etlBase.h"
#include "messages.h"
#include "netServerObject.h"

using testing::StartsWith;

namespace {

class PhonePort : public netDeviceObject {
public:
    bool IsWANCableConnected(int socket) override
    {
        ifreq port{};
        strcpy(port.ifr_name, "eth0");
        return ioctl(socket, SIOCGIFFLAGS, &port) == 0 && port.ifr_flags & IFF_RUNNING;
    }
    int Set802dot1x() override { return 1; }
    int SetVlan() override { return 1; }
    int SetVPN() override { return 1; }
};

class AddressServices : public NewPhone {
protected:
    AddressServices()
    {
        g_etlSleep = [](int) {};
        Configure("LLDP", "bEnableLLDP", "0");
    }
    ~AddressServices() override
    {
        uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(&server);
        VirtualCable::Run("kill $(cat /tmp/dnsmasq.pid 2>/dev/null) 2>/dev/null; rm -f /tmp/dnsmasq.pid /tmp/leases");
        VirtualCable::Run("rm -r /boot/bin; ln -s /phone/bin /boot/bin");
    }

    void StartPhone() { uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(&server); }
    void SetUpAgain() { msgPostMsgToThread(server.GetTaskId(), MSG_RESETUP_NETWORK, 0, 0); }
    // Also waits until the thread "netServer" has handled the notice, since another process may have sent it.
    bool WaitForAddress()
    {
        constexpr int kPatience = 30000; // ms: after three unanswered requests the DHCP client pauses for 20 s
        const bool told = Broadcasts::WaitFor(MSG_NETWORK_CHANGED, kPatience).has_value();
        SyncWithServer();
        return told;
    }
    // Waits until the thread has handled its messages: it and the test must not use the record at the same time.
    void SyncWithServer() { msgSendMsgToThread(server.GetTaskId(), MSG_CHECK_NETWORK_COMPLETE, 0, 0); }
    void StartDnsmasq(const std::string& options)
    {
        cable.StartDnsmasq("--port=0 --no-ping --interface=srv --bind-interfaces --dhcp-leasefile=/tmp/leases " +
                           options);
    }

    // Installs a shell script in place of a phone program that is not part of this project.
    void Provide(const char* program, const std::string& script)
    {
        VirtualCable::Run("rm /boot/bin; mkdir /boot/bin");
        std::ofstream(program) << "#!/bin/sh\n" << script;
        VirtualCable::Run(std::string("chmod +x ") + program);
    }

    const RealPrograms programs;
    VirtualCable cable;
    Broadcasts broadcasts;
    NetworkInfo* const info = OpenNetworkInfo();
    netServerObject server{[]() -> std::unique_ptr<netDeviceObject> { return std::make_unique<PhonePort>(); }};
};
}

TEST_F(AddressServices, A_DHCP_lease_is_used_renewed_and_dropped_for_a_static_address)
{
    StartDnsmasq(
        "--dhcp-range=10.9.0.50,10.9.0.50,255.255.255.0,1h --dhcp-option=option:router,10.9.0.1,10.9.0.2 "
        "--dhcp-option=option:dns-server,10.9.0.1,10.9.0.3 --dhcp-option=option:domain-name,example.test");
    StartPhone();
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv4Text(info->ipv4Address), "10.9.0.50");
    EXPECT_EQ(IPv4Text(info->netmask), "255.255.255.0");
    EXPECT_EQ(IPv4Text(info->gateway), "10.9.0.1");
    EXPECT_EQ(info->ipv4State, ADDRESS_IN_USE);
    EXPECT_EQ(GetInterfaceAddress("eth0"), info->ipv4Address);
    EXPECT_EQ(ReadText("/etc/resolv.conf"), "domain example.test\nnameserver 10.9.0.1\nnameserver 10.9.0.3\n");
    EXPECT_EQ(VirtualCable::Run("ip route | grep -q 'default via 10.9.0.1 dev eth0'"), 0);

    ASSERT_TRUE(Broadcasts::WaitFor(MSG_UPDATE_DHCP_OPTION));
    VirtualCable::Run("killall -USR1 udhcpc");
    EXPECT_TRUE(Broadcasts::WaitFor(MSG_UPDATE_DHCP_OPTION)) << "renewed";

    VirtualCable::Run("kill $(cat /tmp/dnsmasq.pid)");
    StartDnsmasq("--dhcp-range=10.9.0.50,10.9.0.50,255.255.255.0,1h --dhcp-option=option:router,10.9.0.2");
    VirtualCable::Run("killall -USR1 udhcpc");
    EXPECT_TRUE(Broadcasts::WaitFor(MSG_UPDATE_DHCP_OPTION)) << "renewed";
    EXPECT_EQ(VirtualCable::Run("test \"$(ip route show default)\" = 'default via 10.9.0.2 dev eth0 '"), 0);

    Configure("Network", "eWANType", "2");
    Configure("Network", "strWanIP", "10.9.0.70");
    Configure("Network", "strWanGateway", "10.9.0.1");
    SetUpAgain();
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv4Text(GetInterfaceAddress("eth0")), "10.9.0.70");
    EXPECT_EQ(VirtualCable::Run("pidof udhcpc"), 256) << "a running client would set its address again";
    EXPECT_FALSE(Broadcasts::WaitFor(MSG_NETWORK_WAIT, 3500)) << "the old service must not restart its client";

    Configure("Network", "eWANType", "0");
    SetUpAgain();
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv4Text(info->ipv4Address), "10.9.0.50");
}

TEST_F(AddressServices, Unplugging_the_cable_releases_the_lease_and_plugging_it_in_gets_a_new_one)
{
    StartDnsmasq("--dhcp-range=10.9.0.50,10.9.0.50,255.255.255.0,1h");
    StartPhone();
    ASSERT_TRUE(WaitForAddress());
    cable.Pull();
    ASSERT_TRUE(Broadcasts::WaitFor(MSG_CABLE_DISCONNECTED));
    EXPECT_EQ(info->ipv4State, ADDRESS_RELEASED);
    SyncWithServer();
    cable.Plug();
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv4Text(GetInterfaceAddress("eth0")), "10.9.0.50");

    // Settings that were only saved have no effect yet, not even at the next event of the lease.
    ASSERT_TRUE(Broadcasts::WaitFor(MSG_UPDATE_DHCP_OPTION));
    Configure("Network", "eWANType", "1");
    Configure("VLAN", "bEnable", "1");
    Configure("VLAN", "nID", "7");
    VirtualCable::Run("killall -USR1 udhcpc");
    EXPECT_TRUE(Broadcasts::WaitFor(MSG_UPDATE_DHCP_OPTION));
    EXPECT_EQ(info->wanType, WAN_DHCP);
    EXPECT_EQ(info->vlanEnable, 0);

    SyncWithServer();
    VirtualCable::Run("killall -9 udhcpc");
    EXPECT_TRUE(WaitForAddress()) << "the client is started again";
}

TEST_F(AddressServices, Static_addresses_are_used_only_when_no_other_host_has_them)
{
    cable.RunOnOtherHost("ip addr add 10.9.0.70/24 dev srv; ip addr add 2001:db8::5/64 dev srv");
    Configure("Network", "IPAddressMode", "2");
    Configure("Network", "eWANType", "2");
    Configure("Network", "strWanIP", "10.9.0.70");
    Configure("Network", "IPv6WANType", "1");
    Configure("Network", "IPv6WanIP", "2001:db8::5");
    for (const char* emptied : {"strWanMask", "IPv6Prefix"})
        Configure("Network", emptied, "");
    VirtualCable::Run("ip link set eth0 down");      // as after power-on
    StartPhone();
    const auto conflict = Broadcasts::WaitFor(MSG_IP_CONFLICT);
    ASSERT_TRUE(conflict);
    EXPECT_EQ(conflict->wParam, 1);
    EXPECT_EQ(conflict->lParam, 0);
    EXPECT_EQ(conflict->text.size(), 17u) << "the other host's MAC";
    EXPECT_EQ(Broadcasts::WaitFor(MSG_IP_CONFLICT).value_or(Broadcast{}).wParam, 2);
    EXPECT_EQ(info->ipv4State, ADDRESS_PENDING);
    EXPECT_EQ(info->ipv6State, ADDRESS_PENDING);
    EXPECT_EQ(GetInterfaceAddress("eth0"), kUnknownAddress);

    SyncWithServer();
    cable.RunOnOtherHost("ip addr del 10.9.0.70/24 dev srv; ip addr del 2001:db8::5/64 dev srv");
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv4Text(GetInterfaceAddress("eth0")), "10.9.0.70");
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv6Text(info->ipv6Address), "2001:db8::5");
    EXPECT_EQ(VirtualCable::Run("ip -6 addr show dev eth0 | grep -q 2001:db8::5/64"), 0);
}

TEST_F(AddressServices, An_IPv6_address_comes_by_router_advertisement)
{
    cable.RunOnOtherHost("ip addr add 2001:db8::1/64 dev srv");
    StartDnsmasq("--enable-ra --dhcp-range=2001:db8::,ra-only");
    Configure("Network", "IPAddressMode", "1");
    Configure("Network", "IPv6AutoIPConf", "1");
    StartPhone();
    ASSERT_TRUE(WaitForAddress());
    EXPECT_THAT(IPv6Text(info->ipv6Address), StartsWith("2001:db8::"));
    EXPECT_EQ(info->ipv6Prefix, 64);
    EXPECT_EQ(info->ipv6State, ADDRESS_IN_USE);
    EXPECT_THAT(IPv6Text(info->ipv6Gateway), StartsWith("fe80::"));

    SyncWithServer();
    VirtualCable::Run("kill $(cat /tmp/dnsmasq.pid)");          // else it would announce the old prefix again
    VirtualCable::Run("ip addr flush dev eth0 scope global; ip addr add 2001:db8:2::7/64 dev eth0");
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv6Text(info->ipv6Address), "2001:db8:2::7") << "of a new prefix";
}

TEST_F(AddressServices, The_address_from_the_DHCPv6_client_is_applied)
{
    Provide("/boot/bin/dhcpv6_client", "reason=BOUND6 new_ip6_address=2001:db8::9 new_ip6_prefixlen=64 $6 ipv6\n"
                                       "while sleep .1; do :; done &\n");
    Configure("Network", "IPAddressMode", "1");
    StartPhone();
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv6Text(info->ipv6Address), "2001:db8::9");
    EXPECT_EQ(VirtualCable::Run("ip -6 addr show dev eth0 | grep -q 2001:db8::9/64"), 0);
    SyncWithServer();
    VirtualCable::Run("killall -9 dhcpv6_client");
    EXPECT_TRUE(WaitForAddress()) << "the client is started again";
}

TEST_F(AddressServices, A_PPPoE_address_is_detected_and_its_loss_noticed)
{
    Provide("/boot/bin/adsl-connect",
            "PATH=/usr/sbin:/usr/bin\nip link add ppp0 type veth peer name isp; ip addr add 10.8.0.2/24 dev ppp0\n"
            "ip link set isp up; ip link set ppp0 up; ip route add default via 10.8.0.1 dev ppp0\n");
    pathCreateDirectory("/etc/ppp");
    Configure("Network", "eWANType", "1");
    StartPhone();
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv4Text(info->ipv4Address), "10.8.0.2");
    EXPECT_EQ(IPv4Text(info->gateway), "10.8.0.1");
    VirtualCable::Run("ip addr flush dev ppp0; ip addr add 10.8.0.3/24 dev ppp0");        // lost and dialled again
    ASSERT_TRUE(WaitForAddress());
    EXPECT_EQ(IPv4Text(info->ipv4Address), "10.8.0.3");
    VirtualCable::Run("ip link del ppp0");
    EXPECT_TRUE(Broadcasts::WaitFor(MSG_NETWORK_WAIT));
    EXPECT_EQ(info->ipv4State, ADDRESS_PENDING);
}
