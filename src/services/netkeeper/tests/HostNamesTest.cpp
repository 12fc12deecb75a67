// Names are looked up at a real DNS server on another host.
#include "System/HostNames.h"
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <thread>
#include "NetSettings.h"
#include "Peer.h"
#include "RemoteLog.h"
#include "Servers.h"
#include "System/SystemNetwork.h"
#include "VirtualCable.h"
#include "etlIni.h"
#include "messages.h"

namespace {

class HostNames : public testing::Test {
protected:
    HostNames()
    {
        cable.Run("ip addr add 10.9.0.5/24 dev eth0");
        cable.StartDnsmasq("--no-resolv --no-hosts --address=/four.test/10.1.1.4 --address=/both.test/10.1.1.6 "
                           "--address=/both.test/2001:db8::6");
        info->dns1 = inet_addr("10.9.0.1");
        info->dns2 = kUnknownAddress;
        info->ipMode = IP_MODE_V4;
        WriteDNSFile(info, "", 0);
    }
    ~HostNames() override
    {
        StopHostWorkers();
        cable.Run("kill $(cat /tmp/dnsmasq.pid)");
    }

    static int LookUp(unsigned worker, const std::string& name)
    {
        const int size = static_cast<int>(name.size()) + 1;
        return msgSendMsgToThreadTimeoutEx(worker, MSG_GET_HOST_BY_NAME, 0, 0, size, name.c_str(), 5000);
    }

    VirtualCable cable;
    NetworkInfo* const info = OpenNetworkInfo();
};

}

TEST_F(HostNames, Workers_resolve_different_names_in_parallel)
{
    const struct { const char* name; int address; } questions[] = {
        {"four.test", static_cast<int>(inet_addr("10.1.1.4"))},
        {"both.test", static_cast<int>(inet_addr("10.1.1.6"))},
        {"missing.example", -1},
        {"", -1},
    };
    std::vector<std::thread> askers;
    for (const auto& question : questions)
        askers.emplace_back([&question, worker = StartHostWorker()] {
            EXPECT_EQ(LookUp(worker, question.name), question.address) << question.name;
        });
    for (std::thread& asker : askers)
        asker.join();
}

TEST_F(HostNames, One_idle_worker_is_kept_for_further_lookups)
{
    const unsigned first = StartHostWorker();
    EXPECT_NE(LookUp(first, "four.test"), -1);
    EXPECT_NE(LookUp(first, "both.test"), -1);
    const unsigned second = StartHostWorker();
    EXPECT_NE(LookUp(second, "four.test"), -1);
    for (int i = 0; i < 500 && msgPostMsgToThread(second, 0, 0, 0); ++i)
        usleep(10000);
    EXPECT_EQ(msgPostMsgToThread(second, 0, 0, 0), 0);
    EXPECT_NE(LookUp(first, "both.test"), -1);
}

TEST_F(HostNames, Resolving_the_name_of_the_log_server_does_not_block)
{
    using namespace layoutTable;
    const SilentNameServer names;
    etlSetRegistryString(settingsFile, syslogSection, syslogServerKey, "logs.test");
    const auto start = std::chrono::steady_clock::now();
    StartRemoteLog();
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    EXPECT_TRUE(Eventually([&] { return names.IsAsked(); }));
    etlSetRegistryString(settingsFile, syslogSection, syslogServerKey, "");
}

TEST_F(HostNames, The_IP_mode_determines_the_address_families)
{
    const struct { int mode; bool four, six; } cases[] = {
        {IP_MODE_V4, true, false}, {IP_MODE_V6, false, true}, {IP_MODE_BOTH, true, true}};
    for (const auto& each : cases) {
        info->ipMode = each.mode;
        in_addr ipv4;
        in6_addr ipv6;
        bool four, six;
        EXPECT_EQ(ResolveHostAddresses("both.test", &ipv4, &four, &ipv6, &six), 1);
        EXPECT_EQ(four, each.four);
        EXPECT_EQ(six, each.six);
    }
}
