// What each phone family asks of its programs, files and drivers.
#include <gmock/gmock.h>
#include <fstream>
#include "Devices/netDeviceObject.h"
#include "NewPhone.h"
#include "Peer.h"
#include "RecordedHardware.h"
#include "System/SystemNetwork.h"
#include "etlBase.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

namespace {

enum FAMILY { D8X, R7X, P9X, NO_DEVICE, Q4X, DECT, M5X };
enum SITUATION { ROUTER = 0, BRIDGE = 1, WAN_VLAN = 2, PC_VLAN = 4, SAME_VLAN = 8, PPPOE = 16 };

struct Case {
    FAMILY family;
    int situation;
    std::vector<const char*> asked;
};

class DeviceFamilies : public NewPhone {
protected:
    DeviceFamilies() { g_etlSleep = [](int) {}; }
    ~DeviceFamilies() override
    {
        deviceFamily = 6;
        info->bridgeMode = 1;
        info->vlanEnable = info->vlanId = info->pcVlanEnable = 0;
        info->wanType = WAN_DHCP;
    }

    std::unique_ptr<netDeviceObject> Phone(FAMILY family, int situation)
    {
        deviceFamily = family;
        info->link = 1;
        info->bridgeMode = situation & BRIDGE ? 1 : 0;
        info->wanType = situation & PPPOE ? WAN_PPPOE : WAN_DHCP;
        info->vlanEnable = situation & (WAN_VLAN | SAME_VLAN) ? 1 : 0;
        info->vlanId = 100;
        info->vlanPriority = 5;
        info->vlanCfi = 1;
        info->pcVlanEnable = situation & (PC_VLAN | SAME_VLAN) ? 1 : 0;
        info->pcVlanId = situation & SAME_VLAN ? 100 : 200;
        info->pcVlanPriority = 3;
        Configure("VLAN", "bEnable", info->vlanEnable);
        Configure("VLAN", "nID", info->vlanId);
        Configure("VLAN", "nPriority", info->vlanPriority);
        Configure("VLAN", "bPcSwitch", info->pcVlanEnable);
        Configure("VLAN", "nPcVid", info->pcVlanId);
        return CreateNetDevice();
    }

    template <class Call>
    void Expect(const std::vector<Case>& cases, Call call)
    {
        for (const Case& each : cases) {
            call(*Phone(each.family, each.situation));
            EXPECT_THAT(hardware.Take(), ElementsAreArray(each.asked))
                << "family " << each.family << ", situation " << each.situation;
        }
    }

    const RecordedHardware hardware;
    NetworkInfo* const info = OpenNetworkInfo();
};

}

TEST_F(DeviceFamilies, Every_known_phone_family_but_one_has_a_network_device)
{
    for (int family = -1; family <= 7; ++family) {
        deviceFamily = family;
        EXPECT_EQ(CreateNetDevice() != nullptr, family >= 0 && family <= 6 && family != NO_DEVICE) << family;
    }
}

// The marks that the lines contain, in the order of the lines.
static std::vector<std::string> Marks(const std::vector<std::string>& lines, const std::vector<std::string>& marks)
{
    std::vector<std::string> found;
    for (const std::string& line : lines)
        for (const std::string& mark : marks)
            if (line.find(mark) != std::string::npos)
                found.push_back(mark);
    return found;
}

TEST_F(DeviceFamilies, The_network_is_set_up_in_the_order_that_the_phone_family_needs)
{
    static int slept;
    slept = 0;
    g_etlSleep = [](int milliseconds) { slept += milliseconds; };
    const std::vector<std::string> steps{
        "eth0 0:1 8:4", "dot1x.exe",    "lldpd",    "eth0 0:14", "udhcpc -b", "/proc/emac/eth1_down",
        "eth0 0:1 4:1", "ifconfig eth0.100 mtu", "snmpd"};
    Phone(M5X, BRIDGE | WAN_VLAN)->SetupNetwork();
    EXPECT_EQ(Marks(hardware.Take(), steps), steps);
    EXPECT_EQ(slept, 26000) << "the LLDP agent reported no VLAN";
    EXPECT_EQ(info->vlanEnable, 1);

    Phone(Q4X, BRIDGE)->SetupNetwork();
    EXPECT_THAT(Marks(hardware.Take(), steps), ElementsAre("dot1x.exe", "udhcpc -b"));

    const std::vector<std::string> ofSwitch{"port 1 setspeed", "dot1x.exe",       "lldpd", "vlanfwdall", "udhcpc -b",
                                            "esw1_power",      "port 2 setspeed", "qos.sh"};
    Phone(P9X, BRIDGE)->SetupNetwork();
    EXPECT_EQ(Marks(hardware.Take(), ofSwitch), ofSwitch);
}

