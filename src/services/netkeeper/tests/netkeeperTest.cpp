// The whole program, started as at boot.
#include <arpa/inet.h>
#include <array>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <unistd.h>
#include "Devices/DeviceFamily.h"
#include "Peer.h"
#include "RealPrograms.h"
#include "RunModes.h"
#include "System/SystemNetwork.h"
#include "System/killThread.h"
#include "VirtualCable.h"
#include "etlBase.h"
#include "etlFile.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "machine.h"
#include "messages.h"
#include "standin.h"

namespace {

void Configure(const char* section, const char* key, const char* value)
{
    pathCreateDirectory("/config/system");
    etlSetRegistryString("/config/system/system.ini", section, key, value);
}

}

// Runs the daemon in a second process, without its pauses.
TEST(Peer, DISABLED_keeps_the_network)
{
    const RealPrograms programs;
    g_etlSleep = [](int) {};
    ReadHardwareVersion();
    RunDaemon();
}

TEST(Netkeeper, A_restart_after_a_crash_applies_the_current_settings)
{
    const VirtualCable cable;
    cable.StartDnsmasq("--port=0 --no-ping --interface=srv --dhcp-range=10.9.0.50,10.9.0.50,1h "
                       "--dhcp-leasefile=/tmp/leases");
    Configure("LLDP", "bEnableLLDP", "0");
    Peer daemon("keeps_the_network");
    EXPECT_TRUE(Eventually([] { return GetInterfaceAddress("eth0") == inet_addr("10.9.0.50"); }));
    daemon.Kill();
    cable.Run("ln -s $(command -v sleep) /tmp/openvpn");
    const Process leftVpn({"/tmp/openvpn", "100"});

    Configure("Network", "eWANType", "2");
    Configure("Network", "strWanIP", "10.9.0.7");
    const Peer next("keeps_the_network");
    EXPECT_TRUE(Eventually([] { return GetInterfaceAddress("eth0") == inet_addr("10.9.0.7"); }));
    EXPECT_EQ(WEXITSTATUS(cable.Run("timeout 10 netkeeper")), 1) << "a daemon is already running";
    EXPECT_NE(cable.Run("pidof udhcpc >/dev/null"), 0);
    EXPECT_EQ(cable.Run("grep -q 'kill openvpn 9' /tmp/standin/record"), 0);
    cable.Run("kill $(cat /tmp/dnsmasq.pid); rm /config/system/system.ini");
}

// Simulates hardware without a network device, since setting one up would take long.
TEST(Netkeeper, Runs_commands_of_other_programs_until_the_escape_key)
{
    standin_set("device", "hwversion", "13");
    int console[2];
    ASSERT_EQ(pipe2(console, O_CLOEXEC), 0);
    const int own = dup(STDIN_FILENO);
    dup2(console[0], STDIN_FILENO);
    Process daemon({"netkeeper", "-l", "any=3"});
    dup2(own, STDIN_FILENO);
    ASSERT_TRUE(Eventually([] {
        return msgGetThreadByName("netkeeper") && msgGetThreadByName("netServer") &&
               msgGetThreadByName("taskLocalTime");
    }));
    const char command[] = "echo made > /tmp/made";
    msgPostMsgToThreadEx(msgGetThreadByName("netkeeper"), MSG_SYSTEM_COMMAND, 0, 0, sizeof command, command);
    EXPECT_TRUE(Eventually([] { return pathFileExist("/tmp/made"); }));
    EXPECT_EQ(write(console[1], "x\33", 2), 2);
    EXPECT_TRUE(daemon.Succeeded());
    for (const int file : {console[0], console[1], own})
        close(file);
    standin_set("device", "hwversion", "28.0.0.0");
}

TEST(Netkeeper, An_unknown_DHCP_event_is_only_logged)
{
    EXPECT_TRUE(Process({"netkeeper", "IPV6"}).Succeeded());
}

TEST(DeviceFamily, Follows_the_hardware_version)
{
    const struct { const char* text; int family, layout; } cases[] = {
        {"28.0.0.0", 6, 2}, {"23\n9", 4, 2}, {"9", 6, 2}, {"12", 0, 0}, {"10.1", 2, 1}, {"x", 6, 2}};
    for (const auto& each : cases) {
        standin_set("device", "hwversion", each.text);
        EXPECT_EQ(ReadHardwareVersion(), 0);
        EXPECT_EQ(deviceFamily, each.family) << each.text;
        EXPECT_EQ(configLayout, each.layout) << each.text;
    }
    standin_set("device", "hwversion", "28.0.0.0");
    ReadHardwareVersion();
}

TEST(InitialClock, The_clock_is_never_set_back_at_startup)
{
    static std::vector<time_t> set;
    const auto setClock = g_machine.setClock;
    g_machine.setClock = [](const timeval* now) { set.push_back(now->tv_sec); return 0; };
    pathCreateDirectory("/config/user");
    for (const char* date : {"2014-3-2 10:00:00", "2099-3-2 10:00:00", "2099-3-"}) {
        etlSetRegistryString("/config/user/user.ini", "PhoneSetting", "ntptime", date);
        SetInitSystemTime();
    }
    g_machine.setClock = setClock;
    EXPECT_THAT(set, testing::ElementsAre(4076092800));      // 2099-03-02 00:00 UTC
}

TEST(KillThread, Finds_a_program_by_its_name_or_by_its_first_argument)
{
    static std::vector<pid_t> killed;
    const auto kill = g_machine.kill;
    g_machine.kill = [](pid_t process, int signal) { killed.push_back(process); return ::kill(process, signal); };
    const Process named({"sleep", "100"}), applet({"/servers/usr/bin/busybox", "sleep", "100"});
    const char* const names[] = {"busybox sleep", "netkeeper-test"};

    EXPECT_TRUE(Eventually([&] { killThread(names, 2); return !killed.empty(); }));
    EXPECT_THAT(killed, testing::Each(applet.Pid()));
    killThread(std::array{"sleep"}.data(), 1);
    EXPECT_EQ(killed.back(), named.Pid());
    g_machine.kill = kill;
}
