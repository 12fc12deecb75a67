#include "DhcpOptions.h"
#include <arpa/inet.h>
#include <cstdlib>
#include "System/SystemNetwork.h"
#include "etlIni.h"
#include "netkeeperLog.h"

namespace {

constexpr int kLargestOffset = 24 * 3600;

std::optional<uint32_t> ParseHexadecimal(const std::string& text)
{
    if (text.empty() || text.size() > 8 || text.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos)
        return std::nullopt;
    return static_cast<uint32_t>(strtoul(text.c_str(), nullptr, 16));
}
}

std::string GetDhcpOption(const char* key)
{
    return std::string(etlGetRegistryString(kDhcpOptionFile, kDhcpOptionSection, key, ""));
}

std::string GetDhcpNTPServer()
{
    constexpr size_t kDigits = 8;               // digits of an address
    std::string servers = GetDhcpOption("42");
    if (const std::string others = GetDhcpOption("4"); servers.size() != kDigits && others.size() == kDigits)
        servers = others;
    const auto address = servers.size() >= kDigits ? ParseHexadecimal(servers.substr(0, kDigits)) : std::nullopt;
    return address ? IPv4Text(htonl(*address)) : "";
}

std::optional<int32_t> GetDhcpTimeOffset()
{
    const std::string text = GetDhcpOption("2");
    if (text.empty())
        return std::nullopt;
    const auto number = ParseHexadecimal(text.substr(0, 8));
    const int32_t offset = static_cast<int32_t>(number.value_or(0));
    if (number && offset >= -kLargestOffset && offset <= kLargestOffset)
        return offset;
    NKPR_WARNING("DHCP time offset ignored: %s\n", text.c_str());
    return std::nullopt;
}
