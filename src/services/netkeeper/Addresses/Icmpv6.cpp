#include "Icmpv6.h"
#include <arpa/inet.h>
#include <netinet/icmp6.h>
#include <netinet/ip6.h>
#include <algorithm>
#include <cstdio>
#include <cstring>
#include "etlBase.h"
#include "etlSocket.h"

namespace {

constexpr int kWait = 1000;           // ms until an unanswered request is repeated
constexpr unsigned kProbeTime = 2500; // ms, after which no further wait begins

struct RouterSolicitation {
    ip6_hdr header;
    nd_router_solicit message;
    nd_opt_hdr option;
    uint8_t mac[6];
};
struct NeighbourSolicitation {
    ip6_hdr header;
    nd_neighbor_solicit message;
};
static_assert(sizeof(RouterSolicitation) == 56 && sizeof(NeighbourSolicitation) == 64);

uint32_t SumWords(const void* data, size_t size)
{
    const auto* bytes = static_cast<const uint8_t*>(data);
    uint32_t sum = 0;
    for (size_t i = 0; i < size; ++i)
        sum += i % 2 ? bytes[i] : bytes[i] << 8;
    return sum;
}

// Fills the IPv6 header and the checksum of what follows it.
template <class Packet>
void Complete(Packet& packet, icmp6_hdr& message, const in6_addr& source, const in6_addr& destination)
{
    constexpr uint16_t size = sizeof(Packet) - sizeof(ip6_hdr);
    packet.header.ip6_flow = htonl(6u << 28);
    packet.header.ip6_plen = htons(size);
    packet.header.ip6_nxt = IPPROTO_ICMPV6;
    packet.header.ip6_hlim = 255;
    packet.header.ip6_src = source;
    packet.header.ip6_dst = destination;

    uint32_t sum = SumWords(&source, sizeof source) + SumWords(&destination, sizeof destination) + size +
                   IPPROTO_ICMPV6 + SumWords(&packet.message, size);
    sum = (sum & 0xffff) + (sum >> 16);
    sum += sum >> 16;
    message.icmp6_cksum = htons(static_cast<uint16_t>(~sum));
}

// Binds the socket to the interface: through another one, multicasts would reach nobody who can answer.
bool OpenSocket(chSocket& socket, int protocol, const std::string& interfaceName)
{
    if (!socket.CreateSocket(AF_INET6, SOCK_RAW, protocol)) {
        perror("socket ");
        return false;
    }
    if (setsockopt(socket, SOL_SOCKET, SO_BINDTODEVICE, interfaceName.data(), interfaceName.size()) == 0)
        return true;
    perror("create socket.");
    return false;
}

template <class Packet>
bool Send(int socket, const Packet& packet)
{
    sockaddr_in6 target{};
    target.sin6_family = AF_INET6;
    target.sin6_addr = packet.header.ip6_dst;
    return sendto(socket, &packet, sizeof packet, 0, reinterpret_cast<const sockaddr*>(&target), sizeof target) ==
           sizeof packet;
}

in6_addr SolicitedNodeGroup(const in6_addr& address)
{
    in6_addr group;
    inet_pton(AF_INET6, "ff02::1:ff00:0", &group);
    std::copy_n(address.s6_addr + 13, 3, group.s6_addr + 13);
    return group;
}

void SendSolicitation(int socket, const NeighbourSolicitation& solicitation)
{
    if (!Send(socket, solicitation))
        perror("send icmpv6 ns packet failed");
}

// 0 when another node has the address, else -1.
int ProbeIPv6DuplicateAddress(int sender, const NeighbourSolicitation& solicitation, const std::string& interfaceName)
{
    chSocket receiver;
    if (!OpenSocket(receiver, IPPROTO_ICMPV6, interfaceName))
        return -1;
    const int bufferSize = 61440;
    setsockopt(receiver, SOL_SOCKET, SO_RCVBUF, &bufferSize, sizeof bufferSize);

    puts("[ acd ] sending icmpv6 ns packet ....");
    SendSolicitation(sender, solicitation);
    puts("[ acd ] try to receive icmpv6 na packet");
    const unsigned start = etlGetTickCount();
    do {
        uint8_t message[4096];
        const int size = receiver.SelectAndReceive(message, sizeof message, kWait);
        if (size < 0)
            perror("recvfrom error");
        if (size == 0) {
            puts("[ acd ] recv icmpv6 na packet Timeout and try again");
            SendSolicitation(sender, solicitation);
        }
        if (size > 0 && IsAdvertisementOf(solicitation.message.nd_ns_target, message, size))
            return 0;
    } while (etlGetTickCount() - start < kProbeTime);
    puts("[ acd ]recv icmpv6 na packet Timeout");
    return -1;
}
}

bool IsAdvertisementOf(const in6_addr& address, const uint8_t* message, size_t size)
{
    constexpr size_t target = offsetof(nd_neighbor_advert, nd_na_target);
    return size >= sizeof(nd_neighbor_advert) && message[0] == ND_NEIGHBOR_ADVERT &&
           memcmp(message + target, &address, sizeof address) == 0;
}

void SendRouterSolicitation(const char* source, const uint8_t* mac, const std::string& interfaceName)
{
    in6_addr from = in6addr_any, allRouters;
    if (inet_pton(AF_INET6, source, &from) != 1)
        fputs("pton   error\n", stderr);
    inet_pton(AF_INET6, "ff02::2", &allRouters);

    RouterSolicitation packet{};
    packet.message.nd_rs_type = ND_ROUTER_SOLICIT;
    packet.option.nd_opt_type = ND_OPT_SOURCE_LINKADDR;
    packet.option.nd_opt_len = 1;
    std::copy_n(mac, sizeof packet.mac, packet.mac);
    Complete(packet, packet.message.nd_rs_hdr, from, allRouters);

    chSocket socket;
    if (OpenSocket(socket, IPPROTO_RAW, interfaceName) && !Send(socket, packet))
        perror("send icmpv6 rs packet failed");
}

int IsIPv6AddressDuplicated(const char* address, const std::string& interfaceName)
{
    NeighbourSolicitation solicitation{};
    in6_addr& target = solicitation.message.nd_ns_target;
    chSocket socket;
    if (!address || inet_pton(AF_INET6, address, &target) != 1 || !OpenSocket(socket, IPPROTO_RAW, interfaceName))
        return 0;
    solicitation.message.nd_ns_type = ND_NEIGHBOR_SOLICIT;
    Complete(solicitation, solicitation.message.nd_ns_hdr, in6addr_any, SolicitedNodeGroup(target));
    if (ProbeIPv6DuplicateAddress(socket, solicitation, interfaceName) != 0)
        return 0;
    printf("[ acd ] %s duplicate address detected !\n", address);
    return 1;
}
