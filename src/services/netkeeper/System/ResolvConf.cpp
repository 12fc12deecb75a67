// Text files of the system that the daemon writes: the resolver's and single lines of others.
#include <netinet/in.h>
#include <algorithm>
#include <cctype>
#include <fstream>
#include "CommonAPI.h"
#include "SystemNetwork.h"
#include "WholeFile.h"
#include "etlFile.h"
#include "netkeeperLog.h"

namespace {

// Domains come from the network: whatever could begin another line or option of the file is refused.
bool IsDomainList(const std::string& text)
{
    return !text.empty() && std::all_of(text.begin(), text.end(), [](unsigned char c) {
        return (c < 0x80 && isalnum(c)) || c == '.' || c == '-' || c == ' ';
    });
}

// A domain learnt by IPv6 replaces that of later IPv4 events, but only in the same process.
std::string DomainLine(const std::string& told, int family)
{
    static std::string kept;
    const std::string domain = IsDomainList(told) ? told : "";
    if (family == 1 && !domain.empty())
        kept = domain;
    const std::string& line = kept.empty() && family == 0 ? domain : kept;
    return line.empty() ? "" : "domain " + line + "\n";
}

std::string ServerLine(const std::string& address) { return "nameserver " + address + "\n"; }

bool HasKey(const std::string& line, const std::string& key, char separator)
{
    const std::string content = CommonAPI_TrimWhitespaceFromString(line, TRIM_BOTH);
    return content[0] != '#' &&
           CommonAPI_TrimWhitespaceFromString(content.substr(0, content.find(separator)), TRIM_BOTH) == key;
}

}

void WriteDNSFile(NetworkInfo* info, const std::string& domain, int family)
{
    if (!info)
        return;
    NKPR_INFO("-------------WriteDNSFile,%d\n", family);
    std::string text = DomainLine(domain, family);
    if (info->ipMode != IP_MODE_V4)
        for (const uint8_t* server : {info->ipv6Dns1, info->ipv6Dns2})
            if (const std::string address = IPv6Text(server); address != "::")
                text += ServerLine(address);
    if (info->ipMode != IP_MODE_V6)
        for (const uint32_t server : {info->dns1.load(), info->dns2.load()})
            if (server != kUnknownAddress && server != INADDR_ANY)
                text += ServerLine(IPv4Text(server));
    if (!etlWriteBinFile("/etc/resolv.conf", text.data(), static_cast<int>(text.size())))
        NKPR_ERROR("/etc/resolv.conf cannot be written\n");
}

void WriteKeyLine(const std::string& file, const std::string& key, const std::string& value, char separator)
{
    std::ifstream old(file);
    if (!old)
        return;
    const std::string wanted = key + separator + value + "\n";
    std::string text;
    bool replaced = false;
    for (std::string line; std::getline(old, line);) {
        const bool isTheLine = !replaced && HasKey(line, key, separator);
        text += isTheLine ? wanted : line + "\n";
        replaced = replaced || isTheLine;
    }
    if (!ReplaceFile(file, replaced ? text : text + wanted))
        NKPR_ERROR("%s cannot be written\n", file.c_str());
}
