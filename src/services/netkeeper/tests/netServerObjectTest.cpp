#include "netServerObject.h"
#include <gmock/gmock.h>
#include "Broadcasts.h"
#include "DeviceLib.h"
#include "FakeDevice.h"
#include "NewPhone.h"
#include "Peer.h"
#include "RecordedCommands.h"
#include "etlBase.h"
#include "messages.h"

using testing::Contains;
using testing::StartsWith;

namespace {

class NetServer : public NewPhone {
protected:
    NetServer()
    {
        g_etlSleep = [](int) {};
        uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(&server);
        Settle();
    }
    ~NetServer() override { uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(&server); }

    // Returns when the thread has handled all earlier messages, and those that it posted to itself meanwhile.
    void Settle()
    {
        for (int i = 0; i < 2; ++i)
            Ask(MSG_CHECK_NETWORK_COMPLETE);
    }
    int Ask(uint32_t id, uintptr_t wParam = 0) { return msgSendMsgToThread(server.GetTaskId(), id, wParam, 0); }

    RecordedCommands commands;
    Broadcasts broadcasts;
    NetworkInfo* const info = OpenNetworkInfo();
    netServerObject server{FakeDevice::Create};
};

}

TEST_F(NetServer, Reports_an_unplugged_cable_once_and_sets_up_the_network_when_it_is_back)
{
    info->ipv4State = ADDRESS_IN_USE;
    info->ipv4Address = 1;
    FakeDevice::plugged = false;
    ASSERT_TRUE(Broadcasts::WaitFor(MSG_CABLE_DISCONNECTED));
    EXPECT_EQ(info->ipv4State, ADDRESS_RELEASED);
    EXPECT_EQ(info->ipv4Address, kUnknownAddress);
    EXPECT_FALSE(Broadcasts::WaitFor(MSG_CABLE_DISCONNECTED, 500));

    const int starts = FakeDevice::starts;
    FakeDevice::plugged = true;
    ASSERT_TRUE(Broadcasts::WaitFor(MSG_CABLE_CONNECTED));
    Settle();
    EXPECT_EQ(FakeDevice::starts, starts + 1);
}

TEST_F(NetServer, Clears_an_address_conflict_when_the_address_is_released)
{
    info->ipv6Conflict = 1;
    info->ipv6State = ADDRESS_PENDING;
    Configure("Network", "eWANType", WAN_STATIC);
    Ask(MSG_RESETUP_NETWORK);
    EXPECT_EQ(Broadcasts::WaitFor(MSG_IP_CONFLICT).value_or(Broadcast{0, 1, 0, ""}).wParam, 0);
    EXPECT_EQ(info->ipv6Conflict, 0);
    EXPECT_EQ(info->ipv6State, ADDRESS_INITIAL);
}

TEST_F(NetServer, Sets_up_the_VLAN_again_only_if_its_id_or_priority_changes)
{
    const int vlans = FakeDevice::vlans;
    info->ipv4State = info->ipv6State = ADDRESS_IN_USE;
    Ask(MSG_DHCP_VLAN, 100);
    EXPECT_TRUE(Broadcasts::WaitFor(MSG_NETWORK_WAIT));
    EXPECT_EQ(netIsNetworkReady(), 0);          // programs that use the old interface must start again
    EXPECT_EQ(info->vlanEnable, 1);
    EXPECT_EQ(info->vlanId, 100);
    EXPECT_EQ(GetVlanID(), 100);
    EXPECT_EQ(FakeDevice::vlans, vlans + 1);

    commands.Take();
    Ask(MSG_DHCP_VLAN, 100);
    Ask(MSG_DHCP_VLAN, 0);
    EXPECT_EQ(FakeDevice::vlans, vlans + 1);
    EXPECT_THAT(commands.Take(), testing::IsEmpty());

    for (const auto& [key, value] : {std::pair("bEnable", 1), {"nID", 100}, {"nPriority", 5}})
        Configure("VLAN", key, value);
    Ask(MSG_DHCP_VLAN, 100);
    EXPECT_EQ(info->vlanPriority, 5);
    EXPECT_EQ(FakeDevice::vlans, vlans + 2) << "the priority has changed";
}

TEST_F(NetServer, Switches_to_a_VLAN_that_LLDP_learns_later)
{
    etlSetRegistryInt(kVlanFile, "LldpVlan", "Enable", 1);
    etlSetRegistryInt(kVlanFile, "LldpVlan", "VlanID", 30);
    for (int i = 0; i < 500 && info->vlanId != 30; ++i)
        usleep(10000);
    EXPECT_EQ(info->vlanId, 30);
}

TEST_F(NetServer, The_setup_is_complete_once_the_phone_has_IPv4_and_IPv6_addresses)
{
    Ask(MSG_NETWORK_CHANGED);
    EXPECT_EQ(Ask(MSG_CHECK_NETWORK_COMPLETE), 0);
    info->ipv4State = info->ipv6State = ADDRESS_IN_USE;
    Configure("Syslog", "strServerName", "10.9.0.9");
    Ask(MSG_NETWORK_CHANGED);
    EXPECT_EQ(Ask(MSG_CHECK_NETWORK_COMPLETE), 1);
    EXPECT_THAT(commands.Take(), Contains("syslogd -S -R 10.9.0.9"));
}

TEST_F(NetServer, The_setup_is_complete_after_a_timeout_even_without_an_address)
{
    for (int i = 0; i < 5; ++i)
        Ask(MSG_NETWORK_CHANGED);
    EXPECT_TRUE(Eventually([&] { return Ask(MSG_CHECK_NETWORK_COMPLETE) == 1; })) << "its timer checks once more";
}
