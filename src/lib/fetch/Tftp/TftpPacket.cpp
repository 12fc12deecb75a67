/*
 * Turns packets into bytes and back, and builds and reads the NUL-terminated texts of requests and
 * option answers. The opcode decides the layout, through HasNumber().
 */
#include "TftpPacket.h"
#include <strings.h>

static std::string TwoBytes(uint16_t number) { return {char(number >> 8), char(number)}; }

static uint16_t NumberAt(const std::string& bytes, size_t position)
{
    // The casts keep a byte above 127 from turning negative: 0x05 0x98 gives 1432.
    return uint16_t(uint8_t(bytes[position]) << 8 | uint8_t(bytes[position + 1]));
}

std::string TftpPacket::Bytes() const { return TwoBytes(opcode) + (HasNumber() ? TwoBytes(number) : "") + content; }

TftpPacket TftpPacket::Parse(const std::string& bytes)
{
    TftpPacket packet;
    // Four bytes cover both numbers read below.
    if (bytes.size() < 4)
        return packet;
    packet.opcode = NumberAt(bytes, 0);
    // HasNumber() looks at the opcode, which must therefore be set first.
    packet.number = packet.HasNumber() ? NumberAt(bytes, 2) : 0;
    packet.content = bytes.substr(packet.HasNumber() ? 4 : 2);
    return packet;
}

TftpPacket TftpPacket::Request(TFTP_OPCODE opcode, const std::string& file, unsigned blockSize)
{
    TftpPacket packet{opcode, 0, {}};
    for (const std::string& text : {file, std::string("octet"), std::string("blksize"), std::to_string(blockSize)})
        packet.content.append(text).push_back('\0');
    return packet;
}

std::optional<std::string> TftpPacket::Option(const char* name) const
{
    // Names and values alternate, each ending in a NUL.
    for (size_t at = 0; at < content.size();) {
        const std::string found = content.c_str() + at;
        // For "blksize", NUL, "1432", NUL the value starts at 8 and the next name at 13. A name
        // without a value ends the search.
        const size_t value = at + found.size() + 1;
        if (value >= content.size())
            break;
        const std::string text = content.c_str() + value;
        if (strcasecmp(found.c_str(), name) == 0)
            return text;
        at = value + text.size() + 1;
    }
    return std::nullopt;
}
