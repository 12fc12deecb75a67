// Which commands, record changes and broadcasts follow from valid and invalid leases.
#include <gmock/gmock.h>
#include <fstream>
#include <iterator>
#include <map>
#include "Addresses/DhcpOptions.h"
#include "Addresses/DhcpScript.h"
#include "Broadcasts.h"
#include "NewPhone.h"
#include "RecordedCommands.h"
#include "System/SystemNetwork.h"
#include "messages.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Variables = std::map<std::string, std::string>;

class DhcpScript : public NewPhone {
protected:
    DhcpScript()
    {
        unlink(kDhcpOptionFile);
        RefreshNetworkInfoSettings(info); // as the daemon does
        info->link = 1;
        info->ipv4State = info->ipv6State = ADDRESS_PENDING;
        info->ipv4Address = info->netmask = info->gateway = info->dns1 = info->dns2 = kUnknownAddress;
        std::fill_n(info->ipv6Address, 16, 0);
        info->ipv6Prefix = 0;
    }

    int Tell(int reason, const Variables& lease)
    {
        return With(lease, [&] { return OnDHCPCommand(reason); });
    }
    int TellIPv6(const Variables& event) { return With(event, OnDhcpIPv6Command); }

    template <class Call>
    int With(const Variables& variables, Call call)
    {
        for (const auto& [name, value] : variables)
            setenv(name.c_str(), value.c_str(), 1);
        const int status = call();
        for (const auto& [name, value] : variables)
            unsetenv(name.c_str());
        return status;
    }

    // True if the address was broadcast. This comes before the broadcast that ends every event.
    bool AddressWasAnnounced(uint32_t address = MSG_NETWORK_CHANGED)
    {
        const bool told = broadcasts.WaitFor(address, 100).has_value();
        broadcasts.Clear();
        return told;
    }

    const RecordedCommands commands;
    Broadcasts broadcasts;
    NetworkInfo* const info = OpenNetworkInfo();
};

const Variables kLease{
    {"ip", "10.9.0.50"}, {"subnet", "255.255.255.0"}, {"router", "10.9.0.1 10.9.0.2"}, {"dns", "10.9.0.1"}};
const Variables kBound6{{"reason", "BOUND6"}, {"new_ip6_address", "2001:db8::7"}, {"new_ip6_prefixlen", "64"}};
}

TEST_F(DhcpScript, A_new_lease_is_applied_and_announced_once)
{
    etlSetRegistryString(kDhcpOptionFile, kDhcpOptionSection, "VlanID", "12");
    EXPECT_EQ(Tell(DHCP_BOUND, kLease), 0);
    EXPECT_THAT(commands.Take(), ElementsAre("/sbin/ifconfig eth0 10.9.0.50 netmask 255.255.255.0",
                                             "route add default gw 10.9.0.1 dev eth0"));
    EXPECT_EQ(IPv4Text(info->gateway), "10.9.0.1");
    EXPECT_EQ(IPv4Text(info->dns1), "10.9.0.1");
    EXPECT_EQ(info->dns2, kUnknownAddress);
    ASSERT_TRUE(broadcasts.WaitFor(MSG_NETWORK_CHANGED));
    EXPECT_EQ(broadcasts.WaitFor(MSG_DHCP_VLAN).value_or(Broadcast{}).wParam, 12);
    EXPECT_TRUE(broadcasts.WaitFor(MSG_UPDATE_DHCP_OPTION));

    Tell(DHCP_RENEW, kLease);
    EXPECT_FALSE(AddressWasAnnounced());
}

TEST_F(DhcpScript, A_renewed_lease_removes_name_servers_that_it_no_longer_contains)
{
    for (const char* servers : {"10.9.0.1 10.9.0.66", "10.9.0.1"}) {
        Variables lease = kLease;
        lease["dns"] = servers;
        Tell(DHCP_RENEW, lease);
    }
    EXPECT_EQ(info->dns2, kUnknownAddress);
}

