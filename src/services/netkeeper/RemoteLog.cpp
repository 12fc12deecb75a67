#include "RemoteLog.h"
#include <atomic>
#include <cstdlib>
#include <thread>
#include "Addresses/WanAddress.h"
#include "Devices/DeviceFamily.h"
#include "NetSettings.h"
#include "System/HostNames.h"
#include "System/newSystem.h"
#include "etlIni.h"
#include "netkeeperLog.h"

using namespace layoutTable;

namespace {

constexpr int kRemoteLog = 2;
std::atomic<unsigned> g_starts{0};

// False if the phone is set to log locally. Only phones of layout 2 have this choice, except for two hardware versions.
bool IsRemoteLogSelected()
{
    const int version = atoi(GetHardwareVersionText().c_str());
    return configLayout != 2 || version == 31 || version == 34 ||
           etlGetRegistryInt(settingsFile, syslogSection, syslogTypeKey, kRemoteLog) == kRemoteLog;
}

std::string AddressOf(const char* server)
{
    in_addr ipv4;
    in6_addr ipv6;
    bool foundIPv4, foundIPv6;
    if (!ResolveHostAddresses(server, &ipv4, &foundIPv4, &ipv6, &foundIPv6))
        return "";
    if (foundIPv6) {
        NKPR_INFO("Get the ipv6 addr of syslog server!\n");
        return IPv6Text(ipv6.s6_addr);
    }
    if (!foundIPv4)
        return "";
    NKPR_INFO("Get the ipv4 addr of syslog server!\n");
    return IPv4Text(ipv4.s_addr);
}

void LogTo(const std::string& address)
{
    if (address.empty())
        return;
    newSystem("killall syslogd");
    newSystem(("syslogd -S -R " + address).c_str());
}

// Looks up the server on a thread of its own, since this may take long. Ignores the answer if the remote log has been
// started again meanwhile.
void LookUpAndLogTo(const std::string& server, unsigned start)
{
    std::thread([server, start] {
        const std::string address = AddressOf(server.c_str());
        if (start == g_starts)
            LogTo(address);
    }).detach();
}

}

void StartRemoteLog()
{
    const unsigned start = ++g_starts;
    const std::string server(etlGetRegistryString(settingsFile, syslogSection, syslogServerKey, ""));
    if (!IsRemoteLogSelected() || server.empty())
        return;
    if (ParseIPv4(server) != kUnknownAddress || IsValidIPv6Text(server))
        LogTo(server);
    else
        LookUpAndLogTo(server, start);
}
