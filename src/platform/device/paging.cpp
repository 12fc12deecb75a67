/*
 * Forwards RTP pages between multicast groups and the media engine on one thread. Callers change
 * two lists under m_mutex: a Listen holds a socket joined to a group, a Stream the sockets of one
 * page; epoll wakes the thread when an input has data. The first packet on a quiet Listen makes
 * event 1, a long enough gap event 2, and its packets also go to the matching Streams. Events are
 * gathered under the lock and delivered after its release, so a callback may start or stop pages.
 * Init comes first, because watching a socket needs its epoll descriptor.
 */
#include "paging.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdarg>
#include <list>
#include <mutex>
#include <string>
#include <thread>
#include <vector>
#include <arpa/inet.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>
#include "DeviceLib.h"
#include "TextFormat.h"
#include "etlSocket.h"
#include "messageData.h"
#include "trace.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

// Senders send every 20 ms, but many pause while nobody speaks. One that has sent for kLongSpeech without a pause sends
// silence, too, so its page ends after a shorter gap.
constexpr std::chrono::milliseconds kSilence = 2s, kSilenceOfSteady = 500ms, kMaxPacketGap = 100ms, kLongSpeech = 15s;
constexpr int ERROR = 3, INFORMATION = 6;

bool SetAddress(sockaddr_in& address, const std::string& ip, int port)
{
    address = {};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    return port > 0 && port <= 65535 && inet_pton(AF_INET, ip.c_str(), &address.sin_addr) == 1;
}

template <class Value>
bool SetOption(int socket, int option, const Value& value)
{
    return setsockopt(socket, IPPROTO_IP, option, &value, sizeof value) == 0;
}

// The option must precede bind, which is what checks it. With `shared` 0 a second socket on the
// same address and port fails to bind.
bool OpenSocket(chSocketUDP& socket, const sockaddr_in& address, int shared = 0)
{
    return socket.CreateSocket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0) &&
           setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &shared, sizeof shared) == 0 &&
           bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
}

struct Packet {
    std::vector<uint8_t> data = std::vector<uint8_t>(65536);
    ssize_t size = 0;
    sockaddr_in sender = {};

    bool ReceiveFrom(int socket)
    {
        socklen_t length = sizeof sender;
        size = recvfrom(socket, data.data(), data.size(), MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&sender), &length);
        return size >= 0;
    }
    // 12 bytes are the fixed RTP header, and the top two bits hold version 2: 0x80 >> 6 = 2.
    // PayloadType reads the second byte, so call it only after this check.
    bool IsRtp() const { return size >= 12 && data[0] >> 6 == 2; }
    int PayloadType() const { return data[1] & 0x7f; }
};

struct Listen {
    PAGING_PARAM_T page = {};                   // as the callbacks get it
    chSocketUDP socket;
    bool active = false;
    in_addr_t sender = INADDR_ANY;              // of the page that is active
    Clock::time_point steadySince, lastPacket;

    // A sender steady from 0 s to 16 s passes the 15 s limit, and its page ends at 16.5 s. Had it
    // paused and resumed at 10 s, the steady run would be 6 s and the end 18 s.
    Clock::time_point End() const
    {
        return lastPacket + (lastPacket - steadySince > kLongSpeech ? kSilenceOfSteady : kSilence);
    }
    bool Open()
    {
        sockaddr_in group;
        EtlText own;
        ip_mreq membership;
        if (!SetAddress(group, textOf(page.remoteIP), page.remotePort) || !netGetLocalIPv4(own))
            return false;
        membership.imr_multiaddr = group.sin_addr;
        // Bound to the group, so that nothing else sent to this port arrives; others may listen to it too.
        return inet_pton(AF_INET, own, &membership.imr_interface) == 1 && OpenSocket(socket, group, 1) &&
               SetOption(socket, IP_MULTICAST_ALL, 0) && SetOption(socket, IP_ADD_MEMBERSHIP, membership);
    }
};