TEST_F(DhcpScript, An_address_that_the_interface_rejects_is_not_used)
{
    RecordedCommands::status = 256;      // as ifconfig returns for a missing interface
    Tell(DHCP_BOUND, kLease);
    EXPECT_EQ(info->ipv4State, ADDRESS_PENDING);
    for (const char* reason : {"BOUND6", "RENEW6"}) {
        TellIPv6({{"reason", reason}, {"new_ip6_address", "2001:db8::7"}, {"new_ip6_prefixlen", "64"}});
        EXPECT_EQ(info->ipv6State, ADDRESS_PENDING) << reason;
    }
    EXPECT_FALSE(AddressWasAnnounced());
}

TEST_F(DhcpScript, Invalid_addresses_are_never_passed_to_a_command)
{
    const Variables hostile{{"ip", "10.9.0.50 down"},
                            {"subnet", "255.255.255.0"},
                            {"router", "-net"},
                            {"dns", "$(id) ;"},
                            {"domain", "a\nnameserver 6.6.6.6"}};
    EXPECT_EQ(Tell(DHCP_BOUND, hostile), 0);
    EXPECT_THAT(commands.Take(), IsEmpty());
    EXPECT_EQ(info->ipv4State, ADDRESS_PENDING);
    EXPECT_FALSE(AddressWasAnnounced());
    for (const char* address : {"127.0.0.1", "224.0.0.1"})
        Tell(DHCP_BOUND, {{"ip", address}, {"subnet", "255.255.255.0"}});
    EXPECT_THAT(commands.Take(), IsEmpty());
    std::ifstream dns("/etc/resolv.conf");
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(dns), {}), "");

    for (const char* prefix : {"129", "64 down", "-1", ""})
        TellIPv6({{"reason", "BOUND6"}, {"new_ip6_address", "2001:db8::7"}, {"new_ip6_prefixlen", prefix}});
    TellIPv6({{"reason", "BOUND6"}, {"new_ip6_address", "2001:db8::7 x"}, {"new_ip6_prefixlen", "64"}});
    EXPECT_THAT(commands.Take(), IsEmpty());
    EXPECT_EQ(info->ipv6State, ADDRESS_PENDING);
}

TEST_F(DhcpScript, An_IPv6_lease_is_applied_updated_and_removed_when_it_expires)
{
    EXPECT_EQ(TellIPv6({{"reason", "BOUND6"}}), 2);
    EXPECT_EQ(TellIPv6(kBound6), 0);
    EXPECT_THAT(commands.Take(), ElementsAre("/sbin/ifconfig eth0 add 2001:db8::7/64"));
    EXPECT_EQ(IPv6Text(info->ipv6Address), "2001:db8::7");
    EXPECT_EQ(info->ipv6State, ADDRESS_IN_USE);
    EXPECT_TRUE(AddressWasAnnounced());

    TellIPv6({{"reason", "RENEW6"}, {"new_dhcp6_name_servers", "2001:db8::1"}});
    EXPECT_EQ(IPv6Text(info->ipv6Address), "2001:db8::7") << "an event with only name servers keeps the address";
    EXPECT_EQ(IPv6Text(info->ipv6Dns1), "2001:db8::1");

    TellIPv6({{"reason", "RENEW6"}, {"new_ip6_address", "2001:db8:2::7"}, {"new_ip6_prefixlen", "56"}});
    EXPECT_THAT(commands.Take(), ElementsAre("/sbin/ifconfig eth0 del 2001:db8::7/64",
                                             "/sbin/ifconfig eth0 add 2001:db8:2::7/56"));
    EXPECT_EQ(IPv6Text(info->ipv6Address), "2001:db8:2::7");
    EXPECT_EQ(info->ipv6Prefix, 56);
    EXPECT_EQ(info->ipv6State, ADDRESS_IN_USE);
    EXPECT_TRUE(AddressWasAnnounced());

    EXPECT_EQ(TellIPv6({{"reason", "EXPIRE6"}}), 0);
    EXPECT_THAT(commands.Take(), ElementsAre("/sbin/ifconfig eth0 del 2001:db8:2::7/56"));
    EXPECT_EQ(IPv6Text(info->ipv6Address), "::");
    EXPECT_EQ(info->ipv6State, ADDRESS_PENDING);
    EXPECT_TRUE(AddressWasAnnounced(MSG_NETWORK_WAIT));
}
