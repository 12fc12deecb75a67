// Checks texts that are entered as IPv4 addresses.
#pragma once
#include <arpa/inet.h>
#include <cstdint>
#include <optional>

// The address in host byte order; nothing if the text is no IPv4 address.
inline std::optional<uint32_t> ReadIPv4(const char* text)
{
    in_addr address;
    return inet_pton(AF_INET, text, &address) == 1 ? std::optional(ntohl(address.s_addr)) : std::nullopt;
}

inline bool IsIPv4(const char* text) { return ReadIPv4(text).has_value(); }

inline bool IsHostAddress(const char* text)     // an address that an interface can have
{
    const std::optional<uint32_t> address = ReadIPv4(text);
    return address && *address != INADDR_ANY && !IN_MULTICAST(*address) && !IN_BADCLASS(*address) &&
           *address >> IN_CLASSA_NSHIFT != IN_LOOPBACKNET;
}

inline bool IsNetmask(const char* text)         // "255.255.255.0"
{
    const std::optional<uint32_t> mask = ReadIPv4(text);
    return mask && *mask != 0 && (~*mask & (~*mask + 1)) == 0;
}