struct Stream {
    PAGING_PARAM_T page = {};
    chSocketUDP input;                          // outgoing only; an incoming page comes from its Listen
    chSocketUDP output;
    sockaddr_in target = {};

    bool Open() { return page.direction == 1 ? OpenIncoming() : OpenOutgoing(); }
    // A packet that cannot be sent at once is dropped: waiting would hold up the other pages, as
    // the thread has m_mutex here.
    void Send(const Packet& packet) const
    {
        sendto(output, packet.data.data(), packet.size, MSG_DONTWAIT, reinterpret_cast<const sockaddr*>(&target),
               sizeof target);
    }

private:
    // The media engine replies to the second port. Nobody reads there: the kernel drops what exceeds its buffer.
    bool OpenIncoming()
    {
        sockaddr_in source;
        return SetAddress(target, textOf(page.localIP), page.localPort) &&
               SetAddress(source, "0.0.0.0", page.secondPort) && OpenSocket(output, source);
    }

    bool OpenOutgoing()
    {
        sockaddr_in engine, own;
        if (!SetAddress(target, textOf(page.remoteIP), page.remotePort) ||
            !SetAddress(engine, "127.0.0.1", page.localPort) || !SetAddress(own, textOf(page.localIP), 1))
            return false;
        // SetAddress refuses port 0, so it was given 1; the 0 set here lets the kernel choose a
        // free port.
        own.sin_port = 0;
        return OpenSocket(input, engine) && OpenSocket(output, own) && SetOption(output, IP_MULTICAST_IF, own.sin_addr);
    }
};

bool IsSameAddress(const PAGING_PARAM_T& a, const PAGING_PARAM_T& b)
{
    return a.remotePort == b.remotePort && textOf(a.remoteIP) == textOf(b.remoteIP);
}

bool IsSamePage(const PAGING_PARAM_T& a, const PAGING_PARAM_T& b)
{
    return a.direction == b.direction && a.localPort == b.localPort && IsSameAddress(a, b);
}

class CPaging {
public:
    int Init();
    void Exit();
    void SetLevel(int level) { m_level = level; }
    void SetCallback(int event, void (*callback)(PAGING_PARAM_T*));

    int AddListen(const PAGING_PARAM_T& page);
    int RemoveListen(const PAGING_PARAM_T& page);
    int Start(const PAGING_PARAM_T& page);
    int Stop(const PAGING_PARAM_T& page);

private:
    struct Event {
        int number;
        PAGING_PARAM_T page;
    };
    using Events = std::vector<Event>;

    void Run();
    void WaitForPackets();
    void ServeListens(Events& events);
    void OnIncoming(Listen& listen, const Packet& packet, Events& events);
    void ServeStreams();
    void Call(Event& event);
    bool Watch(int fd);
    [[gnu::format(printf, 3, 4)]] void Log(int level, const char* format, ...);

    std::mutex m_mutex;                         // guards the lists and callbacks
    std::list<Listen> m_listens;
    std::list<Stream> m_streams;
    void (*m_callbacks[2])(PAGING_PARAM_T*) = {};
    std::atomic<int> m_level{INFORMATION};
    std::atomic<bool> m_isStopping{false};
    // epoll, since a socket that is closed while poll waits for it would keep its port until poll returns.
    int m_fdPoll = -1, m_fdWake = -1;
    Packet m_packet;                            // only for m_thread
    std::thread m_thread;
};

int CPaging::Init()
{
    m_fdPoll = epoll_create1(EPOLL_CLOEXEC);
    m_fdWake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    // If either call above failed, its descriptor is -1 and epoll_ctl fails too, so this one check
    // covers all three.
    if (!Watch(m_fdWake)) {
        close(m_fdWake);
        close(m_fdPoll);
        return -1;
    }
    m_isStopping = false;
    m_thread = std::thread(&CPaging::Run, this);
    return 0;
}

