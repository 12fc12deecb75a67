#include "DeviceLib.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <set>
#include <string>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>
#include "configParser.h"
#include "etlLock.h"
#include "etlMessage.h"
#include "etlSocket.h"
#include "machine.h"
#include "messages.h"
#include "networkInfo.h"
#include "standin.h"

namespace {

constexpr int IN_USE = 2;
constexpr uint32_t kUnknown = 0xffffffff;

// The source address towards the far end of the default route; no packet is sent.
in_addr FindWanAddress()
{
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_port = htons(9);
    inet_pton(AF_INET, "192.0.2.1", &address.sin_addr);
    socklen_t size = sizeof address;
    chSocket socket;
    if (!socket.CreateSocket(AF_INET, SOCK_DGRAM, 0) ||
        connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0 ||
        getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address.sin_addr;
}

uint32_t NetmaskOf(in_addr address)
{
    uint32_t netmask = htonl(0xff000000);
    ifaddrs* list = nullptr;
    getifaddrs(&list);
    for (const ifaddrs* entry = list; entry; entry = entry->ifa_next) {
        if (!entry->ifa_addr || entry->ifa_addr->sa_family != AF_INET || !entry->ifa_netmask)
            continue;
        if (reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr.s_addr == address.s_addr)
            netmask = reinterpret_cast<const sockaddr_in*>(entry->ifa_netmask)->sin_addr.s_addr;
    }
    freeifaddrs(list);
    return netmask;
}

// Without netkeeper this machine's own address counts as a working network.
NetworkInfo OwnNetwork()
{
    NetworkInfo info = {};
    const in_addr address = FindWanAddress();
    info.link = 1;
    info.ipMode = configParser_GetConfigInt("NetworkIPAddressMode");
    info.ipv4State = IN_USE;
    info.ipv4Address = address.s_addr;
    info.netmask = NetmaskOf(address);
    info.gateway = info.dns1 = info.dns2 = kUnknown;
    info.bridgeMode = 1;
    return info;
}

// The record that netkeeper shares; null if it has never run.
const NetworkInfo* SharedNetwork()
{
    static std::atomic<const NetworkInfo*> s_shared{nullptr};
    if (!s_shared)
        s_shared = static_cast<const NetworkInfo*>(chNamedObjectManager::FindNamedObject("networkInfo"));
    return s_shared;
}

NetworkInfo Network()
{
    const NetworkInfo* shared = SharedNetwork();
    return shared ? *shared : OwnNetwork();
}

bool WriteAddress(EtlText& text, uint32_t address)
{
    if (address == kUnknown)
        return false;
    char buffer[INET_ADDRSTRLEN];
    text = inet_ntop(AF_INET, &address, buffer, sizeof buffer);
    return true;
}

bool WriteAddress(EtlText& text, const uint8_t (&address)[16])
{
    if (std::all_of(std::begin(address), std::end(address), [](uint8_t byte) { return byte == 0; }))
        return false;
    char buffer[INET6_ADDRSTRLEN];
    text = inet_ntop(AF_INET6, address, buffer, sizeof buffer);
    return true;
}

bool ReadHardwareAddress(const char* device, uint8_t (&mac)[6])
{
    ifreq request = {};
    strncpy(request.ifr_name, device, IFNAMSIZ - 1);
    chSocket socket;
    if (!socket.CreateSocket(AF_INET, SOCK_DGRAM, 0) || ioctl(socket, SIOCGIFHWADDR, &request) != 0)
        return false;
    std::copy_n(request.ifr_hwaddr.sa_data, sizeof mac, mac);
    return true;
}

bool IsPort(const std::string& text)
{
    return !text.empty() && text.size() <= 5 && text.find_first_not_of("0123456789") == std::string::npos &&
           std::stoi(text) <= 65535;
}

std::atomic<int> g_watchdogInterval{0};

}

int netIsNetworkReady()
{
    const NetworkInfo info = Network();
    return info.ipv4State == IN_USE || info.ipv6State == IN_USE;
}

int netIsIPConflictting()
{
    const NetworkInfo info = Network();
    return info.ipv4Conflict != 0 || info.ipv6Conflict != 0;
}

int netIsCableConnected() { return Network().link != 0; }
int netGetNetworkSta() { return Network().ipv4State; }
int netGetIPv6Status() { return Network().ipv6State; }
int netGetNetworkMode() { return Network().ipMode; }
int netGetNetworkType() { return Network().wanType; }
int netGetIPv6Type() { return Network().ipv6WanType; }

bool netGetWanIP(EtlText& text)
{
    const NetworkInfo info = Network();
    if (info.ipv4State == IN_USE)
        return WriteAddress(text, info.ipv4Address);
    return info.ipv6State == IN_USE && WriteAddress(text, info.ipv6Address);
}

void netGetLocalIP(EtlText& text, int kind)
{
    if (kind == 0)
        netGetLocalIPv4(text);
    else if (kind == 1)
        netGetLocalIPv6(text);
}

bool netGetLocalIPv4(EtlText& text) { return WriteAddress(text, Network().ipv4Address); }
bool netGetWanNetmaskIPv4(EtlText& text) { return WriteAddress(text, Network().netmask); }
bool netGetWanGatewayIPv4(EtlText& text) { return WriteAddress(text, Network().gateway); }
bool netGetWanPrimaryDNSIPv4(EtlText& text) { return WriteAddress(text, Network().dns1); }
bool netGetWanSecondaryDNSIPv4(EtlText& text) { return WriteAddress(text, Network().dns2); }

bool netGetLocalIPv6(EtlText& text) { return WriteAddress(text, Network().ipv6Address); }
bool netGetWanNetmaskIPv6(EtlText&) { return false; }
bool netGetWanGatewayIPv6(EtlText& text) { return WriteAddress(text, Network().ipv6Gateway); }
bool netGetWanPrimaryDNSIPv6(EtlText& text) { return WriteAddress(text, Network().ipv6Dns1); }
bool netGetWanSecondaryDNSIPv6(EtlText& text) { return WriteAddress(text, Network().ipv6Dns2); }

bool netGetWanPrefixIPv6(EtlText& text)
{
    const int prefix = Network().ipv6Prefix;
    if (prefix == 0)
        return false;
    text = std::to_string(prefix);
    return true;
}

bool netGetLanIP(EtlText&) { return false; }

EtlText netGetMACText(char separator, int)
{
    uint8_t mac[6];
    std::copy_n(Network().mac, sizeof mac, mac);
    const bool held = std::any_of(std::begin(mac), std::end(mac), [](uint8_t byte) { return byte != 0; });
    if (!held && !ReadHardwareAddress("eth0", mac))
        return {};
    std::string text;
    for (uint8_t byte : mac) {
        if (separator && !text.empty())
            text += separator;
        text += "0123456789ABCDEF"[byte / 16];
        text += "0123456789ABCDEF"[byte % 16];
    }
    return text;
}

bool netIsValidIP(const char* text)
{
    std::string address = text ? text : "";
    const size_t colon = address.find(':');
    if (colon != std::string::npos) {
        if (!IsPort(address.substr(colon + 1)))
            return false;
        address.resize(colon);
    }
    in_addr binary;
    return inet_pton(AF_INET, address.c_str(), &binary) == 1;
}

bool netIsValidIPV6(const char* text)
{
    in6_addr binary;
    return text && inet_pton(AF_INET6, text, &binary) == 1;
}

int netIsIPUsed(const char* ip)
{
    in_addr address;
    if (!ip || inet_pton(AF_INET, ip, &address) != 1 || address.s_addr == Network().ipv4Address)
        return 0;
    constexpr int kAnswerMs = 500, kWaitMs = 1000;
    return msgSendMsgToThreadTimeoutEx(msgGetThreadByName("netServer"), MSG_CHECK_IP_USED, address.s_addr, kAnswerMs, 0,
                                       nullptr, kWaitMs) == 1;
}

time_t netGetLocalTime()
{
    const NetworkInfo* shared = SharedNetwork();
    return time(nullptr) + (shared ? shared->timeOffsetA + shared->timeOffsetB : 0);
}

int netSetLocalTime(int year, int month, int day, int hour, int minute, int second)
{
    tm local = {};
    const bool isTm = year < 1900;
    local.tm_year = isTm ? year : year - 1900;
    local.tm_mon = isTm ? month : month - 1;
    local.tm_mday = day;
    local.tm_hour = hour;
    local.tm_min = minute;
    local.tm_sec = second;
    const ClockLock lock;
    const NetworkInfo info = Network();
    const timeval now = {timegm(&local) - info.timeOffsetA - info.timeOffsetB, 0};
    return g_machine.setClock(&now);
}

int GetPhoneType() { return 52; }
const char* dev_get_hardware_type() { return "M52"; }

const char* str_dev_get_hardware_version()
{
    static std::mutex s_mutex;
    static auto* s_versions = new std::set<std::string>;   // callers keep the pointer
    std::lock_guard lock(s_mutex);
    return s_versions->insert(standin_get("device", "hwversion", "28.0.0.0")).first->c_str();
}

int dev_set_led_status(int word)
{
    standin_record("led 0x%x", static_cast<unsigned>(word));
    return 0;
}

int dev_set_backlight_level(int percent)
{
    standin_record("backlight %d", percent);
    return 0;
}

int feed_watch_dog(int interval)
{
    if (g_watchdogInterval.exchange(interval) != interval)
        standin_record("watchdog %d", interval);
    return 0;
}

int close_watch_dog()
{
    g_watchdogInterval = 0;
    standin_record("watchdog 0");
    return 0;
}

int sysreboot(int mode) { return g_machine.reboot(mode); }

int userenv_set(const char* name, const char* value)
{
    standin_record("bootenv %s %s", name, value);
    return 0;
}
