/*
 * Checks the network, address and hardware functions of the device library. The network getters
 * read a record in named shared memory that the fixture resets before each of its tests, and the
 * tests fill in single fields to see which ones a getter depends on. Clock changes are caught by
 * replacing a function in g_machine, questions to netkeeper by a thread with the name that the
 * library addresses, and hardware requests by a log of what was asked.
 */
#include "DeviceLib.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include "Peer.h"
#include "Recorded.h"
#include "etlLock.h"
#include "etlMessage.h"
#include "machine.h"
#include "messages.h"
#include "networkInfo.h"
#include "standin.h"

using testing::ElementsAre;

static uint32_t Address(const char* text)
{
    in_addr address = {};
    inet_pton(AF_INET, text, &address);
    return address.s_addr;
}

// The text is filled in beforehand, so a failing getter also has to show that it left its argument
// alone: "unknown, as given".
static std::string TextOf(bool (*getter)(EtlText&))
{
    EtlText text = "as given";
    return getter(text) ? std::string(text) : "unknown, " + std::string(text);
}

// The record that netkeeper shares. TearDown sets it to what the phone reports without netkeeper.
static NetworkInfo& Shared()
{
    // Looked up by name on each call, so the tests and the library reach the same memory.
    return *static_cast<NetworkInfo*>(chNamedObjectManager::GetNamedObject("networkInfo", sizeof(NetworkInfo)));
}

class Network : public testing::Test {
protected:
    void SetUp() override
    {
        Shared() = {};
        // For the IPv4 fields all bits set means unknown; the other fields are unknown when zero.
        Shared().ipv4Address = Shared().netmask = Shared().gateway = Shared().dns1 = Shared().dns2 = 0xffffffff;
    }
    void TearDown() override
    {
        // Clears what the test has set before the defaults go in, because tests outside this
        // fixture read the same record.
        SetUp();
        Shared().link = 1;
        Shared().ipv4State = 2;
        Shared().ipv4Address = Address("127.0.0.1");
    }
};

TEST(NetworkDefaults, Without_netkeeper_this_machine_has_a_working_network)
{
    EXPECT_EQ(netIsNetworkReady(), 1);
    EXPECT_EQ(netIsCableConnected(), 1);
    EXPECT_EQ(netGetNetworkSta(), 2);
    EXPECT_EQ(netIsIPConflictting() + netGetIPv6Status() + netGetNetworkMode() + netGetNetworkType() + netGetIPv6Type(),
              0);
    EXPECT_EQ(TextOf(netGetWanIP), "127.0.0.1");            // no interface leads outward in a test
    EXPECT_EQ(TextOf(netGetWanNetmaskIPv4), "255.0.0.0");
    EXPECT_EQ(TextOf(netGetWanGatewayIPv4), "unknown, as given");
}

// Disabled, so an ordinary run skips it: it can pass only while the record holds this address. The
// next test asks for it by name through Peer once the address is stored.
TEST(NetworkDefaults, DISABLED_reads_the_WAN_address) { EXPECT_EQ(TextOf(netGetWanIP), "192.168.1.7"); }

TEST_F(Network, Reports_the_addresses_that_netkeeper_shares)
{
    NetworkInfo& info = Shared();
    for (auto getter :
         {netGetWanIP, netGetLocalIPv4, netGetWanNetmaskIPv4, netGetWanGatewayIPv4, netGetWanPrimaryDNSIPv4,
          netGetWanSecondaryDNSIPv4, netGetLocalIPv6, netGetWanNetmaskIPv6, netGetWanPrefixIPv6, netGetWanGatewayIPv6,
          netGetWanPrimaryDNSIPv6, netGetWanSecondaryDNSIPv6, netGetLanIP})
        EXPECT_EQ(TextOf(getter), "unknown, as given");
    EXPECT_EQ(netIsNetworkReady(), 0);

    // IPv4 addresses are stored in network byte order, as inet_pton writes them.
    info.ipv4Address = Address("192.168.1.7");
    info.netmask = Address("255.255.255.0");
    info.gateway = Address("192.168.1.1");
    info.dns1 = Address("10.0.0.1");
    info.dns2 = Address("10.0.0.2");
    info.ipv6Prefix = 64;
    inet_pton(AF_INET6, "2001:db8::7", info.ipv6Address);
    inet_pton(AF_INET6, "2001:db8::1", info.ipv6Gateway);
    inet_pton(AF_INET6, "2001:db8::2", info.ipv6Dns1);
    inet_pton(AF_INET6, "2001:db8::3", info.ipv6Dns2);
    const struct {
        bool (*getter)(EtlText&);
        const char* text;
    } known[] = {
        {netGetLocalIPv4, "192.168.1.7"}, {netGetWanNetmaskIPv4, "255.255.255.0"},
        {netGetWanGatewayIPv4, "192.168.1.1"}, {netGetWanPrimaryDNSIPv4, "10.0.0.1"},
        {netGetWanSecondaryDNSIPv4, "10.0.0.2"}, {netGetLocalIPv6, "2001:db8::7"},
        {netGetWanPrefixIPv6, "64"}, {netGetWanGatewayIPv6, "2001:db8::1"}, {netGetWanPrimaryDNSIPv6, "2001:db8::2"},
        {netGetWanSecondaryDNSIPv6, "2001:db8::3"}, {netGetWanIP, "unknown, as given"},
    };
    for (const auto& each : known)
        EXPECT_EQ(TextOf(each.getter), each.text);

    // State 2 makes a family usable. IPv6 alone provides the WAN address, and IPv4 takes
    // precedence as soon as it is ready too.
    info.ipv6State = 2;
    EXPECT_EQ(netIsNetworkReady(), 1);
    EXPECT_EQ(TextOf(netGetWanIP), "2001:db8::7");
    info.ipv4State = 2;
    EXPECT_EQ(TextOf(netGetWanIP), "192.168.1.7");
    EXPECT_TRUE(Peer("reads_the_WAN_address").Succeeded());
}

