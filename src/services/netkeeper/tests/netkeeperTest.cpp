// The whole program, started as at boot.
#include <arpa/inet.h>
#include <array>
#include <csignal>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include "DeviceFamily.h"
#include "RunModes.h"
#include "SystemNetwork.h"
#include "VirtualCable.h"
#include "etlFile.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "killThread.h"
#include "machine.h"
#include "messages.h"
#include "standin.h"

namespace {

template <class Condition>
bool Becomes(Condition condition)
{
    for (int i = 0; i < 3000 && !condition(); ++i)
        usleep(10000);
    return condition();
}

// Without the long wait for LLDP.
pid_t Start(std::vector<const char*> words, int input = STDIN_FILENO)
{
    pathCreateDirectory("/config/system");
    etlSetRegistryInt("/config/system/system.ini", "LLDP", "bEnableLLDP", 0);
    words.push_back(nullptr);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, input, STDIN_FILENO);
    pid_t process = -1;
    EXPECT_EQ(posix_spawnp(&process, words[0], &files, nullptr, const_cast<char**>(words.data()), environ), 0);
    posix_spawn_file_actions_destroy(&files);
    return process;
}

int ExitStatus(pid_t process)
{
    int status = -1;
    waitpid(process, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}

bool Runs()
{
    return Becomes([] {
        return msgGetThreadByName("netkeeper") && msgGetThreadByName("netServer") && msgGetThreadByName("taskLocalTime");
    });
}

}

TEST(Netkeeper, Killed_with_a_lease_it_comes_back_to_what_is_configured_now)
{
    const VirtualCable cable;
    cable.StartDnsmasq("--port=0 --no-ping --interface=srv --dhcp-range=10.9.0.50,10.9.0.50,1h "
                       "--dhcp-leasefile=/tmp/leases");
    cable.Run("mkdir /tmp/sbin; ln -s /servers/usr/bin/busybox /tmp/sbin/udhcpc;"
              "mount -t overlay overlay -o lowerdir=/tmp/sbin:/usr/sbin /usr/sbin");
    standin_set("network", "real", "1");
    pid_t daemon = Start({"netkeeper"});
    EXPECT_TRUE(Becomes([] { return GetInterfaceAddress("eth0") == inet_addr("10.9.0.50"); }));
    kill(daemon, SIGKILL);
    EXPECT_EQ(ExitStatus(daemon), -SIGKILL);

    etlSetRegistryInt("/config/system/system.ini", "Network", "eWANType", WAN_STATIC);
    etlSetRegistryString("/config/system/system.ini", "Network", "strWanIP", "10.9.0.7");
    daemon = Start({"netkeeper"});
    EXPECT_TRUE(Becomes([] { return GetInterfaceAddress("eth0") == inet_addr("10.9.0.7"); }));
    EXPECT_NE(cable.Run("pidof udhcpc >/dev/null"), 0);

    kill(daemon, SIGKILL);
    ExitStatus(daemon);
    cable.Run("kill $(cat /tmp/dnsmasq.pid); umount /usr/sbin; rm /config/system/system.ini");
    standin_set("network", "real", "0");
}

TEST(Netkeeper, Runs_commands_of_other_programs_until_the_escape_key)
{
    int console[2];
    ASSERT_EQ(pipe2(console, O_CLOEXEC), 0);
    const pid_t daemon = Start({"netkeeper", "-l", "any=3"}, console[0]);
    ASSERT_TRUE(Runs());
    const char command[] = "echo made > /tmp/made";
    msgPostMsgToThreadEx(msgGetThreadByName("netkeeper"), MSG_SYSTEM_COMMAND, 0, 0, sizeof command, command);
    EXPECT_TRUE(Becomes([] { return pathFileExist("/tmp/made"); }));
    EXPECT_EQ(write(console[1], "x\33", 2), 2);
    EXPECT_EQ(ExitStatus(daemon), 0);
    close(console[0]);
    close(console[1]);
}

TEST(Netkeeper, An_unknown_DHCP_event_is_only_logged)
{
    EXPECT_EQ(ExitStatus(Start({"netkeeper", "IPV6"})), 0);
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

TEST(InitialClock, Is_set_only_forward)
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
    const pid_t named = Start({"sleep", "100"});
    const pid_t applet = Start({"/servers/usr/bin/busybox", "sleep", "100"});
    const char* const names[] = {"busybox sleep", "netkeeper-test"};

    Becomes([&] { killThread(names, 2); return !killed.empty(); });
    EXPECT_THAT(killed, testing::Each(applet));
    killThread(std::array{"sleep"}.data(), 1);
    EXPECT_EQ(killed.back(), named);
    g_machine.kill = kill;
    EXPECT_EQ(ExitStatus(named), -SIGKILL);
    EXPECT_EQ(ExitStatus(applet), -SIGKILL);
}
