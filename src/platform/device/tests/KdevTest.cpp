#include "kdev.h"

#include <cerrno>
#include <cstring>
#include <fstream>
#include <thread>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <linux/if_vlan.h>
#include <linux/sockios.h>
#include <net/if.h>
#include <sys/socket.h>
#include "Peer.h"
#include "Recorded.h"
#include "standin.h"

using testing::ElementsAre;

template <class Argument>
static int Ask(int fd, unsigned long request, Argument& argument)
{
    return g_kdev.ioctl(fd, request, reinterpret_cast<uintptr_t>(&argument));
}

TEST(Panel, Reports_the_hardware_version)
{
    standin_set("device", "hwversion", "29.1.2.3");
    for (const char* path : {"/dev/lcd0", "/dev/keypad0"}) {
        const int fd = g_kdev.open(path, O_WRONLY);
        char text[64];
        memset(text, 'x', sizeof text);
        EXPECT_EQ(Ask(fd, 22, text), 0) << path;
        EXPECT_STREQ(text, "29.1.2.3");
        EXPECT_EQ(g_kdev.close(fd), 0);
    }
    const int fd = g_kdev.open("/proc/hwversion", O_RDONLY);
    char text[64];
    EXPECT_EQ(g_kdev.read(fd, text, 5), 5);
    EXPECT_EQ(g_kdev.read(fd, text + 5, sizeof text), 4);
    EXPECT_EQ(g_kdev.read(fd, text, sizeof text), 0);
    EXPECT_EQ(std::string(text, 9), "29.1.2.3\n");
    g_kdev.close(fd);
    standin_set("device", "hwversion", "28.0.0.0");
}

TEST(Panel, Hook_key_is_down_while_the_handset_lies_on_the_phone)
{
    const int fd = g_kdev.open("/dev/keypad0", O_RDWR);
    const struct {
        const char* handset;
        bool onHook;
    } cases[] = {{"up", false}, {"down", true}};
    for (const auto& each : cases) {
        standin_set("device", "handset", each.handset);
        uint8_t keys[256];
        memset(keys, 0xff, sizeof keys);
        EXPECT_EQ(Ask(fd, 0x81004518, keys), 0);
        EXPECT_EQ(keys[89 / 8] >> 89 % 8 & 1, each.onHook) << each.handset;
        EXPECT_EQ(keys[0], 0);
    }
    Recorded();
    EXPECT_EQ(g_kdev.ioctl(fd, 0x400458a0, 1), 0);
    EXPECT_THAT(Recorded(), ElementsAre("amplifier 1"));
    EXPECT_EQ(g_kdev.ioctl(fd, 0x1234, 1), -1);
    EXPECT_EQ(errno, ENOTTY);
    g_kdev.close(fd);
}

TEST(ExpansionPort, Answers_and_records_its_requests)
{
    standin_set("exp0", "kinds", "0 1 5");
    const int fd = g_kdev.open("/dev/exp0", O_RDWR);
    char label[] = "Bob and more";
    char version[8] = "xxxxxxx";
    //                 module, zero, flags, page, row, column, text size, value
    const ExpRequest key = {1, 0, 0x100, 2, 3, 4, 3, 5, {}, label};
    const ExpRequest ask = {1, 0, 0, 0, 0, 0, sizeof version, 0, {}, version};
    const ExpRequest beyond = {3, 0, 0, 0, 0, 0, 0, 0, {}, nullptr};
    const struct {
        uint32_t request;
        ExpRequest given;
        int value;
        const char* record;
    } cases[] = {
        {0x40045A31, key, 3, ""},
        {0x40045A32, key, 1, ""},
        {0x40045A32, beyond, -1, ""},
        {0x80045A10, ask, 0, ""},
        {0x40045A12, key, 5, "exp0 reset 1"},
        {0x40045A26, key, 5, "exp0 page 1 2"},
        {0x40045A16, key, 5, "exp0 lamp 1 3 4 5"},
        {0x40045A18, key, 5, "exp0 label 1 2 3 4 256 5 Bob"},
        {0x40045A20, key, 5, "exp0 icon 1 2 3 4 5"},
        {0x40045A22, key, 5, "exp0 backlight 1 5"},
        {0x40045A24, key, 5, "exp0 contrast 1 5"},
        {0x40045A33, key, 5, "exp0 headset 1 5"},
    };
    Recorded();
    for (const auto& each : cases) {
        ExpRequest request = each.given;
        EXPECT_EQ(Ask(fd, each.request, request), 0) << std::hex << each.request;
        EXPECT_EQ(request.value, each.value) << std::hex << each.request;
        EXPECT_EQ(Recorded(), *each.record ? Lines{each.record} : Lines{}) << std::hex << each.request;
    }
    EXPECT_STREQ(version, "1.0.0.0");
    EXPECT_EQ(g_kdev.ioctl(fd, 0x2E, 4 * 2 + 3), 0);
    EXPECT_THAT(Recorded(), ElementsAre("exp0 page 2 3"));
    g_kdev.close(fd);
    standin_set("exp0", "kinds", "");
}

