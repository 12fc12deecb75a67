// Time from a real server whose clock shows 2030, from one with invalid replies, and the offsets of local time.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <atomic>
#include <fstream>
#include <functional>
#include <vector>
#include "Addresses/DhcpOptions.h"
#include "Broadcasts.h"
#include "DeviceLib.h"
#include "NewPhone.h"
#include "Peer.h"
#include "Time/NtpPacket.h"
#include "Time/taskLocalTime.h"
#include "VirtualCable.h"
#include "machine.h"
#include "messages.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// The chronyd options below contain the same number as text, so both must change together.
constexpr int kPort = 1123;
// 1 December 2030, 12:00:00 UTC.
constexpr time_t kNoon2030 = 1922356800;

// The times to which the service wanted to set the clock, in order; the system's clock is not
// touched. It is a global because setClock is a plain function pointer and RecordClock can carry
// no state.
std::vector<time_t> g_clock;
int RecordClock(const timeval* now)
{
    g_clock.push_back(now->tv_sec);
    return 0;
}

// Runs the time service on a phone that appears to be online, with a recorder in place of the
// clock. The tests drive the service themselves: Tell() and AskServers() call its handlers
// directly, so results can be checked as soon as they return, while WorksUntil() lets it process
// its messages until something has happened.
class TimeService : public NewPhone {
protected:
    TimeService()
    {
        pathCreateDirectory("/config/user");
        // User settings and DHCP options left by an earlier test would change which server is
        // asked and which offset applies.
        unlink(layoutTable::userFile);
        unlink(kDhcpOptionFile);
        Configure("nNTPPort", std::to_string(kPort).c_str());
        Configure("iDSTType", "0");
        g_machine.setClock = RecordClock;
        g_clock.clear();
        // Without a link the service sends no request, as a test below shows.
        info->link = 1;
        info->ipv4State = ADDRESS_IN_USE;
        info->timeFlag = info->timeOffsetA = info->timeOffsetB = 0;
        uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&service);
    }
    ~TimeService() override
    {
        // The service is detached before the real clock function comes back, so it cannot set the
        // system's clock in between.
        uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(&service);
        info->ipv4State = ADDRESS_INITIAL;
        g_machine.setClock = m_clock;
    }

    void Configure(const char* key, const char* value)
    {
        etlSetRegistryString(layoutTable::settingsFile, layoutTable::timeSection, key, value);
    }
    void Tell(uint32_t id)
    {
        msgObject msg(id, 0, 0);
        service.TryThreadMessage(msg);
    }
    void AskServers()
    {
        // Runs the timer's handler at once, so that a test need not wait for the interval to pass.
        msgObject expiry(TM_TIMER, 0, 0);
        service.OnTimerSyncTime(expiry);
    }

    template <class Condition>
    bool WorksUntil(Condition condition, unsigned ms = 10000)
    {
        // The unsigned difference stays right when the tick counter wraps: from 4294967290 to 4 it
        // is 10.
        for (const unsigned start = etlGetTickCount(); !condition() && etlGetTickCount() - start < ms;)
            service.ProcessOne(10);
        // Asks once more, so a condition that came true in the last round still counts.
        return condition();
    }

    // Initialised before the constructor's body replaces the function, so it holds the original.
    int (*const m_clock)(const timeval*) = g_machine.setClock;
    NetworkInfo* const info = OpenNetworkInfo();
    Broadcasts broadcasts;
    taskLocalTime service;
};

// A time server whose answers the test makes from the request.
class Server {
public:
    using Answers = std::function<std::vector<std::string>(const std::string& request)>;
    // The socket is bound before the thread starts and before the constructor returns, so a
    // request sent right afterwards waits in the socket and is not lost. The answers are made on
    // the server's thread, not on the test's.
    Server(const char* address, Answers answers) : m_answers(std::move(answers))
    {
        sockaddr_in own{};
        own.sin_family = AF_INET;
        own.sin_port = htons(kPort);
        own.sin_addr.s_addr = inet_addr(address);
        EXPECT_EQ(bind(m_socket, reinterpret_cast<sockaddr*>(&own), sizeof own), 0);
        m_thread = std::thread([this] { Run(); });
    }
    ~Server()
    {
        // Wakes the thread from recvfrom(), which then returns 0 and ends its loop. The socket is
        // closed only after the join, since its number could otherwise be reused while the thread
        // still reads from it.
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        close(m_socket);
    }
    // Atomic because the server's thread counts while the test reads.
    std::atomic<int> asked{0};

private:
    void Run()
    {
        char request[100];
        sockaddr_in peer;
        socklen_t length = sizeof peer;
        for (ssize_t size; (size = recvfrom(m_socket, request, sizeof request, 0, reinterpret_cast<sockaddr*>(&peer),
                                            &length)) > 0;) {
            // Counted before the answers go out, so a test that has seen the service finish with a
            // reply finds its request included.
            ++asked;
            for (const std::string& answer : m_answers(std::string(request, size)))
                sendto(m_socket, answer.data(), answer.size(), 0, reinterpret_cast<sockaddr*>(&peer), length);
        }
    }

