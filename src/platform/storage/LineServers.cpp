/*
 * Reads and stores the two SIP servers of a line, driven by one table that ties each field to its
 * settings. ServersOf reads them and falls back to the older settings, SettingsOf turns them into
 * an ordered list of names and values, and StoreServers writes the entries of that list that
 * differ.
 */
#include "LineServers.h"
#include <algorithm>
#include "configParser.h"

// The host names are written last, since a server is used as soon as it has one.
static constexpr struct {
    // A member pointer lets one loop serve both servers. A field of LineServer without a row here
    // would be neither read, compared nor stored.
    std::string LineServer::*value;
    const char *first, *second, *older, *byDefault;
} kSettings[] = {
    {&LineServer::port, "AccountSIPServer1Port", "AccountSIPServer2Port", "AccountSIPServerPort", "5060"},
    {&LineServer::expire, "AccountSIPServer1Expire", "AccountSIPServer2Expire", "AccountExpire", "3600"},
    {&LineServer::transport, "AccountSIPServer1Transport", "AccountSIPServer2Transport", "AccountTransport", "0"},
    {&LineServer::retries, "AccountSIPServer1Retries", "AccountSIPServer2Retries", nullptr, "3"},
    {&LineServer::host, "AccountSIPServer1Host", "AccountSIPServer2Host", "AccountSIPServerHost", ""},
};

bool operator==(const LineServers& a, const LineServers& b)
{
    return std::all_of(std::begin(kSettings), std::end(kSettings), [&](const auto& setting) {
        return a.first.*setting.value == b.first.*setting.value && a.second.*setting.value == b.second.*setting.value;
    });
}

LineServers ServersOf(int line)
{
    const auto read = [=](const char* setting) {
        const std::string value = configParser_GetConfigString(configParser_GetAccountConfigName(setting, line));
        return value == "0.0.0.0" ? "" : value;         // in some files: no server
    };
    LineServers servers;
    for (const auto& setting : kSettings) {
        servers.first.*setting.value = read(setting.first);
        servers.second.*setting.value = read(setting.second);
    }
    // Main gives the second server if only that one has a name, so an empty host here means that
    // neither has.
    if (servers.Main().host.empty()) {
        const bool isOlder = !read("AccountSIPServerHost").empty();
        // Without an older host, only values still at their default give way: a port of "5060" is
        // replaced by the older one, "5070" stays. With an older host, each field that has an
        // older setting is replaced.
        for (const auto& setting : kSettings)           // the older settings apply, even without a host name
            if (setting.older && (isOlder || servers.first.*setting.value == setting.byDefault))
                servers.first.*setting.value = read(setting.older);
    }
    for (LineServer* server : {&servers.first, &servers.second})
        if (server->host.empty())               // a server added later uses the line's transport, such as TLS
            server->transport = servers.Main().transport;
    return servers;
}

std::vector<std::pair<std::string, std::string>> SettingsOf(const LineServers& servers)
{
    std::vector<std::pair<std::string, std::string>> settings;
    for (const auto& setting : kSettings) {
        if (setting.older)
            settings.emplace_back(setting.older, servers.first.*setting.value);
        settings.emplace_back(setting.first, servers.first.*setting.value);
        settings.emplace_back(setting.second, servers.second.*setting.value);
    }
    return settings;
}

bool StoreServers(int line, const std::string& first, const std::string& second)
{
    // These are the values in effect, so a change of host also carries values from the older
    // settings over into the newer ones.
    const LineServers before = ServersOf(line);
    LineServers servers = before;
    servers.first.host = first;
    servers.second.host = second;
    if (servers == before)                      // the older settings stay in use
        return false;
    for (const auto& [setting, value] : SettingsOf(servers)) {
        const std::string name = configParser_GetAccountConfigName(setting, line);
        if (configParser_GetConfigString(name) != value)        // each write waits for the disk
            configParser_SetConfigString(name, value);
    }
    // Read again, so that the result tells what is in effect now and not merely what was asked
    // for.
    return !(ServersOf(line) == before);
}