TEST_F(DeviceFamilies, The_network_setup_waits_until_LLDP_has_learned_the_VLAN)
{
    static int slept;
    slept = 0;
    g_etlSleep = [](int milliseconds) {
        slept += milliseconds;
        if (slept < 9000)
            return;
        etlSetRegistryInt(kVlanFile, "LldpVlan", "Enable", 1);
        etlSetRegistryInt(kVlanFile, "LldpVlan", "VlanID", 4095);
    };
    Phone(M5X, BRIDGE | WAN_VLAN)->SetupNetwork();
    EXPECT_EQ(slept, 9000);
    EXPECT_EQ(info->vlanEnable, 0) << "no VLAN has this id";
    EXPECT_EQ(etlGetProfileInt(kVlanFile, "CurrentVlan", "VlanID", 0), 4095);
}

TEST_F(DeviceFamilies, The_phone_and_the_PC_port_are_put_on_their_VLANs)
{
    Expect({
        {M5X, BRIDGE, {}},
        {M5X, BRIDGE | WAN_VLAN | PC_VLAN,
         {"1 > /proc/emac/phone_recutp", "eth0 0:14 8:1 16:1 20:100 24:5 28:1", "vlan add eth0 100",
          "vlan priority eth0.100 5", "/sbin/ifconfig eth0.100 up", "eth0 0:14 4:1 8:1 16:1 20:200 24:3",
          "vlan add eth0 200", "vlan priority eth0.200 3"}},
        {R7X, BRIDGE | WAN_VLAN | PC_VLAN,
         {"vlan add esw0 100", "vlan priority esw0.100 5", "esw0 0:3 8:2 12:1 32:100 36:5 40:1",
          "/sbin/ifconfig esw0.100 up"}},
        {R7X, WAN_VLAN | PC_VLAN,
         {"vlan add eth0 100", "vlan priority eth0.100 5", "eth0 0:3 12:1 32:100 36:5 40:1",
          "/sbin/ifconfig eth0.100 up", "vlan add eth1 200", "vlan priority eth1.200 3",
          "eth1 0:3 8:1 12:1 32:200 36:3", "/sbin/ifconfig eth1.200 up"}},
        {Q4X, BRIDGE | WAN_VLAN,
         {"vconfig add eth0 100", "ifconfig eth0.100 up", "/sbin/vconfig set_egress_map eth0.100 0 5"}},
        {DECT, BRIDGE | WAN_VLAN,
         {"vconfig add eth0 100", "ifconfig eth0.100 up", "/sbin/vconfig set_egress_map eth0.100 0 5"}},
        {Q4X, BRIDGE | WAN_VLAN | PPPOE, {}},
        {D8X, WAN_VLAN | PC_VLAN,
         {"shell /sbin/ifconfig eth0 0.0.0.0 up", "shell /sbin/vconfig add eth0 100",
          "shell /sbin/vconfig set_egress_map eth0.100 0 5", "/sbin/ifconfig eth0.100 up",
          "configtitanswitch vlanfwdallconfig 200 fwdallmultports 3 fwdunregmultports 3",
          "configtitanswitch vlanfwdallconfig 100 fwdallmultports 5 fwdunregmultports 5",
          "configtitanswitch vlanfwdallconfig 4094 fwdallmultports 7 fwdunregmultports 7"}},
    }, [](netDeviceObject& device) { device.SetVlan(); });
}

