#include "paging.h"

#include <chrono>
#include <condition_variable>
#include <cstring>
#include <mutex>
#include <string>
#include <vector>
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <unistd.h>

static const char* const kGroup = "239.7.7.7";

static std::mutex g_mutex;
static std::condition_variable g_came;
static std::vector<std::pair<int, PAGING_PARAM_T>> g_events;

template <int event>
static void OnEvent(PAGING_PARAM_T* page)
{
    std::lock_guard lock(g_mutex);
    g_events.push_back({event, *page});
    g_came.notify_one();
}

// A socket of the media engine or of another phone.
class CPeer {
public:
    explicit CPeer(int port, const char* ip = "127.0.0.1")
    {
        const sockaddr_in address = Address(ip, port);
        const in_addr loopback = {htonl(INADDR_LOOPBACK)};
        const timeval limit = {5, 0};
        const int shared = 1;
        setsockopt(m_fd, SOL_SOCKET, SO_REUSEADDR, &shared, sizeof shared);
        EXPECT_EQ(bind(m_fd, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0) << port;
        setsockopt(m_fd, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
        setsockopt(m_fd, IPPROTO_IP, IP_MULTICAST_IF, &loopback, sizeof loopback);
        if (IN_MULTICAST(ntohl(address.sin_addr.s_addr))) {
            const ip_mreq membership = {address.sin_addr, loopback};
            EXPECT_EQ(setsockopt(m_fd, IPPROTO_IP, IP_ADD_MEMBERSHIP, &membership, sizeof membership), 0);
        }
    }
    ~CPeer() { close(m_fd); }

    void Send(const std::string& data, const char* ip, int port)
    {
        const sockaddr_in target = Address(ip, port);
        EXPECT_EQ(sendto(m_fd, data.data(), data.size(), 0, reinterpret_cast<const sockaddr*>(&target), sizeof target),
                  static_cast<ssize_t>(data.size()));
    }

    // The packet and the port it came from.
    std::pair<std::string, int> Receive(int flags = 0)
    {
        char data[2000];
        sockaddr_in sender = {};
        socklen_t length = sizeof sender;
        const ssize_t size = recvfrom(m_fd, data, sizeof data, flags, reinterpret_cast<sockaddr*>(&sender), &length);
        return {std::string(data, size < 0 ? 0 : size), ntohs(sender.sin_port)};
    }

private:
    static sockaddr_in Address(const char* ip, int port)
    {
        sockaddr_in address = {};
        address.sin_family = AF_INET;
        address.sin_port = htons(port);
        inet_pton(AF_INET, ip, &address.sin_addr);
        return address;
    }
    const int m_fd = socket(AF_INET, SOCK_DGRAM, 0);
};

static std::string Rtp(int payloadType, const std::string& sound)
{
    return std::string("\x80", 1) + static_cast<char>(payloadType) + std::string(10, '\0') + sound;
}

static PAGING_PARAM_T Page(int direction, int port, int localPort = 0, int secondPort = 0)
{
    PAGING_PARAM_T page = {};
    page.direction = direction;
    strcpy(page.remoteIP, kGroup);
    page.remotePort = port;
    strcpy(page.localIP, "127.0.0.1");
    page.localPort = localPort;
    page.secondPort = secondPort;
    return page;
}

class Paging : public testing::Test {
protected:
    void SetUp() override
    {
        g_events.clear();
        ASSERT_EQ(paging_init(), 0);
        paging_set_event_callback(1, OnEvent<1>);
        paging_set_event_callback(2, OnEvent<2>);
    }
    void TearDown() override { paging_exit(); }

    static std::pair<int, PAGING_PARAM_T> Event()
    {
        std::unique_lock lock(g_mutex);
        if (!g_came.wait_for(lock, std::chrono::seconds(5), [] { return !g_events.empty(); }))
            return {};
        const auto event = g_events.front();
        g_events.erase(g_events.begin());
        return event;
    }
};

TEST_F(Paging, A_received_page_can_be_played_and_held_and_ends_after_silence)
{
    PAGING_PARAM_T listen = Page(1, 10100);
    ASSERT_EQ(paging_add_listen(&listen), 0);
    CPeer sender(10102), engine(10104);
    sender.Send("noise", kGroup, 10100);
    sender.Send(Rtp(8, "one"), kGroup, 10100);
    auto [event, page] = Event();
    EXPECT_EQ(event, 1);
    EXPECT_EQ(page.direction * 1000 + page.payloadType, 1008);
    EXPECT_EQ(std::string(page.remoteIP) + ":" + std::to_string(page.remotePort), "239.7.7.7:10100");
    EXPECT_STREQ(page.senderIP, "127.0.0.1");
    EXPECT_STREQ(page.codec, "");

    PAGING_PARAM_T stream = Page(1, 10100, 10104, 10106);
    ASSERT_EQ(paging_start(&stream), 0);
    CPeer(10102, "127.0.0.2").Send(Rtp(8, "another page"), kGroup, 10100);
    sender.Send(Rtp(8, "two"), kGroup, 10100);
    EXPECT_EQ(engine.Receive(), std::make_pair(Rtp(8, "two"), 10106));
    engine.Send(Rtp(8, "echo"), "127.0.0.1", 10106);

    EXPECT_EQ(paging_stop(&stream, STOPPAGE_HELD), 0);
    sender.Send(Rtp(8, "three"), kGroup, 10100);
    {
        std::unique_lock lock(g_mutex);         // a pause in the speech does not end the page
        EXPECT_FALSE(g_came.wait_for(lock, std::chrono::seconds(1), [] { return !g_events.empty(); }));
    }
    std::tie(event, page) = Event();
    EXPECT_EQ(event, 2);
    EXPECT_STREQ(page.senderIP, "127.0.0.1");
    EXPECT_EQ(engine.Receive(MSG_DONTWAIT).first, "");

    sender.Send(Rtp(0, "again"), kGroup, 10100);
    std::tie(event, page) = Event();
    EXPECT_EQ(event * 10 + page.payloadType, 10);
    EXPECT_EQ(paging_remove_listen(&listen), 0);
    EXPECT_EQ(paging_remove_listen(&listen), -1);
}

TEST_F(Paging, Sends_the_packets_of_the_media_engine_to_the_group)
{
    CPeer engine(10110), other(10114, kGroup);
    PAGING_PARAM_T stream = Page(0, 10114, 10112);
    ASSERT_EQ(paging_start(&stream), 0);
    ASSERT_EQ(paging_start(&stream), 0);                    // resumed, though it was not held
    engine.Send(Rtp(0, "hello"), "127.0.0.1", 10112);
    EXPECT_EQ(other.Receive().first, Rtp(0, "hello"));
    EXPECT_EQ(paging_stop(&stream, STOPPAGE_ENDED), 0);
    CPeer reuse(10112);                                     // its port is free again
}

TEST_F(Paging, Refuses_addresses_that_cannot_be_used)
{
    PAGING_PARAM_T unicast = Page(1, 10120), badPort = Page(1, 70000), noEngine = Page(0, 10120, 0);
    strcpy(unicast.remoteIP, "127.0.0.2");
    testing::internal::CaptureStderr();
    EXPECT_EQ(paging_add_listen(&unicast), -1);
    EXPECT_EQ(paging_add_listen(&badPort), -1);
    EXPECT_EQ(paging_start(&noEngine), -1);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("cannot listen to 127.0.0.2:10120"), std::string::npos);
}
