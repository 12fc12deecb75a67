/*
 * Carries messages between processes over Unix sockets, one listening socket for each announced
 * thread, named by its task id in the runtime folder. Announce publishes the socket, hands it to
 * the Reader and then enters the id in the name's symbolic link; Withdraw takes these back.
 * Senders get ids from Find and pass them to Post or Send, which write through the calling
 * thread's own Connections and so need no lock. On the receiving side, one detached thread waits
 * on an epoll set, accepts connections into an Inlet and lets that read for the receiver's
 * Mailbox.
 */
#include "Wire.h"
#include <algorithm>
#include <array>
#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstring>
#include <dirent.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/uio.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>
#include <unordered_map>
#include <utility>
#include "Inlet.h"
#include "ProcessLock.h"

namespace ETL_MsgQueueHelper {

const std::string& RuntimeFolder()
{
    // Made once and not freed, so the reference stays valid even in destructors of static objects.
    static const auto* folder = [] {
        auto* path = new std::string("/tmp/zideve-" + std::to_string(getuid()));
        mkdir(path->c_str(), 0700);
        struct stat info {};
        // The result of mkdir is ignored because the folder may exist already; this check decides.
        // lstat does not follow a symbolic link, so a link in place of the folder is refused, and
        // so is mode 0750, since 0750 & 077 is 050.
        if (lstat(path->c_str(), &info) != 0 || !S_ISDIR(info.st_mode) || info.st_uid != getuid() ||
            (info.st_mode & 077)) {
            fprintf(stderr, "%s must be a folder that only this user can enter\n", path->c_str());
            _exit(1);
        }
        return path;
    }();
    return *folder;
}

namespace Wire {

int g_sendTimeoutMs = 10000;

namespace {

constexpr int kNoDescriptorMs = 20;                     // until the next try
constexpr char kNamesLock[] = "TaskNames";              // several processes may change a name's link

std::string SocketPath(const std::string& entry) { return RuntimeFolder() + "/" + entry; }

std::string LinkPath(std::string name)
{
    // The "@" keeps names apart from task ids: a thread named "12" has the link "@12", while "12"
    // is the socket of task 12. A slash would lead into another folder.
    std::replace(name.begin(), name.end(), '/', '_');
    return SocketPath("@" + name);
}

sockaddr_un Address(const std::string& path)
{
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // Copies at most one byte less than the field holds, so the zeroed rest ends the path.
    path.copy(address.sun_path, sizeof address.sun_path - 1);
    return address;
}

// Sequenced packets keep message boundaries: what one sendmsg writes arrives as one packet, which
// lets WaitForReply recognise a reply by its size.
CDescriptor MakeSocket() { return CDescriptor(socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0)); }

// Waits until the descriptor is ready, also across signals. False on a timeout.
bool WaitFor(int fd, short event, Clock::time_point until)
{
    for (;;) {
        // Computed anew after each signal, so that interruptions do not prolong the wait. Rounding
        // up turns 0.4 ms into 1 instead of a poll that returns at once. A deadline in the past
        // still gets one poll without waiting.
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(until - Clock::now()).count();
        pollfd state{fd, event, 0};
        const int ready = poll(&state, 1, static_cast<int>(std::clamp<long long>(left, 0, INT_MAX)));
        if (ready >= 0 || errno != EINTR)
            return ready > 0;
    }
}

// Accepts the connections of other processes, and reads their messages for busy threads.
class Reader {
public:
    static Reader& Get()
    {
        // Not deleted, because the detached thread uses it until the process ends.
        static auto* reader = new Reader;
        return *reader;
    }

    void Add(unsigned taskId, CDescriptor listener, std::shared_ptr<Mailbox> mailbox)
    {
        epoll_event event{};
        event.events = EPOLLIN;
        event.data.u64 = KeyOf(taskId) | kIsListener;
        // Serve takes the same lock, so an event that arrives right after epoll_ctl finds the map
        // entry. The descriptor must be registered before it is moved into that entry.
        std::lock_guard lock(m_mutex);
        epoll_ctl(m_epoll, EPOLL_CTL_ADD, listener, &event);
        m_receivers[taskId] = std::make_shared<Receiver>(Receiver{std::move(listener), std::move(mailbox), nullptr});
    }

