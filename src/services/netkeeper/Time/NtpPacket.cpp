/*
 * Builds a 48-byte time request and turns a server's reply into a timeval. The reply has to echo
 * the request's transmit timestamp, so the caller keeps the packet it sent and passes it in with
 * the datagram. Both directions convert between seconds since 1900 with a binary fraction and
 * seconds since 1970 with microseconds.
 */
#include "NtpPacket.h"
#include <algorithm>

namespace {

constexpr uint32_t kSecondsTo1970 = 2208988800u;  // from 1900, the epoch of the packets
constexpr size_t kOriginate = 24, kTransmit = 40; // timestamps: seconds, then their fraction
constexpr uint8_t kServerMode = 4;
constexpr int kNotSynchronised = 3, kMaxStratum = 15;

void Put32(uint8_t* bytes, uint32_t value)
{
    for (int shift = 24; shift >= 0; shift -= 8)
        *bytes++ = static_cast<uint8_t>(value >> shift);
}

uint32_t Get32(const uint8_t* bytes)
{
    return uint32_t{bytes[0]} << 24 | uint32_t{bytes[1]} << 16 | uint32_t{bytes[2]} << 8 | bytes[3];
}

uint32_t FractionOf(uint32_t microseconds)
{
    // 2^32 / 10^6 is about 4294.967, and 1981 / 2048 supplies the .967. Up to 999999 nothing
    // overflows 32 bits; 500000 gives 2147483642, six short of one half.
    return microseconds * 4294 + ((microseconds * 1981) >> 11);
}
uint32_t MicrosecondsOf(uint32_t fraction)
{
    // Inverse scaling in 32 bits: 0x80000000 gives 524288 - 759 * 32 = 500000, and the largest
    // fraction gives 999999.
    return (fraction >> 12) - 759 * (((fraction >> 10) + 32768) >> 16);
}
}

NtpPacket MakeNtpRequest(const timeval& now)
{
    NtpPacket packet{0x1b, 0, 4, 0xfa}; // version 3, client; poll interval and precision
    Put32(&packet[4], 0x00010000);      // root delay and dispersion: a second
    Put32(&packet[8], 0x00010000);
    Put32(&packet[kTransmit], static_cast<uint32_t>(now.tv_sec) + kSecondsTo1970);
    Put32(&packet[kTransmit + 4], FractionOf(static_cast<uint32_t>(now.tv_usec)));
    return packet;
}

std::optional<timeval> ReadNtpReply(const NtpPacket& request, const uint8_t* reply, size_t size)
{
    // The size is tested first because the fixed offsets below are read without further checks.
    if (size < request.size() || (reply[0] & 7) != kServerMode)
        return std::nullopt;
    const int leap = reply[0] >> 6, stratum = reply[1];
    if (leap == kNotSynchronised || stratum == 0 || stratum > kMaxStratum)  // the server itself has no valid time
        return std::nullopt;
    const uint32_t seconds = Get32(reply + kTransmit), fraction = Get32(reply + kTransmit + 4);
    const bool answersRequest = std::equal(&request[kTransmit], &request[kTransmit] + 8, reply + kOriginate);
    if (!answersRequest || (seconds == 0 && fraction == 0))
        return std::nullopt;
    // The unsigned subtraction wraps, so second 0 after the 1900 counter rolls over in 2036
    // becomes 2085978496, not a negative time.
    return timeval{static_cast<time_t>(seconds - kSecondsTo1970), static_cast<suseconds_t>(MicrosecondsOf(fraction))};
}