void CPaging::Exit()
{
    if (!m_thread.joinable())
        return;
    // Set before the wake-up; otherwise the thread could wake, still read false and wait again.
    // Only after the join are the lists and descriptors no longer in use by the thread.
    m_isStopping = true;
    eventfd_write(m_fdWake, 1);
    m_thread.join();
    m_streams.clear();
    m_listens.clear();
    close(m_fdWake);
    close(m_fdPoll);
}

// Level-triggered: a socket with packets left makes the next epoll_wait return at once, so serving
// one packet per pass is enough. Sockets may be added while the thread waits.
bool CPaging::Watch(int fd)
{
    epoll_event readable = {};
    readable.events = EPOLLIN;
    return epoll_ctl(m_fdPoll, EPOLL_CTL_ADD, fd, &readable) == 0;
}

void CPaging::SetCallback(int event, void (*callback)(PAGING_PARAM_T*))
{
    std::lock_guard lock(m_mutex);
    if (event == 1 || event == 2)
        m_callbacks[event - 1] = callback;
}

int CPaging::AddListen(const PAGING_PARAM_T& page)
{
    std::lock_guard lock(m_mutex);
    Listen& listen = m_listens.emplace_back();
    listen.page = page;
    if (!listen.Open() || !Watch(listen.socket)) {
        Log(ERROR, "cannot listen to %s:%d: %m", textOf(page.remoteIP).c_str(), page.remotePort);
        m_listens.pop_back();
        return -1;
    }
    return 0;
}

int CPaging::RemoveListen(const PAGING_PARAM_T& page)
{
    std::lock_guard lock(m_mutex);
    const size_t before = m_listens.size();
    // A page active on the address vanishes with its listen, and ServeListens makes no event 2 for
    // it.
    m_listens.remove_if([&](const Listen& listen) { return IsSameAddress(listen.page, page); });
    return m_listens.size() < before ? 0 : -1;
}

int CPaging::Start(const PAGING_PARAM_T& page)
{
    // Replaces an equal page, whose bound port could make the new bind fail. Stop locks m_mutex
    // itself, which is not recursive, so it must run before the lock is taken here.
    Stop(page);
    std::lock_guard lock(m_mutex);
    Stream& stream = m_streams.emplace_back();
    stream.page = page;
    if (!stream.Open() || (stream.input.IsValidSocket() && !Watch(stream.input))) {
        Log(ERROR, "cannot page %s:%d: %m", textOf(page.remoteIP).c_str(), page.remotePort);
        m_streams.pop_back();
        return -1;
    }
    return 0;
}

int CPaging::Stop(const PAGING_PARAM_T& page)
{
    std::lock_guard lock(m_mutex);
    m_streams.remove_if([&](const Stream& stream) { return IsSamePage(stream.page, page); });
    return 0;
}

void CPaging::Run()
{
    while (!m_isStopping) {
        WaitForPackets();
        Events events;
        {
            std::lock_guard lock(m_mutex);
            ServeListens(events);
            ServeStreams();
        }
        // Each event holds a copy of the page, so the listen may be removed meanwhile. Once Exit
        // has set m_isStopping, the events left over are dropped.
        for (Event& event : events)
            if (!m_isStopping)
                Call(event);
    }
}

void CPaging::WaitForPackets()
{
    auto until = Clock::time_point::max();
    {
        std::lock_guard lock(m_mutex);
        for (const Listen& listen : m_listens)
            if (listen.active)
                until = std::min(until, listen.End());
    }
    // Rounded up: with 0.4 ms left, rounding down would give a timeout of 0 and the loop would
    // spin until the end is reached.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(until - Clock::now());
    epoll_event any;
    // -1 waits without limit while no page is active. One event is enough, since the serving
    // methods try each input socket anyway.
    epoll_wait(m_fdPoll, &any, 1, until == Clock::time_point::max() ? -1 : std::max(0, static_cast<int>(left.count())));
    eventfd_t ignored;
    eventfd_read(m_fdWake, &ignored);
}