    // Socket and answers are declared before the thread, so they exist when it starts.
    const int m_socket = socket(AF_INET, SOCK_DGRAM, 0);
    const Answers m_answers;
    std::thread m_thread;
};

std::string Answer(const std::string& request, time_t time)
{
    // Request and reply share one 48-byte layout, so a request for the given time serves as the
    // base and only the fields that differ are changed.
    const NtpPacket now = MakeNtpRequest({time, 0});
    std::string answer(now.begin(), now.end());
    // 0x1c is 00 011 100 in binary: no leap warning, version 3, mode 4 for a server.
    answer[0] = 0x1c;
    answer[1] = 2; // from a server that has its time from another one
    // Copies the transmit time of the request, bytes 40 to 47, to the originate time of the reply,
    // bytes 24 to 31. The client recognises the reply to its own request by it.
    return answer.replace(24, 8, request, 40, 8);
}

// A day as in a daylight saving rule by date.
std::string DayFromNow(int days)
{
    const time_t time = ::time(nullptr) + days * 86400;
    const tm* date = gmtime(&time);
    // Month, day and hour, with the month counted from 1: three days after 30 December gives
    // "1/2/0".
    return std::to_string(date->tm_mon + 1) + "/" + std::to_string(date->tm_mday) + "/0";
}

// Works on a copy and replaces as many bytes as it inserts, so the length of the reply stays the
// same.
std::string Changed(std::string answer, size_t position, const std::string& bytes)
{
    return answer.replace(position, bytes.size(), bytes);
}
}

TEST_F(TimeService, The_clock_is_set_from_an_NTP_server)
{
    VirtualCable cable;
    // chronyd accepts the directory of its command socket only if others have no access to it,
    // hence the mode 700.
    VirtualCable::Run("ip addr add 10.9.0.5/24 dev eth0; mkdir -m 700 -p /tmp/chrony");
    // With -x chronyd leaves the system's clock alone, and "local" lets it serve time without a
    // source of its own. The "settime" command moves only the time that it serves; it is repeated
    // until the daemon answers. The other host differs only in its network, so files and process
    // ids are shared with the test.
    cable.RunOnOtherHost("chronyd -x -u root 'local stratum 5' manual allow 'port 1123' 'cmdport 0'"
                         " 'bindcmdaddress /tmp/chrony/socket' 'pidfile /tmp/chrony/pid';"
                         "until chronyc -h /tmp/chrony/socket settime Dec 1, 2030 12:00:00; do sleep .1; done");
    Configure("strPrimaryNTPServer", "10.9.0.1");
    service.AfterThreadLaunched();
    AskServers();
    // Stops the daemon before the first assertion, which could leave the test early.
    VirtualCable::Run("kill $(cat /tmp/chrony/pid)");

    ASSERT_EQ(g_clock.size(), 1u);
    EXPECT_NEAR(g_clock[0], kNoon2030, 10);
    EXPECT_EQ(info->timeFlag, 1);
    // No time zone is configured here, so this is the default of +8 hours.
    EXPECT_EQ(info->timeOffsetB, 8 * 3600);
    EXPECT_TRUE(Broadcasts::WaitFor(MSG_SYSTEM_TIME_CHANGED));
    // The stored text is in UTC: local time would read 20:00. The seconds are left open because
    // the server's clock runs on.
    EXPECT_THAT((const char*)etlGetRegistryString(layoutTable::userFile, "PhoneSetting", "ntptime", ""),
                StartsWith("2030-12-01 12:00:"));
}