    void Remove(unsigned taskId)
    {
        std::lock_guard lock(m_mutex);
        const auto found = m_receivers.find(taskId);
        if (found == m_receivers.end())
            return;
        // Taken out explicitly, since Serve may still hold the receiver and so keep the listener
        // open for a while. An event that was already fetched finds no entry in Serve and is
        // dropped.
        epoll_ctl(m_epoll, EPOLL_CTL_DEL, found->second->listener, nullptr);
        if (found->second->inlet)
            found->second->inlet->Close();
        m_receivers.erase(found);
    }

private:
    struct Receiver {
        CDescriptor listener;
        std::shared_ptr<Mailbox> mailbox;
        std::shared_ptr<Inlet> inlet;                   // null before the first connection
    };

    static constexpr uint64_t kIsListener = 1;
    // The lowest bit tells the two sources of a thread apart: task 5 has key 10 for its inlet and
    // 11 for its listener.
    static uint64_t KeyOf(unsigned taskId) { return uint64_t{taskId} << 1; }

    Reader() : m_epoll(epoll_create1(EPOLL_CLOEXEC))
    {
        // The members are initialised before this body runs, so the thread finds them all ready.
        std::thread([this] { Run(); }).detach();
    }

    [[noreturn]] void Run()
    {
        std::array<epoll_event, 64> events;
        for (;;) {
            // When a signal interrupts the wait, count is -1 and the loop below does nothing.
            const int count = epoll_wait(m_epoll, events.data(), events.size(), -1);
            for (int i = 0; i < count; ++i)
                if (!Serve(events[i].data.u64))
                    usleep(kNoDescriptorMs * 1000);     // the connecting process keeps waiting
        }
    }

    // False when there is no descriptor for a connection.
    bool Serve(uint64_t key)
    {
        std::unique_lock lock(m_mutex);
        const auto found = m_receivers.find(static_cast<unsigned>(key >> 1));
        if (found == m_receivers.end())
            return true;
        // This reference keeps the receiver alive if Remove erases it during the unlocked read
        // below.
        const std::shared_ptr<Receiver> receiver = found->second;
        if (key & kIsListener)
            return Accept(*receiver, key & ~kIsListener);
        // Reading happens without the lock, so that Add and Remove need not wait for it. A key
        // without the listener bit belongs to an inlet, so the pointer is set here.
        lock.unlock();
        receiver->inlet->ReadForThread(*receiver->mailbox);
        return true;
    }

    bool Accept(Receiver& receiver, uint64_t inletKey)
    {
        // The inlet is made with the first connection and stored only if it is open. After a
        // failure the connection remains pending and the next event tries again.
        if (!receiver.inlet) {
            const auto inlet = std::make_shared<Inlet>(m_epoll, inletKey);
            if (!inlet->IsOpen())
                return false;
            receiver.inlet = inlet;
            receiver.mailbox->SetInlet(inlet);
        }
        CDescriptor fd(accept4(receiver.listener, nullptr, nullptr, SOCK_CLOEXEC));
        // Only a lack of descriptors calls for a pause. Other failures, such as a connection
        // aborted before it was accepted, count as served.
        if (!fd)
            return errno != EMFILE && errno != ENFILE;
        receiver.inlet->Add(std::move(fd));
        return true;
    }