TEST(ExpansionPort, DISABLED_presses_a_module_key)
{
    standin_exp_event(1, 2, 7, 1);
    standin_exp_event(1, 3, 7, 1);
}

TEST(ExpansionPort, Events_of_any_process_reach_the_reader_until_it_closes)
{
    const int fd = g_kdev.open("/dev/exp0", O_RDWR);
    std::vector<ExpEvent> seen;
    ssize_t last = 0;
    std::thread reader([&] {
        for (ExpEvent event; (last = g_kdev.read(fd, &event, sizeof event)) == sizeof event;) {
            seen.push_back(event);
            if (seen.size() == 2)
                standin_set("exp0", "seen", "2");
        }
    });
    EXPECT_TRUE(Peer("presses_a_module_key").Succeeded());
    for (int i = 0; i < 500 && standin_get("exp0", "seen", "") != "2"; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    g_kdev.close(fd);
    reader.join();
    EXPECT_EQ(last, -1);
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_EQ(seen[0].module * 1000 + seen[0].kind * 100 + seen[0].row * 10 + seen[0].column, 1271);
    EXPECT_EQ(seen[1].kind, 3);
}

TEST(Ethernet, The_eth0_driver_returns_its_answer_in_the_third_word_of_the_request)
{
    const int fd = socket(AF_INET, SOCK_DGRAM, 0);
    const struct {
        const char* device;
        const char* link;
        std::vector<int32_t> block;
        int32_t answer;
        const char* record;
    } cases[] = {
        {"eth0", "1", {10, 0, 7, 0}, 0, "eth eth0 10 0 7 0"},
        {"eth0", "0", {10, 0, 7, 0}, 1, "eth eth0 10 0 7 0"},
        {"eth0", "0", {12, 1, 3, 0}, 0, "eth eth0 12 1 3 0"},
        {"eth0", "1", {14, 0, 1, 0, 1, 100, 5, 0, 0}, 0, "eth eth0 14 0 1 0 1 100 5 0 0"},
        {"esw0", "1", {10, 2, 7, 1, 0, 0, 0, 3, 0, 0, 9}, 7, "eth esw0 10 2 7 1 0 0 0 3 0 0"},
    };
    Recorded();
    for (auto each : cases) {
        standin_set("network", "link", each.link);
        ifreq request = {};
        strcpy(request.ifr_name, each.device);
        request.ifr_data = reinterpret_cast<char*>(each.block.data());
        EXPECT_EQ(Ask(fd, SIOCDEVPRIVATE, request), 0);
        EXPECT_EQ(each.block[2], each.answer) << each.record;
        EXPECT_THAT(Recorded(), ElementsAre(each.record));
    }
    char block[52] = "eswitch_config";
    block[32] = 100;
    block[44] = 4;
    ifreq request = {};
    strcpy(request.ifr_name, "esw0");
    request.ifr_data = block;
    EXPECT_EQ(Ask(fd, SIOCDEVPRIVATE, request), 0);
    EXPECT_THAT(Recorded(), ElementsAre("eth esw0 eswitch_config 100 0 0 4 0"));
    close(fd);
}

TEST(Ethernet, VLAN_requests_reach_the_kernel_only_if_enabled)
{
    const int fd = socket(AF_INET, SOCK_DGRAM, 0);
    vlan_ioctl_args add = {}, priority = {};
    add.cmd = ADD_VLAN_CMD;
    strcpy(add.device1, "none0");
    add.u.VID = 100;
    priority.cmd = SET_VLAN_EGRESS_PRIORITY_CMD;
    strcpy(priority.device1, "none0.100");
    priority.vlan_qos = 5;
    Recorded();
    EXPECT_EQ(Ask(fd, SIOCSIFVLAN, add), 0);
    EXPECT_EQ(Ask(fd, SIOCSIFVLAN, priority), 0);
    EXPECT_THAT(Recorded(), ElementsAre("vlan 0 none0 100", "vlan 3 none0.100 5"));
    standin_set("network", "real", "1");
    EXPECT_EQ(Ask(fd, SIOCSIFVLAN, add), -1);
    standin_set("network", "real", "0");
    close(fd);
}

TEST(ProcFiles, Writes_are_recorded)
{
    Recorded();
    for (const char* path : {"/proc/emac/eth1_down", "/proc/net/firewall_start", "/proc/sys/net/ipv4/ip_forward"}) {
        const int fd = g_kdev.open(path, O_RDWR | O_CREAT);
        EXPECT_GT(fd, 0) << path;
        EXPECT_EQ(g_kdev.write(fd, "1", 1), 1);
        EXPECT_EQ(fsync(fd), 0);
        EXPECT_EQ(g_kdev.close(fd), 0);
    }
    EXPECT_THAT(Recorded(), ElementsAre("proc /proc/emac/eth1_down 1", "proc /proc/net/firewall_start 1",
                                        "proc /proc/sys/net/ipv4/ip_forward 1"));
}

// The test has a network namespace of its own.
TEST(ProcFiles, Kernel_settings_are_changed_only_if_enabled)
{
    const char* path = "/proc/sys/net/ipv4/ip_forward";
    standin_set("network", "real", "1");
    const int fd = g_kdev.open(path, O_WRONLY);
    const ssize_t written = g_kdev.write(fd, "1", 1);
    g_kdev.close(fd);
    standin_set("network", "real", "0");
    if (written < 0)
        GTEST_SKIP() << "/proc/sys is read-only here";
    std::string value;
    std::ifstream(path) >> value;
    EXPECT_EQ(value, "1");
}

TEST(Kdev, Leaves_other_paths_to_the_kernel)
{
    const int fd = g_kdev.open("/tmp/plain", O_RDWR | O_CREAT | O_TRUNC);
    EXPECT_EQ(g_kdev.write(fd, "text", 4), 4);
    EXPECT_EQ(g_kdev.close(fd), 0);
    std::string text;
    std::ifstream("/tmp/plain") >> text;
    EXPECT_EQ(text, "text");
    EXPECT_EQ(g_kdev.open("/dev/exp1", O_RDWR), -1);
    EXPECT_EQ(errno, ENOENT);
    EXPECT_EQ(g_kdev.close(fd), -1);
    EXPECT_EQ(errno, EBADF);
}

TEST(Kdev, Never_opens_descriptor_0)
{
    const int input = dup(0);
    close(0);
    const int device = g_kdev.open("/dev/lcd0", O_RDWR);
    const int file = g_kdev.open("/dev/null", O_RDWR);
    EXPECT_GT(device, 0);
    EXPECT_GT(file, 0);
    char version[64];
    EXPECT_EQ(Ask(device, 22, version), 0);
    g_kdev.close(device);
    g_kdev.close(file);
    dup2(input, 0);
    close(input);
}
