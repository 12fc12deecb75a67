#include "EchoTest.h"
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <random>
#include "EngineLog.h"
#include "VoiceApi.h"

namespace {
constexpr int kCallId = 12345;
constexpr uint16_t kEchoPort = 11011, kTalkPort = 11012, kTalkRtcpPort = 11013;
constexpr size_t kMaxHeld = 512, kDefaultDepth = 64;
constexpr size_t kPacketMax = 512;
constexpr int kWait = 20;                       // ms; then the thread checks whether it has to stop
constexpr size_t kSsrcOffset = 8;

sockaddr_in Loopback(uint16_t port)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

int Failure(const char* text)
{
    EngineLog(LOG_IMSC, 3, "%s", text);
    return -EFAULT;
}

TalkParam EchoTalk()
{
    TalkParam talk;
    talk.encoder = talk.decoder = "PCMU";
    talk.rtcpOn = true;
    FillAddress(talk.rtp, "127.0.0.1", kTalkPort, "127.0.0.1", kEchoPort);
    FillAddress(talk.rtcp, "127.0.0.1", kTalkRtcpPort, "127.0.0.1", kTalkPort);
    return talk;
}
}

CEchoTest::~CEchoTest()
{
    if (m_socket >= 0)
        Stop();
}

int CEchoTest::Start(int mode, int depth)
{
    if (mode == ECHO_RETURN || mode == ECHO_RECORD)
        return m_socket < 0 ? Begin(mode, depth) : Failure("sock has existed\n");
    if (mode != ECHO_PLAY)
        return Failure("Echo can't start\n");
    if (m_socket < 0)
        return Failure("sock has not create\n");
    m_mode = mode;
    return 0;
}

int CEchoTest::Stop()
{
    if (m_socket < 0)
        return Failure("echo NOT start yet!\n");
    End();
    return m_voice.TalkStop(kCallId);
}

int CEchoTest::Begin(int mode, int depth)
{
    if (!OpenSocket())
        return -EFAULT;
    m_mode = mode;
    m_depth = depth > 0 ? std::min<size_t>(depth, kMaxHeld) : kDefaultDepth;
    m_isRunning = true;
    m_thread = std::thread(&CEchoTest::Run, this);
    if (m_voice.TalkStart(kCallId, EchoTalk()) == 0)
        return 0;
    End();
    return Failure("echo talk start failed\n");
}

bool CEchoTest::OpenSocket()
{
    m_socket = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const sockaddr_in address = Loopback(kEchoPort);
    if (m_socket >= 0 && bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0)
        return true;
    EngineLog(LOG_IMSC, 3, "echo failed to %s,%m\n", m_socket < 0 ? "socket" : "bind");
    close(m_socket);
    m_socket = -1;
    return false;
}

void CEchoTest::End()
{
    m_isRunning = false;
    m_thread.join();
    close(m_socket);
    m_socket = -1;
    m_held.clear();
}

void CEchoTest::Run()
{
    const uint32_t ssrc = std::random_device{}();
    while (m_isRunning) {
        pollfd ready{m_socket, POLLIN, 0};
        const int count = poll(&ready, 1, kWait);
        if (count < 0 && errno != EINTR) {
            EngineLog(LOG_IMSC, 3, "echo select error,%m\n");
            return;
        }
        if (count <= 0)
            continue;
        Packet packet(kPacketMax);
        const ssize_t size = recv(m_socket, packet.data(), packet.size(), 0);
        if (size <= 0)
            continue;
        packet.resize(size);
        if (packet.size() >= kSsrcOffset + sizeof(ssrc))        // else the endpoint takes the packet for its own
            std::copy_n(reinterpret_cast<const uint8_t*>(&ssrc), sizeof(ssrc), &packet[kSsrcOffset]);
        OnPacket(std::move(packet));
    }
}

// Packets go out at the pace at which the endpoint sends.
void CEchoTest::OnPacket(Packet packet)
{
    const size_t room = m_mode == ECHO_RETURN ? m_depth : m_mode == ECHO_RECORD ? kMaxHeld : 0;
    if (m_held.size() < room)
        m_held.push_back(std::move(packet));
    const bool isTime = m_mode == ECHO_PLAY || (m_mode == ECHO_RETURN && m_held.size() >= m_depth);
    if (isTime && !m_held.empty())
        ReturnOldest();
}

void CEchoTest::ReturnOldest()
{
    const Packet& packet = m_held.front();
    const sockaddr_in talk = Loopback(kTalkPort);
    const ssize_t sent =
        sendto(m_socket, packet.data(), packet.size(), 0, reinterpret_cast<const sockaddr*>(&talk), sizeof(talk));
    if (sent < 0)
        EngineLog(LOG_IMSC, 3, "echo send error,%zd,%m\n", sent);
    else
        m_held.pop_front();
}
