// Neighbour discovery by hand: router solicitation and duplicate address probe, with their own IPv6 header.
#pragma once
#include <netinet/in.h>
#include <cstddef>
#include <cstdint>
#include <string>

// The source is the interface's link-local address.
void SendRouterSolicitation(const char* source, const uint8_t* mac, const std::string& interfaceName);

// 1 if another node on the interface's link answers for the address, else 0, also on any failure. Blocks for about 3
// seconds if nobody does.
int IsIPv6AddressDuplicated(const char* address, const std::string& interfaceName);

// The ICMPv6 message is a neighbour advertisement for the address.
bool IsAdvertisementOf(const in6_addr& address, const uint8_t* message, size_t size);
