// A real second host on the cable takes the phone's address, asks which phones there are, or sends rubbish.
#include <arpa/inet.h>
#include <cstring>
#include <gmock/gmock.h>
#include <net/if.h>
#include <netpacket/packet.h>
#include <sys/socket.h>
#include "Addresses/DiscoveryReply.h"
#include "Broadcasts.h"
#include "FakeDevice.h"
#include "NewPhone.h"
#include "VirtualCable.h"
#include "machine.h"
#include "messages.h"
#include "netServerObject.h"

namespace {

// The phone's side: thread "netServer", address 10.9.0.5 in use on "eth0".
class AddressConflict : public NewPhone {
protected:
    AddressConflict()
    {
        g_etlSleep = [](int) {};
        VirtualCable::Run("ip addr add 10.9.0.5/24 dev eth0");
        uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(&server);
        for (int i = 0; i < 2; ++i)      // first the thread starts, then it sets up the network
            msgSendMsgToThread(server.GetTaskId(), MSG_CHECK_NETWORK_COMPLETE, 0, 0);
        info->ipv4Address = inet_addr("10.9.0.5");
        info->ipv4State = ADDRESS_IN_USE;
        msgSendMsgToThread(server.GetTaskId(), MSG_NETWORK_CHANGED, 0, 0);
    }
    ~AddressConflict() override
    {
        uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(&server);
        info->ipv4State = ADDRESS_INITIAL;
    }

    std::string MacOfOtherHost() const
    {
        MacAddress mac{};
        cable.OnOtherHost([&] { GetInterfaceMAC(mac, "srv"); });
        return FormatMAC(mac.data());
    }

    VirtualCable cable;
    Broadcasts broadcasts;
    NetworkInfo* const info = OpenNetworkInfo();
    netServerObject server{FakeDevice::Create};
};

// Sends a frame from the other host and returns the answer.
std::string Ask(const VirtualCable& cable, const std::string& frame)
{
    char answer[200] = {};
    ssize_t size = 0;
    cable.OnOtherHost([&] {
        const int link = socket(AF_PACKET, SOCK_DGRAM, htons(ETH_P_ARP));
        const timeval limit{2, 0};
        setsockopt(link, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
        EXPECT_EQ(SendArpFrame(link, "srv", kEveryone, frame.data(), frame.size()), 0);
        size = recv(link, answer, sizeof answer, 0);
        close(link);
    });
    return std::string(answer, std::max<ssize_t>(size, 0));
}

void Send(const VirtualCable& cable, const std::string& frame)
{
    cable.OnOtherHost([&] {
        const int link = socket(AF_PACKET, SOCK_DGRAM, htons(ETH_P_ARP));
        SendArpFrame(link, "srv", kEveryone, frame.data(), frame.size());
        close(link);
    });
}

std::string RequestFrame(int operation, const char* sender)
{
    ether_arp arp{};
    arp.arp_hrd = htons(ARPHRD_ETHER);
    arp.arp_pro = htons(ETH_P_IP);
    arp.arp_hln = 6;
    arp.arp_pln = 4;
    arp.arp_op = htons(static_cast<uint16_t>(operation));
    memcpy(arp.arp_sha, "\2\0\0\0\0\7", 6);
    const in_addr_t address = inet_addr(sender);
    memcpy(arp.arp_spa, &address, 4);
    return std::string(reinterpret_cast<char*>(&arp), sizeof arp);
}

}

TEST_F(AddressConflict, A_conflict_is_reported_until_the_other_host_is_gone)
{
    cable.RunOnOtherHost("ip addr add 10.9.0.5/32 dev srv; busybox arping -U -c 1 -I srv 10.9.0.5 >/dev/null");
    const auto taken = Broadcasts::WaitFor(MSG_IP_CONFLICT);
    ASSERT_TRUE(taken);
    EXPECT_EQ(taken->wParam, 1);
    EXPECT_EQ(taken->lParam, 1);
    EXPECT_EQ(taken->text, MacOfOtherHost());

    // The other host is silent now, but still there.
    EXPECT_FALSE(Broadcasts::WaitFor(MSG_IP_CONFLICT, 3000));
    cable.RunOnOtherHost("ip addr del 10.9.0.5/32 dev srv");
    const auto over = Broadcasts::WaitFor(MSG_IP_CONFLICT);
    ASSERT_TRUE(over);
    EXPECT_EQ(over->wParam, 0);
    EXPECT_EQ(info->ipv4Conflict, 0);
}

TEST_F(AddressConflict, ARP_frames_are_watched_again_once_the_phone_has_a_new_address)
{
    Send(cable, RequestFrame(1, "10.9.0.5"));
    ASSERT_TRUE(Broadcasts::WaitFor(MSG_IP_CONFLICT));
    msgSendMsgToThread(server.GetTaskId(), MSG_CHECK_NETWORK_COMPLETE, 0, 0);
    info->ipv4Conflict = 0;      // as cleared by the service for static addresses
    info->ipv4Address = inet_addr("10.9.0.6");
    msgSendMsgToThread(server.GetTaskId(), MSG_NETWORK_CHANGED, 0, 0);
    for (int i = 0; i < 5; ++i)
        Send(cable, RequestFrame(1, "10.9.0.1"));
    EXPECT_EQ(Ask(cable, RequestFrame(3, "10.9.0.1") + "FW").size(), 110u);
}

TEST_F(AddressConflict, Other_programs_can_ask_whether_an_address_is_free)
{
    EXPECT_EQ(msgSendMsgToThread(server.GetTaskId(), MSG_CHECK_IP_USED, inet_addr("10.9.0.1"), 0), 1);
    EXPECT_EQ(msgSendMsgToThread(server.GetTaskId(), MSG_CHECK_IP_USED, inet_addr("10.9.0.77"), 100), 0);
}

TEST_F(AddressConflict, A_management_tool_can_query_the_versions)
{
    const std::string answer = Ask(cable, RequestFrame(3, "10.9.0.1") + "FW");
    ASSERT_EQ(answer.size(), 110u);
    EXPECT_EQ(answer[7], 4);
    EXPECT_STREQ(answer.c_str() + 28, GetFirmwareVersionText().c_str());
    EXPECT_EQ(answer.substr(46, 3), "HW_");
    EXPECT_EQ(answer.compare(14, 4, reinterpret_cast<const char*>(&info->ipv4Address), 4), 0);
}

TEST_F(AddressConflict, Malformed_and_unrelated_ARP_frames_cause_no_conflict)
{
    for (const std::string& frame : {std::string(1, '\0'), std::string(27, '\xff'), std::string(1400, '\xff'),
                                     RequestFrame(3, "10.9.0.1"), RequestFrame(2, "10.9.0.6"),
                                     RequestFrame(99, "0.0.0.0")})
        Send(cable, frame);
    EXPECT_FALSE(Broadcasts::WaitFor(MSG_IP_CONFLICT, 300));
    EXPECT_EQ(info->ipv4Conflict, 0);
}
