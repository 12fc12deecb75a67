// The SIP servers of a line: the second one is used when the first one fails.
//
// Older accounts have one server, in other settings such as "AccountSIPServerHost". These are used while neither of the
// two servers has a name. So all settings of the servers are stored together, and the older ones repeat those of the
// first.
#pragma once
#include <string>
#include <utility>
#include <vector>

struct LineServer {
    std::string host;                           // "": there is none
    std::string port, expire, transport, retries;       // as in the settings

    bool IsEncrypted() const { return transport == "2"; }
};

struct LineServers {
    LineServer first, second;

    const LineServer& Main() const { return first.host.empty() && !second.host.empty() ? second : first; }
};
bool operator==(const LineServers& a, const LineServers& b);

LineServers ServersOf(int line);

// Changes only their host names. False when nothing has changed.
bool StoreServers(int line, const std::string& first, const std::string& second);

// The servers' settings and values, for callers that store others with them. Store all of them, in this order.
std::vector<std::pair<std::string, std::string>> SettingsOf(const LineServers& servers);
