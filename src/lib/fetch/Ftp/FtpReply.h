// The last line of a server's answer, "226 Done" for instance.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

struct FtpReply {
    int code = 0;
    std::string text; // the whole line
};

// Parses the last line of a reply; nothing if further lines follow.
std::optional<FtpReply> ParseFtpReply(const std::string& line);

// The number in "213 1024".
std::optional<uint64_t> ParseFtpSize(const std::string& reply);

// The port in "227 Entering Passive Mode (10,0,0,5,19,137)". Ignores the address, which may be another machine's.
std::optional<int> ParseFtpPassive(const std::string& reply);

// "229 Entering Extended Passive Mode (|||5001|)"
std::optional<int> ParseFtpExtendedPassive(const std::string& reply);