TEST_F(TimeService, Invalid_NTP_replies_are_ignored)
{
    const Server server("127.0.0.1", [](const std::string& request) {
        // A day too late, so that accepting one of the invalid replies would show in the recorded
        // clock.
        const std::string wrong = Answer(request, kNoon2030 + 86400);
        // In order: one byte, one byte too few, mode 3 of a client, leap indicator 3 for an
        // unsynchronised clock, stratum 0, stratum 16, an originate time that differs in its last
        // byte, and no transmit time. The valid reply comes last, so the service must go on
        // reading after each bad one; extra bytes after the 48 do not make it invalid.
        return std::vector<std::string>{std::string(1, 'x'),
                                        wrong.substr(0, 47),
                                        Changed(wrong, 0, "\x1b"),
                                        Changed(wrong, 0, "\xdc"),      // servers without a valid time
                                        Changed(wrong, 1, std::string(1, '\0')),
                                        Changed(wrong, 1, "\x10"),
                                        Changed(wrong, 31, std::string(1, ~wrong[31])),
                                        Changed(wrong, 40, std::string(8, '\0')),
                                        Answer(request, kNoon2030) + "more"};
    });
    Configure("strPrimaryNTPServer", "127.0.0.1");
    service.AfterThreadLaunched();
    AskServers();
    EXPECT_THAT(g_clock, ElementsAre(kNoon2030));
}

TEST_F(TimeService, A_correct_clock_is_not_set_again)
{
    const Server server("127.0.0.1",
                        [](const std::string& request) { return std::vector{Answer(request, time(nullptr))}; });
    Configure("strPrimaryNTPServer", "127.0.0.1");
    service.AfterThreadLaunched();
    AskServers();
    // The answer still counts: the flag and the offset are set, but neither the clock nor the user
    // file is written.
    EXPECT_THAT(g_clock, IsEmpty());
    EXPECT_EQ(info->timeFlag, 1);
    EXPECT_EQ(info->timeOffsetB, 8 * 3600);
    EXPECT_FALSE(pathFileExist(layoutTable::userFile));
}

TEST_F(TimeService, The_NTP_server_from_DHCP_is_preferred_unless_configured_otherwise)
{
    const auto now = [](const std::string& request) { return std::vector{Answer(request, time(nullptr))}; };
    const Server leased("127.0.0.2", now), configured("127.0.0.1", now);
    Configure("strPrimaryNTPServer", "127.0.0.1");
    // Options 42 and 4 as hexadecimal addresses, where 7f000002 is 127.0.0.2. The leased server is
    // named by option 4 in the first lease, as the first of two in option 42 in the second, and by
    // option 42 against another in option 4 in the third. It must get the request each time.
    const std::pair<const char*, const char*> leases[] = {
        {"7f0000017f000001", "7f000002"}, {"7f0000027f000001", ""}, {"7f000002", "7f000001"}};
    for (const auto& [ntp, time] : leases) {
        etlSetRegistryString(kDhcpOptionFile, kDhcpOptionSection, "42", ntp);
        etlSetRegistryString(kDhcpOptionFile, kDhcpOptionSection, "4", time);
        const int asked = leased.asked;
        service.AfterThreadLaunched();
        AskServers();
        EXPECT_EQ(leased.asked, asked + 1) << ntp;
    }
    // Now the configured server goes first. The leased one stays at its three requests, and the
    // configured one gets its first.
    Configure("NtpCfgPriorDhcp", "1");
    AskServers();
    EXPECT_EQ(leased.asked, 3);
    EXPECT_EQ(configured.asked, 1);
}

TEST_F(TimeService, No_NTP_request_is_sent_without_a_network)
{
    // The server sends nothing back and only counts. It is on the loopback interface and could be
    // reached, so it is the link field alone that prevents the request.
    const Server server("127.0.0.1", [](const std::string&) { return std::vector<std::string>(); });
    Configure("strPrimaryNTPServer", "127.0.0.1");
    service.AfterThreadLaunched();
    info->link = 0;
    AskServers();
    EXPECT_EQ(server.asked, 0);
}

TEST_F(TimeService, NTP_requests_follow_the_configured_interval_and_stop_when_disabled)
{
    const Server server("127.0.0.1",
                        [](const std::string& request) { return std::vector{Answer(request, time(nullptr))}; });
    Configure("strPrimaryNTPServer", "127.0.0.1");
    Configure("nNTPLeaseSeconds", "1");
    service.AfterThreadLaunched();
    AskServers();
    const unsigned start = etlGetTickCount();
    ASSERT_TRUE(WorksUntil([&] { return server.asked == 2; }));
    // The start is taken after the first exchange, so a little less than the full second may pass
    // until the next request.
    EXPECT_GE(etlGetTickCount() - start, 900u);

    Configure("bNTPEnable", "0");
    ASSERT_TRUE(WorksUntil([&] { return info->timeFlag == 0; }));
    const int asked = server.asked;
    // Waits longer than the interval of 1 s, so a timer that still ran would be noticed.
    EXPECT_FALSE(WorksUntil([&] { return server.asked > asked; }, 1500));
}