TEST_F(DeviceFamilies, The_managed_switch_is_programmed_for_the_VLANs)
{
    Configure("LAN", "SpanToPCPort", 1);
    const char *up = "shell /sbin/ifconfig esw0 0.0.0.0 up", *span = "esw0 eswitch_span_to_pc 44:1",
               *phoneUp = "/sbin/ifconfig esw0 up",
               *spareVlan = "esw0 eswitch_vlan_config 32:4094 36:7 37:7 44:1",
               *spareMulticast = "configtitanswitch vlanfwdallconfig 4094 fwdallmultports 7 fwdunregmultports 7",
               *wanMulticast = "configtitanswitch vlanfwdallconfig 100 fwdallmultports 5 fwdunregmultports 5",
               *pcMulticast = "configtitanswitch vlanfwdallconfig 200 fwdallmultports 3 fwdunregmultports 3";
    const char* const spare[] = {"esw0 eswitch_config 32:4094 36:2 44:4", "esw0 eswitch_config 32:4094 36:1 44:4",
                                 "esw0 eswitch_config 32:4094 36:3 44:4"};
    Expect({
        {P9X, BRIDGE, {up, span, phoneUp, spareMulticast}},
        {D8X, BRIDGE | WAN_VLAN,
         {up, span, spare[0], spare[1], spare[2], "esw0 eswitch_vlan_config 32:100 36:5 37:4 44:1",
          "esw0 eswitch_config 32:100 36:3 44:4", "esw0 eswitch_prio_map 32:3 34:5",
          "esw0 eswitch_vlan_config 32:4094 36:3 37:3 44:1", spareVlan, phoneUp, wanMulticast, spareMulticast}},
        {D8X, BRIDGE | PC_VLAN,
         {up, span, spare[0], spare[1], spare[2], "esw0 eswitch_vlan_config 32:200 36:3 37:2 44:1",
          "esw0 eswitch_config 32:200 36:2 44:4", "esw0 eswitch_prio_map 32:2 34:3",
          "esw0 eswitch_vlan_config 32:4094 36:5 37:5 44:1", spareVlan, phoneUp, pcMulticast, spareMulticast}},
        {P9X, BRIDGE | WAN_VLAN | PC_VLAN,
         {up, span, spare[0], spare[1], spare[2], "esw0 eswitch_vlan_config 32:200 36:3 37:2 44:1",
          "esw0 eswitch_config 32:200 36:2 44:4", "esw0 eswitch_prio_map 32:2 34:3",
          "esw0 eswitch_vlan_config 32:100 36:5 37:4 44:1", "esw0 eswitch_config 32:100 36:3 44:4",
          "esw0 eswitch_prio_map 32:3 34:5", spareVlan, phoneUp, pcMulticast, wanMulticast, spareMulticast}},
        {D8X, BRIDGE | SAME_VLAN,
         {up, span, spare[0], spare[1], spare[2], "esw0 eswitch_vlan_config 32:100 36:7 37:6 44:1",
          "esw0 eswitch_config 32:100 36:2 44:4", "esw0 eswitch_config 32:100 36:3 44:4",
          "esw0 eswitch_prio_map 32:2 34:3", "esw0 eswitch_prio_map 32:3 34:5", spareVlan, phoneUp,
          "configtitanswitch vlanfwdallconfig 100 fwdallmultports 3 fwdunregmultports 3", wanMulticast,
          spareMulticast}},
    }, [](netDeviceObject& device) { device.SetVlan(); });
}

TEST_F(DeviceFamilies, A_VLAN_interface_that_is_no_longer_needed_is_removed)
{
    const auto phone = Phone(Q4X, BRIDGE | WAN_VLAN);
    phone->SetVlan();
    hardware.Take();
    SetCurrentVlan({1, 100, 5, kNoQoS});
    info->vlanEnable = 0;
    phone->SetVlan();
    EXPECT_THAT(hardware.Take(), ElementsAre("ifconfig eth0.100 down", "vconfig del eth0 100"));
    phone->SetVlan();
    EXPECT_THAT(hardware.Take(), IsEmpty());

    // An interface left by a daemon that was killed.
    ASSERT_EQ(system("ip link add eth0.300 type veth peer name other"), 0);
    Phone(DECT, BRIDGE | WAN_VLAN | PPPOE)->SetVlan();
    EXPECT_EQ(system("ip link del eth0.300"), 0);
    EXPECT_THAT(hardware.Take(), ElementsAre("ifconfig eth0.300 down", "vconfig del eth0 300"));
    EXPECT_EQ(info->vlanEnable, 0);
}

TEST_F(DeviceFamilies, The_driver_is_told_when_the_VLAN_is_disabled)
{
    const auto phone = Phone(M5X, BRIDGE);
    SetCurrentVlan({0, 100, 5, kNoQoS});
    phone->SetVlan();
    EXPECT_THAT(hardware.Take(), testing::Contains("eth0 0:14 20:100 24:5 28:1"));
    info->vlanId = 0;
    phone->SetVlan();
    EXPECT_THAT(hardware.Take(), IsEmpty());
}

