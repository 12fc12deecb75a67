// The packets of TFTP.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

enum TFTP_OPCODE : uint16_t {
    TFTP_READ_REQUEST = 1,
    TFTP_WRITE_REQUEST = 2,
    TFTP_DATA = 3,
    TFTP_ACKNOWLEDGEMENT = 4,
    TFTP_ERROR = 5,
    TFTP_OPTIONS = 6, // the server's answer to the options of a request
};

struct TftpPacket {
    uint16_t opcode = 0;
    uint16_t number = 0; // block or error code; requests and options have none
    std::string content;

    std::string Bytes() const;
    static TftpPacket Parse(const std::string& bytes); // opcode 0: too short
    static TftpPacket Request(TFTP_OPCODE opcode, const std::string& file, unsigned blockSize);

    bool HasNumber() const { return opcode >= TFTP_DATA && opcode <= TFTP_ERROR; }
    std::optional<std::string> Option(const char* name) const; // of TFTP_OPTIONS
};
