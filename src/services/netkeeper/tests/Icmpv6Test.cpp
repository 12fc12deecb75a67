#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <net/if.h>
#include <string>
#include "Addresses/Icmpv6.h"
#include "VirtualCable.h"

namespace {

// Receives what is sent to all routers on the cable. The kernel has already verified the checksum.
int OpenRouterSocket(const VirtualCable& cable)
{
    int router = -1;
    cable.OnOtherHost([&] {
        router = socket(AF_INET6, SOCK_RAW, IPPROTO_ICMPV6);
        ipv6_mreq group{};
        inet_pton(AF_INET6, "ff02::2", &group.ipv6mr_multiaddr);
        group.ipv6mr_interface = if_nametoindex("srv");
        const timeval limit{3, 0};
        EXPECT_EQ(setsockopt(router, IPPROTO_IPV6, IPV6_JOIN_GROUP, &group, sizeof group), 0);
        EXPECT_EQ(setsockopt(router, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit), 0);
    });
    return router;
}
}

TEST(Icmpv6, A_router_solicitation_contains_the_MAC_address_of_the_phone)
{
    const VirtualCable cable;
    const int router = OpenRouterSocket(cable);
    VirtualCable::Run(
        "timeout 10 sh -c 'until ip -6 addr show dev eth0 -tentative | grep -q fe80; do sleep .05; done'");
    const uint8_t mac[] = {2, 4, 6, 8, 10, 12};
    SendRouterSolicitation("fe80::77", mac, "eth0");

    const std::string solicitation("\x85\0\0\0\0\0\0\0\1\1\2\4\6\x8\xa\xc", 16);
    std::string received;
    char message[100];
    for (ssize_t size; received != solicitation && (size = recv(router, message, sizeof message, 0)) > 0;) {
        received.assign(message, size);
        received.replace(2, 2, 2, '\0'); // the checksum
    }
    EXPECT_EQ(received, solicitation) << "the kernel's own solicitations have another MAC";
    close(router);
}

TEST(Icmpv6, Only_a_neighbour_advertisement_for_the_address_is_recognised)
{
    in6_addr address;
    inet_pton(AF_INET6, "2001:db8::1:2:3", &address);
    const std::string target(reinterpret_cast<const char*>(&address), sizeof address);
    const std::string advertisement = "\x88" + std::string(7, '\0') + target;
    const auto counts = [&](const std::string& message) {
        return IsAdvertisementOf(address, reinterpret_cast<const uint8_t*>(message.data()), message.size());
    };
    EXPECT_TRUE(counts(advertisement));
    EXPECT_TRUE(counts(advertisement + "options"));
    EXPECT_FALSE(counts(advertisement.substr(0, 23)));
    EXPECT_FALSE(counts("\x87" + advertisement.substr(1)));
    EXPECT_FALSE(counts(advertisement.substr(0, 23) + "\4"));
}