TEST_F(DeviceFamilies, The_802_1X_client_is_started_on_the_network_interface)
{
    Configure("802.1X", "DOT1XSTAT", 1);
    const char* const forward = "configtitanswitch rsvdmcastfwding enable";
    Expect({
        {M5X, BRIDGE, {"/boot/bin/dot1x.exe -B -i eth0 -c /config/system/system.ini", "/boot/bin/dot1x-logoff -d"}},
        {Q4X, BRIDGE, {"/boot/bin/dot1x.exe -B -i eth0 -c /config/system/system.ini"}},
        {DECT, BRIDGE, {"/boot/bin/dot1x.exe -B -i eth0 -c /config/system/system.ini"}},
        {D8X, BRIDGE,
         {forward, "/vantoro/bin/dot1x.exe -B -i esw0 -c /config/system/system.ini", "/vantoro/bin/dot1x-logoff -d"}},
        {D8X, ROUTER, {"/vantoro/bin/dot1x.exe -B -i eth0 -c /config/system/system.ini"}},
        {P9X, BRIDGE,
         {forward, "/phone/bin/dot1x.exe -B -i esw0 -c /config/system/system.ini", "/phone/bin/dot1x-logoff -d"}},
        {P9X, ROUTER, {"/phone/bin/dot1x.exe -B -i eth0 -c /config/system/system.ini"}},
        {R7X, BRIDGE, {"esw0 0:11 12:1", "/phone/bin/dot1x.exe -B -i esw0 -c /config/system/system.ini"}},
        {R7X, ROUTER, {"eth0 0:11 12:1", "/phone/bin/dot1x.exe -B -i eth0 -c /config/system/system.ini"}},
    }, [](netDeviceObject& device) { device.Set802dot1x(); });
}

TEST_F(DeviceFamilies, The_LLDP_agent_is_started_only_if_enabled)
{
    const char* const forward = "configtitanswitch rsvdmcastfwding enable";
    const auto setLldp = [](netDeviceObject& device) { device.SetLLDP(); };
    Expect({
        {M5X, BRIDGE, {"/boot/bin/lldpd"}},
        {D8X, BRIDGE, {forward, "/vantoro/bin/lldpd"}},
        {P9X, BRIDGE, {forward, "/phone/bin/lldpd"}},
        {R7X, BRIDGE, {forward, "/boot/bin/lldpd"}},
        {R7X, ROUTER, {"/boot/bin/lldpd"}},
        {Q4X, BRIDGE, {}},
        {DECT, BRIDGE, {}},
    }, setLldp);
    Configure("LLDP", "bEnableLLDP", 2);
    Expect({{M5X, BRIDGE, {}}, {D8X, BRIDGE, {}}}, setLldp);
}

TEST_F(DeviceFamilies, The_VPN_client_is_started_only_if_enabled_and_configured)
{
    const auto setVpn = [](netDeviceObject& device) { device.SetVPN(); };
    pathCreateDirectory("/config/user");
    etlSetRegistryInt(layoutTable::userFile, "Settings", "VpnSwitch", 1);
    Expect({{M5X, BRIDGE, {}}, {D8X, BRIDGE, {}}}, setVpn);

    ASSERT_EQ(system("mkdir -p /config/openvpn /vantoro/config/openvpn /tmp/over/config/openvpn &&"
                     "mount -t overlay overlay -o lowerdir=/tmp/over:/phone /phone &&"
                     "cd /config/openvpn && touch vpn.cnf /vantoro$PWD/vpn.cnf /tmp/over$PWD/vpn.cnf"), 0);
    const char* const common = "/phone/bin/openvpn --daemon --config /config/openvpn/vpn.cnf";
    const char* const ofPhone = "/phone/bin/openvpn --daemon --config /phone/config/openvpn/vpn.cnf";
    Expect({
        {M5X, BRIDGE, {common}},
        {Q4X, BRIDGE, {common}},
        {DECT, BRIDGE, {common}},
        {D8X, BRIDGE, {"/vantoro/bin/openvpn --daemon --config /vantoro/config/openvpn/vpn.cnf"}},
        {R7X, BRIDGE, {ofPhone}},
        {P9X, BRIDGE, {ofPhone}},
    }, setVpn);
    etlSetRegistryInt(layoutTable::userFile, "Settings", "VpnSwitch", 0);
    Expect({{M5X, BRIDGE, {}}}, setVpn);
    EXPECT_EQ(system("umount /phone && rm -r /config/openvpn"), 0);
}

