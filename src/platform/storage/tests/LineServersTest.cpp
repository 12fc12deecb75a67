/*
 * Writes line account files, stores new server hosts with StoreServers and compares what ServersOf
 * reads before and after, with both servers folded into one text. The cases show where port,
 * transport and expiry come from when only a host is given. The last test checks that storing the
 * same host leaves the file's text untouched.
 */
#include <gtest/gtest.h>
#include "Files.h"
#include "LineServers.h"
#include "configParser.h"

static std::string FileOf(int line) { return "/config/user/voip/sipAccount" + std::to_string(line) + ".cfg"; }

constexpr char kOlder[] = "[account]\nSIPServerHost=pbx\nSIPServerPort=5062\nTransport=2\nExpire=600\n";

// "pbx:5062 2 600, " has no second server.
static std::string Text(const LineServers& servers)
{
    // Without a host the other values are not compared, even if the file holds them.
    const auto text = [](const LineServer& s) {
        return s.host.empty() ? "" : s.host + ":" + s.port + " " + s.transport + " " + s.expire;
    };
    return text(servers.first) + ", " + text(servers.second);
}

TEST(LineServers, A_renamed_server_keeps_its_port_transport_and_expiry)
{
    configParser_Init();
    const std::string both = std::string(kOlder) + "[sipserver1]\nserver=new\nport=5070\ntransport=1\nexpires=900\n";
    const std::string second = std::string(kOlder) + "[sipserver1]\nserver=0.0.0.0\n"
                               "[sipserver2]\nserver=b\nport=5070\ntransport=1\n";
    const std::string nobody = "[sipserver1]\nport=5070\ntransport=2\nexpires=900\n";  // hot desking: no host yet
    // In the second case the new host b takes transport 2 from [account], but port 5060 and expiry
    // 3600 instead of the 5062 and 600 of pbx.
    const struct { int line; std::string file, before; const char *first, *second, *after; } kCases[] = {
        {0, kOlder, "pbx:5062 2 600, ", "main", "",  "main:5062 2 600, "},
        {1, kOlder, "pbx:5062 2 600, ", "pbx",  "b", "pbx:5062 2 600, b:5060 2 3600"},
        {2, kOlder, "pbx:5062 2 600, ", "",     "",  ", "},
        {3, both,   "new:5070 1 900, ", "main", "",  "main:5070 1 900, "},
        {4, both,   "new:5070 1 900, ", "",     "",  ", "},
        {5, second, ", b:5070 1 3600",  "a",    "b", "a:5060 1 3600, b:5070 1 3600"},
        {1, nobody, ", ",               "a",    "",  "a:5070 2 900, "},
        {0, "[account]\nTransport=2\n", ", ", "a", "", "a:5060 2 3600, "},
    };
    for (const auto& [line, file, before, first, other, after] : kCases) {
        WriteText(FileOf(line), file);
        EXPECT_EQ(Text(ServersOf(line)), before) << line;
        EXPECT_TRUE(StoreServers(line, first, other));
        EXPECT_EQ(Text(ServersOf(line)), after) << line;
    }
}

// Provisioning may still use the older settings.
TEST(LineServers, Servers_stay_in_the_older_settings_until_they_are_changed)
{
    configParser_Init();
    WriteText(FileOf(6), kOlder);
    // False means that nothing had to change.
    EXPECT_FALSE(StoreServers(6, "pbx", ""));
    EXPECT_EQ(ReadText(FileOf(6)), kOlder);
}