    std::mutex m_mutex;
    CDescriptor m_epoll;
    std::unordered_map<unsigned, std::shared_ptr<Receiver>> m_receivers;
};

// The connections of one sending thread, one to each thread that it has written to.
class Connections {
public:
    // Connects if necessary. -1 when the thread is gone; then removes its socket.
    int Get(unsigned taskId)
    {
        auto found = m_open.find(taskId);
        if (found != m_open.end()) {
            if (!IsClosed(found->second))
                return found->second;
        }
        // This also erases the closed entry found above. Otherwise emplace would keep it and
        // return the dead descriptor.
        DropClosed();
        const std::string path = SocketPath(std::to_string(taskId));
        const sockaddr_un address = Address(path);
        const timeval patience{g_sendTimeoutMs / 1000, 0};  // limits connect() when the backlog is full
        CDescriptor fd = MakeSocket();
        setsockopt(fd, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
        if (connect(fd, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
            // Refused means that the socket file exists but nobody listens, as after a killed
            // process. Other errors leave the file in place.
            if (errno == ECONNREFUSED)
                unlink(path.c_str());
            return -1;
        }
        return m_open.emplace(taskId, std::move(fd)).first->second;
    }

    // Returns the connection used; -1 if the thread is gone or its process has not read in time.
    int Write(unsigned taskId, const Packet& packet, int size, const void* data)
    {
        if (size > kMaxDataSize)
            return -1;
        iovec parts[] = {{const_cast<Packet*>(&packet), sizeof packet}, {const_cast<void*>(data), 0}};
        // Without data the second part has length 0, and the message consists of the packet alone.
        parts[1].iov_len = data && size > 0 ? size : 0;
        msghdr message{};
        message.msg_iov = parts;
        message.msg_iovlen = 2;
        const auto open = m_open.find(taskId);
        if (open != m_open.end()) {
            if (Write(open->second, message, packet.until))
                return open->second;
            // These two mean that the receiver has closed the connection, so a new one is worth a
            // try. After a timeout the thread may still exist but does not read, and reconnecting
            // would only extend the wait.
            if (errno != EPIPE && errno != ECONNRESET)
                return -1;
        }
        const int fd = Get(taskId);             // reconnects if it was closed
        return fd >= 0 && Write(fd, message, packet.until) ? fd : -1;
    }

    // Skips 0 when the counter wraps, because Post sends 0 for messages that await no reply: after
    // 4294967295 comes 1.
    uint32_t NextSerial() { return ++m_serial ? m_serial : ++m_serial; }

private:
    // Drops connections to ended threads, since they would pile up in a long-lived thread.
    void DropClosed()
    {
        for (auto open = m_open.begin(); open != m_open.end();)
            open = IsClosed(open->second) ? m_open.erase(open) : std::next(open);
    }
    static bool IsClosed(int fd)
    {
        pollfd state{fd, POLLRDHUP, 0};
        // Asks without waiting, and only for a hang-up or an error, so unread replies do not make
        // a connection count as closed.
        return poll(&state, 1, 0) != 0;
    }

    static bool Write(int fd, const msghdr& message, Clock::time_point until)
    {
        // A full buffer gives EAGAIN instead of blocking, so WaitFor can keep to the deadline. A
        // packet is sent whole or not at all, hence the retry with the same message. MSG_NOSIGNAL
        // turns a fatal SIGPIPE into the EPIPE that the caller checks.
        while (sendmsg(fd, &message, MSG_NOSIGNAL | MSG_DONTWAIT) < 0)
            if (errno != EAGAIN || !WaitFor(fd, POLLOUT, until))
                return false;
        return true;
    }

    std::unordered_map<unsigned, CDescriptor> m_open;
    uint32_t m_serial = 0;
};

// The connections of the calling thread, closed when it ends. On the main thread, static objects may still post in
// their destructors after that; their connections end with the process.
Connections& OfThisThread()
{
    // A plain pointer can still be used after the closer has run. As the closer leaves it null, a
    // late call makes a new object instead of using the deleted one.
    static thread_local Connections* connections = nullptr;
    static thread_local struct Closer {
        ~Closer() { delete std::exchange(connections, nullptr); }
    } closer;
    if (!connections)
        connections = new Connections;
    return *connections;
}

// Writes the ids of the name's threads into its symbolic link, the newest first. Leaves out threads without a socket,
// since they have ended.
bool SetOwners(const std::string& name, const std::vector<unsigned>& owners)
{
    // The caller holds the names lock and passes at least one owner, since the first one names the
    // temporary link. Owners 7 and 5, both with sockets, give the target "7 5".
    std::string target;
    for (const unsigned owner : owners)
        if (access(SocketPath(std::to_string(owner)).c_str(), F_OK) == 0)
            target += (target.empty() ? "" : " ") + std::to_string(owner);
    const std::string link = LinkPath(name), fresh = SocketPath("." + std::to_string(owners.front()));
    if (target.empty())
        return unlink(link.c_str()) == 0;
    unlink(fresh.c_str());
    // Renaming over the old link lets Find, which takes no lock, see either the old list or the
    // new one.
    return symlink(target.c_str(), fresh.c_str()) == 0 && rename(fresh.c_str(), link.c_str()) == 0;
}

int WaitForReply(int fd, uint32_t serial, Clock::time_point until)
{
    while (WaitFor(fd, POLLIN, until)) {
        ReplyPacket reply{};
        const ssize_t size = recv(fd, &reply, sizeof reply, MSG_DONTWAIT);
        if (size == 0 || (size < 0 && errno != EAGAIN))
            return 0;
        // Another serial belongs to an earlier Send that gave up: while 4 is awaited, a late reply
        // to 3 is dropped here. The result 0 can be a reply, a timeout or a closed connection.
        if (size == sizeof reply && reply.serial == serial)
            return reply.value;
    }
    return 0;
}

}

bool Announce(unsigned taskId, const std::string& name, std::shared_ptr<Mailbox> mailbox)
{
    const std::string entry = std::to_string(taskId), path = SocketPath(entry), hidden = SocketPath("." + entry);
    const sockaddr_un address = Address(hidden);
    CDescriptor listener = MakeSocket();
    // The socket gets its visible name only once it listens. A sender that found it earlier would
    // be refused, and Get would then delete it. The rename also replaces a socket left by an ended
    // thread with the same id.
    if (bind(listener, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 ||
        listen(listener, 1024) != 0 || rename(hidden.c_str(), path.c_str()) != 0) {
        unlink(hidden.c_str());
        return false;
    }
    Reader::Get().Add(taskId, std::move(listener), std::move(mailbox));
    // Held from reading the list to writing it, or two threads announcing the same name at once
    // could lose one entry.
    const ProcessLock lock(kNamesLock);
    std::vector<unsigned> owners = Find(name.c_str());
    owners.insert(owners.begin(), taskId);
    return SetOwners(name, owners);
}

void Withdraw(unsigned taskId, const std::string& name)
{
    Reader::Get().Remove(taskId);
    // Must precede SetOwners, which drops an id because its socket is missing: "12 9" becomes "9"
    // when 12 withdraws.
    unlink(SocketPath(std::to_string(taskId)).c_str());
    const ProcessLock lock(kNamesLock);
    const std::vector<unsigned> owners = Find(name.c_str());
    if (std::find(owners.begin(), owners.end(), taskId) != owners.end())
        SetOwners(name, owners);
}

std::vector<unsigned> Find(const char* name)
{
    char target[PATH_MAX] = {};
    // readlink adds no terminator, so one byte of the zeroed buffer is kept back. A missing link
    // gives an empty list.
    if (readlink(LinkPath(name ? name : "").c_str(), target, sizeof target - 1) <= 0)
        return {};
    std::vector<unsigned> owners;
    char* next = target;
    // "12 9" yields 12, then 9, then 0 at the end of the text, which stops the loop.
    while (const unsigned long owner = strtoul(next, &next, 10))
        owners.push_back(static_cast<unsigned>(owner));
    return owners;
}

bool IsAlive(unsigned taskId) { return OfThisThread().Get(taskId) >= 0; }

std::vector<unsigned> FindOtherThreads(const std::vector<unsigned>& own)
{
    std::vector<unsigned> others;
    DIR* folder = opendir(RuntimeFolder().c_str());
    while (const dirent* entry = folder ? readdir(folder) : nullptr) {
        char* end = nullptr;
        const auto taskId = static_cast<unsigned>(strtoul(entry->d_name, &end, 10));
        // The number must fill the whole name: "12" is taken, while "@12" and ".12" convert to 0.
        if (taskId && !*end && std::find(own.begin(), own.end(), taskId) == own.end())
            others.push_back(taskId);
    }
    if (folder)
        closedir(folder);
    return others;
}

Clock::time_point SendDeadline() { return Clock::now() + std::chrono::milliseconds(g_sendTimeoutMs); }

bool Post(unsigned taskId, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data,
          Clock::time_point until)
{
    return OfThisThread().Write(taskId, {id, 0, wParam, lParam, until}, size, data) >= 0;
}

int Send(unsigned taskId, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data, int milliseconds)
{
    // One deadline covers both the writing and the wait for the reply, which comes back on the
    // connection that Write returns.
    const auto until = Clock::now() + std::chrono::milliseconds(milliseconds);
    const uint32_t serial = OfThisThread().NextSerial();
    const int fd = OfThisThread().Write(taskId, {id, serial, wParam, lParam, until}, size, data);
    return fd >= 0 ? WaitForReply(fd, serial, until) : 0;
}

}

}