TEST_F(DeviceFamilies, The_PC_port_is_bridged_or_routed_as_configured)
{
    const char *firewall = "1 > /proc/net/firewall_start", *forward = "1 > /proc/sys/net/ipv4/ip_forward";
    const auto setLanPort = [](netDeviceObject& device) { device.SetLanPort(); };
    Expect({
        {M5X, BRIDGE, {"0 > /proc/emac/eth1_down"}},
        {D8X, BRIDGE, {firewall, "0 > /proc/emac/esw1_power"}},
        {D8X, WAN_VLAN,
         {"/vantoro/scripts/Lanconfig.sh", "/sbin/iptables -t nat -A POSTROUTING -o eth0.100 -j MASQUERADE", firewall,
          forward}},
        {P9X, ROUTER,
         {"/phone/scripts/Lanconfig.sh", "/sbin/iptables -t nat -A POSTROUTING -o eth0 -j MASQUERADE", firewall,
          forward}},
        {R7X, BRIDGE | PC_VLAN, {firewall}},
        {R7X, PC_VLAN | WAN_VLAN,
         {"/phone/scripts/Lanconfig.sh eth1.200",
          "/phone/bin/iptables -t nat -A POSTROUTING -o eth0.100 -j MASQUERADE", firewall, forward}},
        {R7X, PPPOE,
         {"/phone/scripts/Lanconfig.sh eth1", "/phone/bin/iptables -t nat -A POSTROUTING -o ppp0 -j MASQUERADE",
          firewall, forward}},
        {Q4X, BRIDGE, {}},
        {DECT, BRIDGE, {}},
    }, setLanPort);

    Configure("LAN", "UsePcPort", 0);
    Configure("LAN", "SpanToPCPort", 1);
    Expect({
        {M5X, BRIDGE, {"1 > /proc/emac/span_to_pc", "1 > /proc/emac/eth1_down"}},
        {D8X, BRIDGE, {firewall}},
        {P9X, ROUTER,
         {"/phone/scripts/Lanconfig.sh", "/sbin/iptables -t nat -A POSTROUTING -o eth0 -j MASQUERADE", firewall,
          forward, "1 > /proc/emac/eth1_power"}},
    }, setLanPort);
}

TEST_F(DeviceFamilies, QoS_gives_priority_to_voice)
{
    const char *limit = "configtitanswitch bcastctrl enable", *packets = "configtitanswitch limitpackets 200";
    Expect({
        {D8X, BRIDGE, {"/vantoro/scripts/qos.sh 63", limit, packets}},
        {P9X, BRIDGE, {"/phone/scripts/qos.sh", limit, packets}},
        {R7X, BRIDGE, {"/phone/scripts/qos.sh", "esw0 0:10 8:2 12:1 28:1"}},
        {R7X, ROUTER, {"/phone/scripts/qos.sh", "eth0 0:10 12:1 28:1"}},
        {M5X, BRIDGE, {}},
        {Q4X, BRIDGE, {}},
        {DECT, BRIDGE, {}},
    }, [](netDeviceObject& device) { device.SetQoS(63); });
    Expect({{D8X, BRIDGE, {"/vantoro/scripts/qos.sh", limit, packets}}},
           [](netDeviceObject& device) { device.SetQoS(64); });
}

