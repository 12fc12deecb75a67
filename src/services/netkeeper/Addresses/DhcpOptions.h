// The options of the IPv4 lease, which the DHCP client leaves in a file: key "42" holds option 42 in hexadecimal,
// "VlanID" and "QoS" are decimal.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

inline constexpr const char *kDhcpOptionFile = "/tmp/vantoro_dhcp_options", *kDhcpOptionSection = "DHCP";

std::string GetDhcpOption(const char* key); // empty when there is none
std::string GetDhcpNTPServer();             // dotted address; of several, the first one of option 42
std::optional<int32_t> GetDhcpTimeOffset(); // seconds east of UTC
