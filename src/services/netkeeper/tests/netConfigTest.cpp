#include "Devices/netConfig.h"
#include <gmock/gmock.h>
#include "RecordedHardware.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

TEST(NetConfig, Each_driver_request_has_the_expected_format)
{
    const MacAddress mac{2, 0, 0, 0, 0, 1};
    const struct {
        std::function<int()> call;
        std::vector<const char*> asked;
    } cases[] = {
        {[] { return SetPortLinkMode("esw0", 105, true); }, {"esw0 0:1 8:2 12:1 16:100 20:1"}},
        {[] { return SetPortLinkMode("eth0", 0, false); }, {"eth0 0:1"}},
        {[] { return SetPortQoS("eth1", 3); }, {"eth1 0:10 8:1 12:1 28:3"}},
        {[] { return SetPort8021x("esw0", true); }, {"esw0 0:11 12:1"}},
        {[] { return SetSwitchVlan("eth1", 200, 3, 1); },
         {"vlan add eth1 200", "vlan priority eth1.200 3", "eth1 0:3 8:1 12:1 32:200 36:3 40:1"}},
        {[] { return RunPortCommand("esw0", 9); }, {"esw0 0:9 8:2"}},
        {[&] { return RunPortCommand("esw0", 12, {0, 9, 1, 7}, &mac); }, {"esw0 0:12 24:1 40:1 52:7 60:2 64:256"}},
        {[&] { return RunPortCommand("eth1", 13, {4094, 1, 2, 3}, &mac); },
         {"eth1 0:13 8:1 12:4094 44:1 48:2 56:3 60:2 64:256"}},
        {[&] { return RunPortCommand("eth0", 15, {5}, &mac); }, {"eth0 0:15 12:5 60:2 64:256"}},
        {[] { return RunPortCommand("esw0", 17, {5, 1, 2, 3, 12}); }, {"esw0 0:17 12:5 24:1 28:2 32:3 36:4"}},
        {[] { return RunPortCommand("esw0", 18, {4094}); }, {"esw0 0:18 12:4094"}},
        {[] { return RunPortCommand("esw0", 20, {1, 2, 3, 4}); }, {"esw0 0:20 24:1 28:2 32:3 36:4"}},
        {[] { return RunPortCommand("esw0", 21); }, {"esw0 0:21 8:2"}},
        {[] { return set_linkMode(0, 1, 1); }, {"eth0 0:12 4:1", "eth0 0:1 4:1 8:4 12:100"}},
        {[] { return set_linkMode(1000, 0, 0); }, {"eth0 0:12 8:6", "eth0 0:1 8:4 12:1000"}},
        {[] { return m5x_net_set_vlan("eth0", 1, 4095, 5, 1, 2, 1); },
         {"eth0 0:14 4:1 8:1 16:1 20:4095 24:5 28:1 32:2", "vlan add eth0 4095", "vlan priority eth0.4095 5"}},
    };
    const RecordedHardware hardware;
    for (const auto& each : cases) {
        EXPECT_EQ(each.call(), 0) << each.asked.back();
        EXPECT_THAT(hardware.Take(), ElementsAreArray(each.asked));
    }
}

TEST(NetConfig, Invalid_requests_are_not_sent_to_the_driver)
{
    const RecordedHardware hardware;
    const MacAddress mac{};
    EXPECT_EQ(SetPortQoS("eth2", 1), -1);
    EXPECT_EQ(SetSwitchVlan("eth2", 5, 0, 0), -1);
    EXPECT_EQ(SetSwitchVlan("eth0", 0, 0, 0), -1);
    EXPECT_EQ(m5x_net_set_vlan("eth0", 1, 4096, 0, 0, 0, 0), -1);
    EXPECT_EQ(m5x_net_set_vlan("eth0", 1, 5, 8, 0, 0, 0), -1);
    EXPECT_EQ(m5x_net_set_vlan("", 1, 5, 0, 0, 0, 0), -1);
    EXPECT_EQ(RunPortCommand("esw0", 17, {0, 1, 2, 3, 4}), -1);
    EXPECT_EQ(RunPortCommand("esw0", 18, {4095}), -1);
    EXPECT_EQ(RunPortCommand("esw0", 15, {4095}, &mac), -1);
    EXPECT_EQ(RunPortCommand("esw0", 15, {5}), -1);
    EXPECT_EQ(set_linkMode(20, 1, 0), -1);
    EXPECT_EQ(GetSwitchPortLink(3), -1);
    EXPECT_THAT(hardware.Take(), IsEmpty());
}

TEST(NetConfig, Stops_at_the_first_failed_step_unless_the_VLAN_already_exists)
{
    const RecordedHardware hardware;
    hardware.failing = "eth0";
    EXPECT_EQ(SetPortLinkMode("eth0", 100, true), -1);
    EXPECT_EQ(m5x_net_set_vlan("eth0", 1, 5, 0, 0, 0, 0), -1);
    EXPECT_THAT(hardware.Take(), ElementsAre("eth0 0:1 12:1 16:100 20:1", "eth0 0:14 8:1 16:1 20:5"));

    hardware.failing = "vlan priority";
    EXPECT_EQ(SetSwitchVlan("eth0", 5, 1, 0), -1);
    EXPECT_THAT(hardware.Take(), ElementsAre("vlan add eth0 5", "vlan priority eth0.5 1"));

    hardware.failing = "vlan add";
    EXPECT_EQ(SetSwitchVlan("eth0", 5, 1, 0), 0);

    hardware.failing = "";
    hardware.answer = {{8, 1}};
    EXPECT_EQ(set_linkMode(100, 1, 0), -1) << "the driver refuses";
}

TEST(NetConfig, Returns_the_port_status_from_the_driver)
{
    const RecordedHardware hardware;
    hardware.answer = {{12, 1}, {16, 2}, {20, 3}, {24, 4}, {28, 5}, {32, 6}, {36, 7}};
    int status0, status1, status2, link;
    EXPECT_EQ(GetPortStatus("eth1", &status1, &status2, &link, &status0), 0);
    EXPECT_THAT(std::vector({status0, status1, status2, link}), ElementsAre(1, 2, 3, 4));
    PortAnswer answer;
    EXPECT_EQ(RunPortCommand("esw0", 19, {5}, nullptr, &answer), 0);
    EXPECT_THAT(answer, ElementsAre(4, 5, 6, 7));
    EXPECT_THAT(hardware.Take(), ElementsAre("eth1 0:2 8:1", "esw0 0:19 12:5"));

    const struct { int32_t status; int links[2]; } cases[] = {{0, {-1, -1}}, {0x80, {1, 0}}, {0x8001, {0, 1}}};
    for (const auto& each : cases) {
        hardware.answer = {{48, each.status}};
        EXPECT_EQ(GetSwitchPortLink(1), each.links[0]);
        EXPECT_EQ(GetSwitchPortLink(2), each.links[1]);
    }
    EXPECT_THAT(hardware.Take(), testing::Contains("esw0 eswitch_config 36:2"));
    EXPECT_EQ(IsInterfaceRunning("lo"), 1);
    EXPECT_EQ(IsInterfaceRunning("none"), -1);
}
