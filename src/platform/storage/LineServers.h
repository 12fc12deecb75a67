// The SIP servers of a line: the second serves when the first does not.
//
// Older accounts name one server in settings of their own, "AccountSIPServerHost" and its kin. They count while neither
// of the two has a name, so servers are only stored whole; the older settings then say the same as the first.
#pragma once
#include <string>

struct LineServer {
    std::string host;                           // "": there is none
    std::string port, expire, transport, retries;       // as in the settings

    bool IsEncrypted() const { return transport == "2"; }
};

struct LineServers {
    LineServer first, second;

    const LineServer& Main() const { return first.host.empty() && !second.host.empty() ? second : first; }
};

LineServers ServersOf(int line);

// These give true when the line has other servers than before.
bool StoreServers(int line, const LineServers& servers);
bool StoreServerNames(int line, const std::string& first, const std::string& second);
