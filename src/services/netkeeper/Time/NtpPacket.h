// The packets of one exchange with a time server.
#pragma once
#include <sys/time.h>
#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>

using NtpPacket = std::array<uint8_t, 48>;

NtpPacket MakeNtpRequest(const timeval& now);

// The server's time; nothing when the datagram does not answer the request.
std::optional<timeval> ReadNtpReply(const NtpPacket& request, const uint8_t* reply, size_t size);