void CPaging::ServeListens(Events& events)
{
    for (Listen& listen : m_listens) {
        // Receives before testing the end, so an RTP packet already waiting prolongs the page even
        // if the thread is late. Datagrams that are not RTP are read and discarded.
        if (m_packet.ReceiveFrom(listen.socket) && m_packet.IsRtp())
            OnIncoming(listen, m_packet, events);
        if (listen.active && Clock::now() >= listen.End()) {
            listen.active = false;
            events.push_back({2, listen.page});
        }
    }
}

// Ignores other senders until the current page ends, since two voices in one stream are noise.
void CPaging::OnIncoming(Listen& listen, const Packet& packet, Events& events)
{
    if (listen.active && packet.sender.sin_addr.s_addr != listen.sender)
        return;
    listen.sender = packet.sender.sin_addr.s_addr;
    const auto now = Clock::now();
    // Must come before lastPacket changes. After packets at 0, 20 and 40 ms, one at 200 ms leaves
    // a gap of 160 ms, more than 100, and the steady run starts anew at 200.
    if (!listen.active || now - listen.lastPacket > kMaxPacketGap)
        listen.steadySince = now;
    listen.lastPacket = now;
    if (!listen.active) {
        listen.active = true;
        listen.page.direction = 1;
        // These fields stay in the listen, so event 2 reports the same sender and payload type as
        // event 1.
        listen.page.payloadType = packet.PayloadType();
        inet_ntop(AF_INET, &packet.sender.sin_addr, listen.page.senderIP, sizeof listen.page.senderIP);
        events.push_back({1, listen.page});
    }
    // Event 1 goes out only after this pass, so a stream that its callback starts gets packets
    // from a later pass on.
    for (const Stream& stream : m_streams)
        if (stream.page.direction == 1 && IsSameAddress(stream.page, listen.page))
            stream.Send(packet);
}

void CPaging::ServeStreams()
{
    for (const Stream& stream : m_streams)
        if (stream.input.IsValidSocket() && m_packet.ReceiveFrom(stream.input))
            stream.Send(m_packet);
}

void CPaging::Call(Event& event)
{
    Log(INFORMATION, "page %s:%d %s", textOf(event.page.remoteIP).c_str(), event.page.remotePort,
        event.number == 1 ? "begins" : "ends");
    void (*callback)(PAGING_PARAM_T*);
    {
        // Copied under the lock but called without it: a callback that starts or stops a page
        // would otherwise deadlock. It must not call paging_exit, which would join its own thread.
        std::lock_guard lock(m_mutex);
        callback = m_callbacks[event.number - 1];
    }
    if (callback)
        callback(&event.page);
}

void CPaging::Log(int level, const char* format, ...)
{
    if (level > m_level)
        return;
    va_list args;
    va_start(args, format);
    app_log(MODULE_TALK, level, "[PAGING] %s", FormatText(format, args).c_str());
    va_end(args);
}

// Never destroyed: paging_exit comes from the destructor of a static object.
CPaging& Paging()
{
    static auto* paging = new CPaging;
    return *paging;
}

}

int paging_init() { return Paging().Init(); }
void paging_exit() { Paging().Exit(); }
void paging_set_debug_level(int level) { Paging().SetLevel(level); }
void paging_set_event_callback(int event, void (*callback)(PAGING_PARAM_T*)) { Paging().SetCallback(event, callback); }
int paging_add_listen(PAGING_PARAM_T* param) { return Paging().AddListen(*param); }
int paging_remove_listen(PAGING_PARAM_T* param) { return Paging().RemoveListen(*param); }
int paging_start(PAGING_PARAM_T* param) { return Paging().Start(*param); }
// The reason makes no difference here, and the result is 0 even if no stream matched.
int paging_stop(PAGING_PARAM_T* param, STOPPAGE) { return Paging().Stop(*param); }
