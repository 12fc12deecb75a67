// ARP on the phone's cable: frames without their Ethernet header.
#pragma once
#include <arpa/inet.h>
#include <netinet/if_ether.h>
#include <optional>
#include <string>
#include "System/SystemNetwork.h"
#include "etlSocket.h"

struct ArpFrame {
    ether_arp arp;
    bool isDiscovery;      // a management tool asks which phones there are

    bool IsReply() const { return arp.arp_op == htons(ARPOP_REPLY); }
    bool IsClaimOf(uint32_t address, const uint8_t* ownMac) const;      // another host says that the address is its own
};
std::optional<ArpFrame> ReadArpFrame(const void* data, size_t size);

class CArpLink {
public:
    bool Open() { return m_socket.CreateSocket(AF_PACKET, SOCK_DGRAM, 0); }
    void Close() { m_socket.DestroySocket(); }
    int Socket() const { return m_socket; }

    bool Bind(const std::string& interfaceName);      // from now on its frames arrive
    void ListenFor(uint32_t address);      // receive only frames from it, and discovery requests
    int Receive(std::optional<ArpFrame>& frame,
                int milliseconds);      // size of the next frame; 0: timeout, -1: error
    void DropWaiting();

private:
    chSocket m_socket;
};

inline constexpr MacAddress kEveryone = {0xff, 0xff, 0xff, 0xff, 0xff, 0xff};
int SendArpFrame(int socket, const std::string& interfaceName, const MacAddress& destination, const void* frame,
                 size_t size);      // 0 or errno