TEST_F(DeviceFamilies, Speed_and_duplex_can_be_set_for_both_ports)
{
    const struct { int mode; std::vector<Case> wan, pc; } modes[] = {
        {1, {{D8X, BRIDGE, {"configswitch port 1 setspeed ten_fd"}},
             {M5X, BRIDGE, {"eth0 0:12 8:1", "eth0 0:1 8:4 12:10"}},
             {R7X, BRIDGE, {"esw0 0:1 8:2 12:1 16:10 20:1"}}},
            {{P9X, BRIDGE, {"configswitch port 2 setspeed ten_fd"}}, {R7X, BRIDGE, {}},
             {M5X, BRIDGE, {"eth0 0:12 4:1 8:1", "eth0 0:1 4:1 8:4 12:10"}}}},
        {2, {{P9X, ROUTER, {"configswitch port 1 setspeed hun_fd"}}},
            {{R7X, ROUTER, {"eth1 0:1 8:1 12:1 16:100 20:1"}}}},
        {3, {{P9X, ROUTER, {"configswitch port 1 setspeed ten_hd"}}},
            {{R7X, ROUTER, {"eth1 0:1 8:1 12:1 16:10"}}}},
        {4, {{P9X, ROUTER, {"configswitch port 1 setspeed hun_hd"}}},
            {{M5X, BRIDGE, {"eth0 0:12 4:1 8:4", "eth0 0:1 4:1 8:4 12:100"}}}},
        {5, {{P9X, ROUTER, {"eth0 0:1 12:1 16:1000 20:1"}}, {R7X, ROUTER, {"eth0 0:1"}},
             {M5X, BRIDGE, {"eth0 0:12 8:5", "eth0 0:1 8:4 12:1000"}}},
            {{D8X, BRIDGE, {"esw0 0:1 8:2 12:1 16:1000 20:1"}}}},
        {6, {{D8X, BRIDGE, {"configswitch port 1 setspeed auto"}}, {M5X, BRIDGE, {"eth0 0:12", "eth0 0:1 8:4 12:100"}},
             {Q4X, BRIDGE, {}}, {DECT, BRIDGE, {}}},
            {{D8X, BRIDGE, {"configswitch port 2 setspeed auto"}}, {R7X, ROUTER, {"eth1 0:1 8:1"}}}},
    };
    for (const auto& each : modes) {
        Configure("Ethernet", "WANPortLink", each.mode);
        Configure("Ethernet", "PCPortLink", 0);
        Expect(each.wan, [](netDeviceObject& device) { device.SetPortSpeed(netDeviceObject::PORT_WAN); });
        Configure("Ethernet", "WANPortLink", 0);
        Configure("Ethernet", "PCPortLink", each.mode);
        Expect(each.pc, [](netDeviceObject& device) { device.SetPortSpeed(netDeviceObject::PORT_PC); });
    }
}

TEST_F(DeviceFamilies, The_driver_reports_whether_the_cable_is_connected)
{
    const struct {
        FAMILY family;
        int situation;
        std::map<int, int32_t> in, out;
        const char* asked;
    } cases[] = {
        {M5X,  BRIDGE, {{8, 0}},       {{8, 1}},       "eth0 0:10"},
        {R7X,  BRIDGE, {{24, 1}},      {{24, 0}},      "esw0 0:2 8:2"},
        {R7X,  ROUTER, {{24, 1}},      {{24, 2}},      "eth0 0:2"},
        {DECT, BRIDGE, {{24, 1}},      {{24, 0}},      "eth0 0:2"},
        {D8X,  BRIDGE, {{48, 0x80}},   {{48, 0x8000}}, "esw0 eswitch_config 36:1"},
        {P9X,  BRIDGE, {{48, 0x8080}}, {{48, 0}},      "esw0 eswitch_config 36:1"},
    };
    for (const auto& each : cases) {
        const auto phone = Phone(each.family, each.situation);
        hardware.answer = each.in;
        EXPECT_TRUE(phone->IsWANCableConnected(-1)) << each.family;
        hardware.answer = each.out;
        EXPECT_FALSE(phone->IsWANCableConnected(-1)) << each.family;
        EXPECT_THAT(hardware.Take(), ElementsAre(each.asked, each.asked));
        hardware.failing = "e";
        hardware.answer = each.in;
        EXPECT_FALSE(phone->IsWANCableConnected(-1)) << "no answer";
        hardware.failing = "";
        hardware.Take();
    }
    const auto phone = Phone(Q4X, BRIDGE);
    EXPECT_FALSE(phone->IsWANCableConnected(-1));
    hardware.failing = "eth0 0:3";
    EXPECT_TRUE(phone->IsWANCableConnected(-1)) << "its driver reports a link by an error";
}

TEST_F(DeviceFamilies, In_router_mode_the_VLAN_interface_shows_whether_the_cable_is_connected)
{
    ASSERT_EQ(system("ip link add eth0 type veth peer name other && ip link set eth0 up && ip link set other up &&"
                     "ip link add eth0.100 type veth peer name far && ip link set eth0.100 up"), 0);
    const auto isConnected = [this](auto family, auto situation) {
        return Eventually([=] { return Phone(family, situation)->IsWANCableConnected(-1); });   // reported late
    };
    EXPECT_TRUE(isConnected(D8X, ROUTER));
    EXPECT_FALSE(Phone(D8X, WAN_VLAN)->IsWANCableConnected(-1));
    EXPECT_EQ(system("ip link set far up"), 0);
    EXPECT_TRUE(isConnected(P9X, WAN_VLAN));
    EXPECT_EQ(system("ip link del eth0 && ip link del eth0.100"), 0);
    EXPECT_FALSE(Phone(D8X, ROUTER)->IsWANCableConnected(-1)) << "no such interface";
}
