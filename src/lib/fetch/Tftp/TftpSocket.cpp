/*
 * Exchanges packets with one server over UDP. Open() looks up the host, creates the socket and
 * binds it, and has to succeed before the other methods are of use. SendRequest() forgets the port
 * learned so far; the first answer that Receive() accepts fixes a new one, and Send() uses it from
 * then on. m_addressLength, set by Open(), goes with each address handed to the system.
 */
#include "TftpSocket.h"
#include <netdb.h>
#include <netinet/in.h>
#include <unistd.h>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <memory>
#include <random>
#include "fetch.h"

static const int kBindTries = 31;
static const int kMaxDiscarded = 1000;
// Has room for the largest block offered and its header, 1432 + 4 bytes. recvfrom() cuts off what
// is longer.
static const size_t kLongestPacket = 2048;

static in_port_t& PortOf(sockaddr_storage& address)
{
    // The family must be filled in before the port is asked for.
    if (address.ss_family == AF_INET6)
        return reinterpret_cast<sockaddr_in6&>(address).sin6_port;
    return reinterpret_cast<sockaddr_in&>(address).sin_port;
}

CTftpSocket::~CTftpSocket()
{
    if (m_socket >= 0)
        close(m_socket);
}

bool CTftpSocket::BindToRandomPort(int family)
{
    std::random_device random;
    std::uniform_int_distribution<int> ports(1024, 65534);
    // A port may be taken already, so others are tried. The address stays zero, which stands for
    // any local one.
    for (int i = 0; i < kBindTries; i++) {
        sockaddr_storage local{};
        local.ss_family = sa_family_t(family);
        PortOf(local) = htons(uint16_t(ports(random)));
        if (bind(m_socket, reinterpret_cast<sockaddr*>(&local), m_addressLength) == 0)
            return true;
    }
    return false;
}

int CTftpSocket::Open(const std::string& host, int port, bool useIPv6)
{
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> found(dl_look_up_host(host.c_str(), useIPv6, SOCK_DGRAM),
                                                                   freeaddrinfo);
    if (!found)
        return DL_ERR_HOST;
    m_addressLength = found->ai_addrlen;
    memcpy(&m_requests, found->ai_addr, m_addressLength);
    PortOf(m_requests) = htons(uint16_t(port));
    m_socket = socket(found->ai_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    // A socket that could not be bound stays in m_socket, and the destructor closes it.
    return m_socket >= 0 && BindToRandomPort(found->ai_family) ? 0 : DL_ERR_SOCKET;
}

bool CTftpSocket::SendRequest(const TftpPacket& packet)
{
    // A TFTP server answers each request from a port of its own choosing, so a repeated request
    // must go to the original port and accept a new one.
    m_server = m_requests;
    m_answered = false;
    return Send(packet);
}

bool CTftpSocket::Send(const TftpPacket& packet)
{
    const std::string bytes = packet.Bytes();
    const ssize_t sent =
        sendto(m_socket, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&m_server), m_addressLength);
    if (sent == ssize_t(bytes.size()))
        return true;
    libd_log(LIBD_TFTP, LIBD_ERROR, "Send Error error! errno = %d ret = %zd send_size = %zu\n", errno, sent,
             bytes.size());
    return false;
}

bool CTftpSocket::WaitForAnswer(int seconds) { return dl_select(m_socket, 1, seconds) > 0; }

bool CTftpSocket::IsFromServer(sockaddr_storage& sender)
{
    // Before the first answer the sender's port is taken over, so that it cannot make the
    // comparison fail. If the address differs, m_answered stays false and the next sender's port
    // replaces this one.
    if (!m_answered)
        PortOf(m_server) = PortOf(sender);
    return memcmp(&m_server, &sender, m_addressLength) == 0;
}

std::optional<TftpPacket> CTftpSocket::Receive(int seconds)
{
    using Clock = std::chrono::steady_clock;
    std::string bytes(kLongestPacket, '\0');
    const auto end = Clock::now() + std::chrono::seconds(seconds);
    // With 0 seconds the socket is not even looked at.
    while (Clock::now() < end) {
        if (dl_select(m_socket, 1, seconds) <= 0) {
            libd_log(LIBD_TFTP, LIBD_ERROR, "Error Select! errno %d\n", errno);
            return std::nullopt;
        }
        sockaddr_storage sender{};
        socklen_t length = sizeof sender;
        // The packet that ended the wait may be gone by now, for instance because of a bad
        // checksum. MSG_DONTWAIT then gives EAGAIN instead of blocking, and the loop waits again.
        const ssize_t got =
            recvfrom(m_socket, bytes.data(), bytes.size(), MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&sender), &length);
        if (got < 0 && errno != EAGAIN && errno != EINTR) {
            libd_log(LIBD_TFTP, LIBD_ERROR, "Recvfrom error! errno %d\n", errno);
            return std::nullopt;
        }
        if (got >= 0 && IsFromServer(sender)) {
            m_answered = true;
            return TftpPacket::Parse(bytes.substr(0, size_t(got)));
        }
    }
    return std::nullopt;
}

void CTftpSocket::Discard()
{
    char byte;
    int count = 0;
    // Reading one byte removes the whole packet, and an empty one counts too. The limit ends the
    // loop even if packets keep coming.
    while (count < kMaxDiscarded && recv(m_socket, &byte, 1, MSG_DONTWAIT) >= 0)
        count++;
    libd_log(LIBD_TFTP, LIBD_INFO, "discarded %d packets\n", count);
}
