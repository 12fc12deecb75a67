#include "ArpLink.h"
#include <linux/filter.h>
#include <netpacket/packet.h>
#include <cerrno>
#include <cstddef>
#include <cstring>
#include <iterator>
#include "netkeeperLog.h"

namespace {

constexpr int kDiscoveryRequest = 3;

sockaddr_ll LinkAddress(const std::string& interfaceName, const MacAddress& mac)
{
    sockaddr_ll address{};
    address.sll_family = AF_PACKET;
    address.sll_protocol = htons(ETH_P_ARP);
    address.sll_ifindex = GetInterfaceIndex(interfaceName);
    address.sll_pkttype = PACKET_BROADCAST;
    address.sll_halen = static_cast<unsigned char>(mac.size());
    memcpy(address.sll_addr, mac.data(), mac.size());
    return address;
}

}

bool ArpFrame::IsClaimOf(uint32_t address, const uint8_t* ownMac) const
{
    return memcmp(arp.arp_spa, &address, sizeof address) == 0 && memcmp(arp.arp_sha, ownMac, sizeof arp.arp_sha) != 0;
}

std::optional<ArpFrame> ReadArpFrame(const void* data, size_t size)
{
    ArpFrame frame{};
    if (size < sizeof frame.arp)
        return std::nullopt;
    memcpy(&frame.arp, data, sizeof frame.arp);
    const auto* more = static_cast<const char*>(data) + sizeof frame.arp;
    frame.isDiscovery =
        frame.arp.arp_op == htons(kDiscoveryRequest) && size >= sizeof frame.arp + 2 && memcmp(more, "FW", 2) == 0;
    return frame;
}

bool CArpLink::Bind(const std::string& interfaceName)
{
    const sockaddr_ll address = LinkAddress(interfaceName, {});
    return bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
}

// Lets the kernel drop frames that do not concern the phone: on a large network they would wake it all the time.
void CArpLink::ListenFor(uint32_t address)
{
    sock_filter steps[] = {
        BPF_STMT(BPF_LD | BPF_H | BPF_ABS, offsetof(ether_arp, arp_op)),
        BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, kDiscoveryRequest, 2, 0),
        BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(ether_arp, arp_spa)),
        BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, ntohl(address), 0, 1),
        BPF_STMT(BPF_RET | BPF_K, UINT32_MAX),
        BPF_STMT(BPF_RET | BPF_K, 0),
    };
    const sock_fprog filter{static_cast<unsigned short>(std::size(steps)), steps};
    if (setsockopt(m_socket, SOL_SOCKET, SO_ATTACH_FILTER, &filter, sizeof filter) != 0)
        NKPR_WARNING("cannot filter ARP frames: %s\n", strerror(errno));
}

int CArpLink::Receive(std::optional<ArpFrame>& frame, int milliseconds)
{
    uint8_t buffer[4096];
    const int size = m_socket.SelectAndReceive(buffer, sizeof buffer, milliseconds);
    frame = size > 0 ? ReadArpFrame(buffer, size) : std::nullopt;
    return size;
}

void CArpLink::DropWaiting()
{
    std::optional<ArpFrame> frame;
    while (Receive(frame, 0) > 0) {
    }
}

int SendArpFrame(int socket, const std::string& interfaceName, const MacAddress& destination, const void* frame,
                 size_t size)
{
    const sockaddr_ll address = LinkAddress(interfaceName, destination);
    return sendto(socket, frame, size, 0, reinterpret_cast<const sockaddr*>(&address), sizeof address) < 0 ? errno : 0;
}
