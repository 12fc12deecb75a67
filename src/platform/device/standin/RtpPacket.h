// Packets of RFC 3550.
#pragma once
#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

struct RtpHeader {
    bool marker;
    uint8_t payloadType;
    uint16_t sequence;
    uint32_t timestamp;
    uint32_t ssrc;
};

struct RtpPacket {
    RtpHeader header;
    const uint8_t* payload;     // inside the bytes that were read
    size_t size;
};

std::optional<RtpPacket> ReadRtpPacket(const uint8_t* data, size_t size);      // none for anything else, RTCP too
void AppendRtpHeader(std::vector<uint8_t>& packet, const RtpHeader& header);
