#include "RtpPacket.h"

namespace {

constexpr size_t kHeaderSize = 12;

uint16_t Read16(const uint8_t* data) { return static_cast<uint16_t>(data[0] << 8 | data[1]); }
uint32_t Read32(const uint8_t* data) { return static_cast<uint32_t>(Read16(data)) << 16 | Read16(data + 2); }

void Append(std::vector<uint8_t>& packet, uint32_t value, int bytes)
{
    while (bytes-- > 0)
        packet.push_back(static_cast<uint8_t>(value >> 8 * bytes));
}

}

std::optional<RtpPacket> ReadRtpPacket(const uint8_t* data, size_t size)
{
    if (size < kHeaderSize || data[0] >> 6 != 2)
        return {};
    if (data[1] >= 192 && data[1] <= 223)           // the packet types of RTCP
        return {};
    size_t begin = kHeaderSize + 4 * (data[0] & 0x0F);         // behind the list of sources
    if (data[0] & 0x10 && begin + 4 <= size)
        begin += 4 + 4 * Read16(data + begin + 2);              // behind the extension
    const size_t padding = data[0] & 0x20 ? data[size - 1] : 0;
    if (begin + padding > size)
        return {};
    const RtpHeader header = {(data[1] & 0x80) != 0, static_cast<uint8_t>(data[1] & 0x7F), Read16(data + 2),
                              Read32(data + 4), Read32(data + 8)};
    return RtpPacket{header, data + begin, size - begin - padding};
}

void AppendRtpHeader(std::vector<uint8_t>& packet, const RtpHeader& header)
{
    Append(packet, 0x80, 1);
    Append(packet, header.marker ? header.payloadType | 0x80u : header.payloadType, 1);
    Append(packet, header.sequence, 2);
    Append(packet, header.timestamp, 4);
    Append(packet, header.ssrc, 4);
}
