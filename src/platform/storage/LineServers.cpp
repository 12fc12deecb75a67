#include "LineServers.h"
#include <algorithm>
#include "configParser.h"

// In the order in which they are stored: a server counts as soon as it has a name.
static constexpr struct {
    std::string LineServer::*value;
    const char *first, *second, *older;
} kSettings[] = {
    {&LineServer::port,      "AccountSIPServer1Port",      "AccountSIPServer2Port",      "AccountSIPServerPort"},
    {&LineServer::expire,    "AccountSIPServer1Expire",    "AccountSIPServer2Expire",    "AccountExpire"},
    {&LineServer::transport, "AccountSIPServer1Transport", "AccountSIPServer2Transport", "AccountTransport"},
    {&LineServer::retries,   "AccountSIPServer1Retries",   "AccountSIPServer2Retries",   nullptr},
    {&LineServer::host,      "AccountSIPServer1Host",      "AccountSIPServer2Host",      "AccountSIPServerHost"},
};

static bool IsSame(const LineServers& a, const LineServers& b)
{
    return std::all_of(std::begin(kSettings), std::end(kSettings), [&](const auto& setting) {
        return a.first.*setting.value == b.first.*setting.value && a.second.*setting.value == b.second.*setting.value;
    });
}

LineServers ServersOf(int line)
{
    const auto read = [=](const char* setting) {
        const std::string value = configParser_GetConfigString(configParser_GetAccountConfigName(setting, line));
        return value == "0.0.0.0" ? "" : value;         // so some files say that there is no server
    };
    LineServers servers;
    for (const auto& setting : kSettings) {
        servers.first.*setting.value = read(setting.first);
        servers.second.*setting.value = read(setting.second);
    }
    if (servers.Main().host.empty())
        for (const auto& setting : kSettings)
            if (setting.older)
                servers.first.*setting.value = read(setting.older);
    for (LineServer* server : {&servers.first, &servers.second})
        if (server->host.empty())               // one that is added is encrypted like the line
            server->transport = servers.Main().transport;
    return servers;
}

bool StoreServers(int line, const LineServers& servers)
{
    const LineServers before = ServersOf(line);
    if (IsSame(servers, before))
        return false;
    const auto write = [=](const char* setting, const std::string& value) {
        configParser_SetConfigString(configParser_GetAccountConfigName(setting, line), value);
    };
    for (const auto& setting : kSettings) {
        if (setting.older)
            write(setting.older, servers.first.*setting.value);
        write(setting.first, servers.first.*setting.value);
        write(setting.second, servers.second.*setting.value);
    }
    return !IsSame(ServersOf(line), before);
}

bool StoreServerNames(int line, const std::string& first, const std::string& second)
{
    LineServers servers = ServersOf(line);
    servers.first.host = first;
    servers.second.host = second;
    return StoreServers(line, servers);
}
