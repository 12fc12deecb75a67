// What the kernel reports about interfaces, addresses and routes.
#include <arpa/inet.h>
#include <net/if.h>
#include <sys/ioctl.h>
#include <algorithm>
#include <cstring>
#include <fstream>
#include <sstream>
#include "SystemNetwork.h"
#include "etlSocket.h"
#include "netkeeperLog.h"

namespace {

constexpr const char* kFarHost = "2001:db8::1";      // any global address: only the route to it matters
constexpr unsigned kDefaultRoute = 0x10000;
constexpr unsigned kDeprecated = 0x20;
constexpr unsigned kDuplicateOrTentative =
    0x08 | 0x40;      // another host has the address, or the kernel still checks

bool AskInterface(unsigned long request, const std::string& name, ifreq& answer)
{
    chSocket socket;
    if (name.empty() || name.size() >= sizeof answer.ifr_name || !socket.CreateSocket(AF_INET, SOCK_DGRAM, 0))
        return false;
    answer = {};
    name.copy(answer.ifr_name, sizeof answer.ifr_name - 1);
    return ioctl(socket, request, &answer) == 0;
}

uint32_t AskAddress(unsigned long request, const std::string& name)
{
    ifreq answer;
    if (!AskInterface(request, name.empty() ? GetWANInterfaceName() : name, answer))
        return kUnknownAddress;
    sockaddr_in address;
    memcpy(&address, &answer.ifr_addr, sizeof address);
    return address.sin_addr.s_addr;
}

// Converts the 32 hexadecimal digits of the kernel's tables to an address text; empty for anything else.
std::string AddressOfDigits(const std::string& digits)
{
    std::string groups;
    for (size_t i = 0; i < digits.size(); i += 4)
        groups += (i ? ":" : "") + digits.substr(i, 4);
    in6_addr address;
    return digits.size() == 32 && inet_pton(AF_INET6, groups.c_str(), &address) == 1 ? IPv6Text(address.s6_addr) : "";
}

bool StartsWith(const std::string& text, const char* start) { return text.rfind(start, 0) == 0; }

void ReadNameServers(NetworkInfo& info)
{
    std::ifstream servers("/etc/resolv.conf");
    std::atomic<uint32_t>* const fields[] = {&info.dns1, &info.dns2};
    size_t found = 0;
    for (std::string line; found < 2 && std::getline(servers, line);) {
        std::istringstream words(line);
        std::string key, text;
        in_addr address;
        if (words >> key >> text && key == "nameserver" && inet_pton(AF_INET, text.c_str(), &address) == 1)
            *fields[found++] = address.s_addr;
    }
}

}

uint32_t GetInterfaceAddress(const std::string& name) { return AskAddress(SIOCGIFADDR, name); }
uint32_t GetInterfaceNetmask(const std::string& name) { return AskAddress(SIOCGIFNETMASK, name); }

uint32_t GetIPv4DefaultGateway(const std::string& name)
{
    std::ifstream routes("/proc/net/route");
    for (std::string line; std::getline(routes, line);) {
        std::istringstream words(line);
        std::string device, destination, gateway;
        if (words >> device >> destination >> gateway && destination == "00000000" && gateway.size() == 8 &&
            (name.empty() || device == name))
            return static_cast<uint32_t>(strtoul(gateway.c_str(), nullptr, 16));
    }
    return kUnknownAddress;
}

int GetInterfaceIndex(const std::string& name)
{
    ifreq answer;
    return AskInterface(SIOCGIFINDEX, name, answer) ? answer.ifr_ifindex : -1;
}

// "ppp0" has no MAC address of its own, so "eth0" is asked. For "eth0" the WAN interface is asked: it may be on a VLAN.
bool GetInterfaceMAC(MacAddress& mac, const std::string& name)
{
    const std::string real = name == "eth0" ? GetWANInterfaceName() : name;
    ifreq answer;
    if (!AskInterface(SIOCGIFHWADDR, real == "ppp0" ? "eth0" : real, answer))
        return false;
    memcpy(mac.data(), answer.ifr_hwaddr.sa_data, mac.size());
    return true;
}

int ReadRouteAndDNS(NetworkInfo* info)
{
    if (const uint32_t gateway = GetIPv4DefaultGateway(""); gateway != kUnknownAddress)
        info->gateway = gateway;
    ReadNameServers(*info);
    return 1;
}

std::vector<IPv6Address> ReadWanIPv6Addresses(int scope)
{
    const std::string wan = GetWANInterfaceName();
    std::vector<IPv6Address> addresses;
    std::ifstream table("/proc/net/if_inet6");
    std::string digits, name;
    unsigned index, length, itsScope, flags;
    while (table >> digits >> std::hex >> index >> length >> itsScope >> flags >> name)
        if (static_cast<int>(itsScope) == scope && !(flags & kDuplicateOrTentative) && name == wan)
            addresses.push_back({AddressOfDigits(digits), static_cast<int>(length), (flags & kDeprecated) != 0});
    std::stable_partition(addresses.begin(), addresses.end(), [](const auto& each) { return !each.isOutdated; });
    return addresses;
}

bool GetIPv6Address(std::string& address, int* prefix, int scope)
{
    const auto addresses = ReadWanIPv6Addresses(scope);
    if (addresses.empty())
        return get_output_if(address);
    address = addresses[0].text;
    if (prefix)
        *prefix = addresses[0].prefix;
    return true;
}

bool GetIPv6DefaultGateway(std::string& gateway)
{
    const std::string wan = GetWANInterfaceName();
    std::ifstream table("/proc/net/ipv6_route");
    std::string destination, source, nextHop, name;
    unsigned length, sourceLength, metric, references, use, flags;
    while (table >> destination >> std::hex >> length >> source >> sourceLength >> nextHop >> metric >> references >>
           use >> flags >> name) {
        const std::string target = AddressOfDigits(destination);
        if (!(flags & kDefaultRoute) || name != wan || StartsWith(target, "ff00") ||
            StartsWith(target, "fe80"))
            continue;
        gateway = AddressOfDigits(nextHop);
        return true;
    }
    return false;
}

bool get_output_if(std::string& address)
{
    address = "::";
    chSocket socket;
    if (!socket.CreateSocket(AF_INET6, SOCK_DGRAM, 0))
        return false;
    const int on = 1;
    if (setsockopt(socket, SOL_SOCKET, SO_BROADCAST, &on, sizeof on) != 0) {
        NKPR_INFO("[get_output_if] setsockopt(SOL_SOCKET, SO_BROADCAST\n");
        return false;
    }
    sockaddr_in6 far{}, own{};
    far.sin6_family = AF_INET6;
    far.sin6_port = htons(11111);
    inet_pton(AF_INET6, kFarHost, &far.sin6_addr);
    if (connect(socket, reinterpret_cast<sockaddr*>(&far), sizeof far) != 0) {
        NKPR_INFO("[get_output_if] connect\n");
        return false;
    }
    socklen_t size = sizeof own;
    if (getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size) != 0) {
        NKPR_INFO("[get_output_if] getsockname\n");
        return false;
    }
    address = IPv6Text(own.sin6_addr.s6_addr);
    return true;
}