TEST_F(TimeService, Local_time_follows_the_time_zone_daylight_saving_and_DHCP)
{
    info->timeFlag = 1;
    Configure("strTimeName", "-3:30");
    service.AfterThreadLaunched();
    ASSERT_TRUE(Broadcasts::WaitFor(MSG_TIME_OFFSET_CHANGED));
    // The sign applies to the minutes too: -(3 * 3600 + 30 * 60) = -12600.
    EXPECT_EQ(info->timeOffsetB, -12600);

    Configure("iDSTType", "1");
    // Three days on either side keep the present inside the rule whatever the zone's offset is.
    Configure("StartTime", DayFromNow(-3).c_str());
    Configure("EndTime", DayFromNow(3).c_str());
    Configure("OffSetTime", "30");
    Tell(MSG_UPDATE_TIMEZONE);
    ASSERT_TRUE(Broadcasts::WaitFor(MSG_TIME_OFFSET_CHANGED));
    EXPECT_EQ(info->timeOffsetA, 1800);
    info->timeOffsetA = 0;      // as before daylight saving has begun
    Tell(MSG_SYSTEM_TIME_CHANGED);
    EXPECT_EQ(info->timeOffsetA, 1800);

    Configure("bEnableDHCPTime", "1");
    // The option holds signed seconds as eight hexadecimal digits: FFFFB9B0 is -18000 and 00001c20
    // is 7200. The two extreme values and the text that is not a number fall back to the
    // configured zone, -12600.
    const struct {
        const char* option;
        int offset;
    } leases[] = {
        {"FFFFB9B0", -18000}, {"7fffffff", -12600}, {"80000000", -12600}, {"00001c20", 7200}, {"twohours", -12600}};
    for (const auto& lease : leases) {
        etlSetRegistryString(kDhcpOptionFile, kDhcpOptionSection, "2", lease.option);
        Tell(BROAD_MSG_DHCP_TIME);
        EXPECT_EQ(info->timeOffsetB, lease.offset) << lease.option;
        Tell(MSG_UPDATE_TIMEZONE); // sent when any date setting is saved
        EXPECT_EQ(info->timeOffsetB, lease.offset) << lease.option;
    }
}

TEST_F(TimeService, Disabling_NTP_keeps_the_local_time)
{
    info->timeFlag = 1;
    service.AfterThreadLaunched();
    ASSERT_EQ(info->timeOffsetB, 8 * 3600);
    Configure("bNTPEnable", "0");
    // Taken while the offset of 8 hours still applies. The clock must then be set to this value as
    // the offset becomes 0: 04:00 with 8 hours and 12:00 with none show the same time.
    const time_t local = GetLocalTime();
    // The second message must change nothing, or the clock would be set twice.
    for (int i = 0; i < 2; ++i)
        Tell(MSG_UPDATE_DHCP_OPTION);
    EXPECT_EQ(info->timeOffsetB, 0);
    ASSERT_EQ(g_clock.size(), 1u);
    EXPECT_NEAR(g_clock[0], local, 5);
}

TEST_F(TimeService, A_time_set_by_hand_while_NTP_is_being_disabled_is_kept)
{
    // Static because setClock takes a lambda only if it captures nothing.
    static std::atomic<time_t> clock;
    static std::thread page;
    info->timeFlag = 1;
    service.AfterThreadLaunched();
    Configure("bNTPEnable", "0");
    g_machine.setClock = [](const timeval* now) {
        // Only the first call finds 0 here. It starts the page's change while the service is still
        // setting the clock, then gives it some time to get in between. If the page has to wait
        // for the service, this wait simply runs out.
        if (clock.exchange(now->tv_sec) == 0) {
            page = std::thread([] { netSetLocalTime(2030, 12, 1, 12, 0, 0); });
            Eventually([=] { return clock != now->tv_sec; }, 1);
        }
        return 0;
    };
    Tell(MSG_UPDATE_DHCP_OPTION);
    page.join();
    // The value written last must be the page's. It equals noon in UTC only if the offset was
    // already 0 when the page converted its local time.
    EXPECT_EQ(clock, kNoon2030);
}

TEST_F(TimeService, An_invalid_NTP_interval_is_replaced_by_the_default)
{
    for (const char* interval : {"-1", "0"}) {
        Configure("nNTPLeaseSeconds", interval);
        Tell(MSG_UPDATE_DHCP_OPTION);
        EXPECT_EQ(GetCfgNTPInterval(0), 3600);
    }
}