TEST_F(Network, MAC_is_written_with_and_without_separator)
{
    EXPECT_EQ(std::string(netGetMACText(':')), "");         // neither netkeeper nor an interface eth0
    const uint8_t mac[] = {2, 0x4e, 0x11, 0xab, 0xcd, 0xef};
    std::copy(std::begin(mac), std::end(mac), Shared().mac);
    EXPECT_EQ(std::string(netGetMACText(':')), "02:4E:11:AB:CD:EF");
    EXPECT_EQ(std::string(netGetMACText(0)), "024E11ABCDEF");
}

TEST_F(Network, Local_time_uses_the_time_offsets_from_netkeeper)
{
    // Both offsets are added: 7 h + 1 h = 8 h. The tolerance covers a second that passes between
    // the two readings of the clock.
    Shared().timeOffsetA = 3600 * 7;
    Shared().timeOffsetB = 3600;
    EXPECT_NEAR(netGetLocalTime(), time(nullptr) + 8 * 3600, 2);

    // Static, because a lambda without captures can still use it, and only such a lambda converts
    // to a function pointer.
    static time_t s_tSet;
    const Machine before = g_machine;
    g_machine.setClock = [](const timeval* now) { s_tSet = now->tv_sec; return 0; };
    // Local time goes in and UTC comes out: 08:00:01 less the 8 hours is 00:00:01.
    EXPECT_EQ(netSetLocalTime(2024, 2, 29, 8, 0, 1), 0);
    EXPECT_EQ(s_tSet, 1709164801);                          // 2024-02-29 00:00:01 UTC
    // The year may also count from 1900 and the month from 0, as in struct tm: 124 and 1 are
    // February 2024. The other second proves that the clock was set again.
    EXPECT_EQ(netSetLocalTime(124, 1, 29, 8, 0, 2), 0);
    EXPECT_EQ(s_tSet, 1709164802);
    g_machine.setClock = [](const timeval*) { return -1; };
    EXPECT_EQ(netSetLocalTime(2024, 2, 29, 8, 0, 1), -1);
    g_machine = before;
}

TEST_F(Network, Asks_netkeeper_whether_another_host_uses_an_address)
{
    Shared().ipv4Address = Address("192.168.1.7");
    EXPECT_EQ(netIsIPUsed("192.168.1.8"), 0);               // nobody answers
    chThreadLocal* netServer = msgLaunchCallbackWorkThread("netServer", [](msgObject& msg) {
        // Returning 0 leaves other messages to the default handling.
        if (msg.id != MSG_CHECK_IP_USED)
            return 0;
        msg.ReplyMessage(msg.wParam != Address("192.168.1.9") && msg.lParam == 500);
        return 1;
    });
    EXPECT_EQ(netIsIPUsed("192.168.1.8"), 1);
    EXPECT_EQ(netIsIPUsed("192.168.1.9"), 0);
    // The thread would say yes to the phone's own address and to a text that is no address, so
    // these zeros are decided without its answer.
    EXPECT_EQ(netIsIPUsed("192.168.1.7"), 0);
    EXPECT_EQ(netIsIPUsed("Bob"), 0);
    // Without this the thread would go on answering in later tests.
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(netServer);
}

TEST(IPAddressText, Distinguishes_IP_addresses_from_phone_numbers)
{
    for (const char* text : {"192.168.1.5", "192.168.1.5:5060", "224.5.6.20:65535", "0.0.0.0"})
        EXPECT_TRUE(netIsValidIP(text)) << text;
    // The cast gives the list a single element type, which null and string literals alone don't
    // allow. A colon needs a port up to 65535 after it, and "200" is a number to dial.
    for (const char* text : {(const char*)nullptr, "", "200", "1.2.3", "192.168.1.5:", "192.168.1.5:65536",
                             "192.168.1.5:5a", "1.2.3.256"})
        EXPECT_FALSE(netIsValidIP(text)) << (text ? text : "null");
    EXPECT_TRUE(netIsValidIPV6("fe80::1"));
    for (const char* text : {(const char*)nullptr, "", "[fe80::1]", "1.2.3.4"})
        EXPECT_FALSE(netIsValidIPV6(text)) << (text ? text : "null");
}

TEST(Hardware, Reports_the_hardware_version_and_records_all_other_requests)
{
    // Kept across the change to show that a later call doesn't overwrite text returned earlier.
    const char* before = str_dev_get_hardware_version();
    standin_set("device", "hwversion", "28.1.0.0");
    EXPECT_STREQ(str_dev_get_hardware_version(), "28.1.0.0");
    EXPECT_STREQ(before, "28.0.0.0");
    standin_set("device", "hwversion", "28.0.0.0");

    Recorded();
    EXPECT_EQ(dev_set_led_status(0x1f), 0);
    EXPECT_EQ(dev_set_backlight_level(70), 0);
    // Only a changed interval is recorded, so the second 3 leaves no entry. Closing records 0,
    // which makes the following 5 a change again.
    for (int interval : {3, 3, 5})
        EXPECT_EQ(feed_watch_dog(interval), 0);
    EXPECT_EQ(close_watch_dog(), 0);
    EXPECT_EQ(feed_watch_dog(5), 0);
    EXPECT_EQ(userenv_set("recovery", "1"), 0);
    EXPECT_THAT(Recorded(), ElementsAre("led 0x1f", "backlight 70", "watchdog 3", "watchdog 5", "watchdog 0",
                                        "watchdog 5", "bootenv recovery 1"));
}
