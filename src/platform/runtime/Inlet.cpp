#include "Inlet.h"
#include <algorithm>
#include <array>
#include <cerrno>
#include <cstring>
#include <utility>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <sys/timerfd.h>
#include <unistd.h>
#include "IniStore.h"
#include "messages.h"

namespace ETL_MsgQueueHelper {

struct Inlet::Connection {
    explicit Connection(CDescriptor fd) : fd(std::move(fd)) {}
    CDescriptor fd;
};

// Keeps the connection open until the message is answered. Late answers are not sent: nobody reads them any more, so
// they would fill up the connection.
class Inlet::WireReply : public Reply {
public:
    WireReply(std::shared_ptr<Connection> connection, const Packet& question)
        : m_connection(std::move(connection)), m_serial(question.serial), m_until(question.until)
    {
    }
    void Answer(int value) override
    {
        const ReplyPacket packet{m_serial, value};
        if (Clock::now() < m_until)
            send(m_connection->fd, &packet, sizeof packet, MSG_NOSIGNAL | MSG_DONTWAIT);
    }

private:
    std::shared_ptr<Connection> m_connection;
    uint32_t m_serial;
    Clock::time_point m_until;
};

static void Watch(int set, int operation, int fd, uint32_t events, uint64_t key)
{
    epoll_event event{};
    event.events = events;
    event.data.u64 = key;
    epoll_ctl(set, operation, fd, &event);
}

// The thread counts as busy until it first calls Sleep.
Inlet::Inlet(int reader, uint64_t key)
    : m_reader(reader), m_key(key), m_connections(epoll_create1(EPOLL_CLOEXEC)),
      m_wake(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)),
      m_busy(timerfd_create(CLOCK_MONOTONIC, TFD_CLOEXEC | TFD_NONBLOCK)),
      m_buffer(new char[sizeof(Packet) + kMaxDataSize])
{
    if (!IsOpen())
        return;
    Watch(m_reader, EPOLL_CTL_ADD, m_connections, 0, m_key);
    Watch(m_reader, EPOLL_CTL_ADD, m_busy, EPOLLIN, m_key);
    SetBusy(true);
}

void Inlet::SetBusy(bool on)
{
    constexpr long kBusyNs = 2000000;
    const itimerspec time{{0, 0}, {0, on ? kBusyNs : 0}};
    timerfd_settime(m_busy, 0, &time, nullptr);
    m_isBusy = on;
    if (std::exchange(m_isReadByReader, false))
        Watch(m_reader, EPOLL_CTL_MOD, m_connections, 0, m_key);
}

void Inlet::Add(CDescriptor connection)
{
    std::lock_guard lock(m_reading);
    const int fd = connection;
    m_open[++m_lastConnection] = std::make_shared<Connection>(std::move(connection));
    Watch(m_connections, EPOLL_CTL_ADD, fd, EPOLLIN, m_lastConnection);
}

void Inlet::Close()
{
    std::lock_guard lock(m_reading);
    for (const int watched : {int(m_connections), int(m_busy)})
        epoll_ctl(m_reader, EPOLL_CTL_DEL, watched, nullptr);
    m_open.clear();
}

void Inlet::ReadAll(Mailbox& mailbox)
{
    std::lock_guard lock(m_reading);
    Read(mailbox);
}

void Inlet::ReadForThread(Mailbox& mailbox)
{
    std::lock_guard lock(m_reading);
    if (!m_isBusy)
        return;                                         // the thread has just gone to sleep
    if (!std::exchange(m_isReadByReader, true)) {
        Watch(m_reader, EPOLL_CTL_MOD, m_connections, EPOLLIN, m_key);
        const itimerspec never{};               // the timer may have been started again meanwhile
        timerfd_settime(m_busy, 0, &never, nullptr);
    }
    Read(mailbox);
}

void Inlet::Wake()
{
    const uint64_t one = 1;
    [[maybe_unused]] const ssize_t size = write(m_wake, &one, sizeof one);
}

void Inlet::Sleep(Clock::time_point until)
{
    {
        std::lock_guard lock(m_reading);
        SetBusy(false);
    }
    const auto left = std::max(until - Clock::now(), Clock::duration::zero());
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(left);
    const timespec time{seconds.count(), (left - seconds).count()};
    pollfd comes[] = {{m_connections, POLLIN, 0}, {m_wake, POLLIN, 0}};
    const bool isWoken = ppoll(comes, std::size(comes), &time, nullptr) > 0;
    m_hasMessages = isWoken && comes[0].revents;
    uint64_t calls;
    if (isWoken && comes[1].revents)
        [[maybe_unused]] const ssize_t size = read(m_wake, &calls, sizeof calls);
}

void Inlet::OnWake(Mailbox& mailbox)
{
    std::lock_guard lock(m_reading);
    if (m_hasMessages)
        Read(mailbox);
    SetBusy(true);
}

void Inlet::Read(Mailbox& mailbox)
{
    std::array<epoll_event, 64> events;
    const int count = epoll_wait(m_connections, events.data(), events.size(), 0);
    for (int i = 0; i < count; ++i) {
        const uint64_t connection = events[i].data.u64;
        const auto found = m_open.find(connection);
        if (found == m_open.end() || ReadMessages(found->second, mailbox))
            continue;
        epoll_ctl(m_connections, EPOLL_CTL_DEL, found->second->fd, nullptr);        // a pending reply may keep it open
        m_open.erase(found);
    }
}

// False at the end of the connection. ECONNRESET only means that the sender left a reply unread.
bool Inlet::ReadMessages(const std::shared_ptr<Connection>& from, Mailbox& mailbox)
{
    for (int i = 0; i < 256; ++i) {
        const ssize_t size = recv(from->fd, m_buffer.get(), sizeof(Packet) + kMaxDataSize, MSG_DONTWAIT);
        if (size < 0 && (errno == ECONNRESET || errno == EINTR))
            continue;
        if (size < 0)
            return errno == EAGAIN;
        if (size < static_cast<ssize_t>(sizeof(Packet)))
            return false;
        Packet packet;
        memcpy(&packet, m_buffer.get(), sizeof packet);
        const auto reply = packet.serial ? std::make_shared<WireReply>(from, packet) : nullptr;
        if (packet.id == TM_TASK_ACTION) {              // its parameter is a pointer, so no other process may send it
            if (reply)
                reply->Answer(0);
            continue;
        }
        msgObject msg(packet.id, packet.wParam, packet.lParam, static_cast<int>(size - sizeof packet),
                      m_buffer.get() + sizeof packet);
        IniExpectChanges();
        mailbox.Receive(std::move(msg), reply);
    }
    return true;
}

}
