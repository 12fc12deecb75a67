// The SIP servers of a line: the second serves when the first does not.
//
// Older accounts name one server in settings of their own, "AccountSIPServerHost" and its kin. They count while neither
// of the two has a name, so servers are only stored whole; the older settings then say the same as the first.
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

// Gives them other names; all else stays. False when nothing has changed.
bool StoreServers(int line, const std::string& first, const std::string& second);

// Their settings and values, for those who store more than that: all of them, in this order.
std::vector<std::pair<std::string, std::string>> SettingsOf(const LineServers& servers);
