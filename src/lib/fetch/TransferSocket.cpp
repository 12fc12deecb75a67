#include <arpa/inet.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <netdb.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <memory>
#include <string>
#include <thread>
#include <utility>
#include "PeerWait.h"
#include "fetch.h"

int dl_select(int socket, int mode, int seconds)
{
    const int events = (mode & 1 ? POLLIN : 0) | (mode & 2 ? POLLOUT : 0);
    return WaitForSocket(socket, short(events), PeerClock::now() + std::chrono::seconds(seconds));
}

// Converts the address to IPv6: 127.0.0.1 becomes "::ffff:127.0.0.1".
static in6_addr ToIPv6(const sockaddr* address)
{
    if (address->sa_family == AF_INET6)
        return reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr;
    in6_addr unified{};
    unified.s6_addr[10] = unified.s6_addr[11] = 0xff;
    memcpy(unified.s6_addr + 12, &reinterpret_cast<const sockaddr_in*>(address)->sin_addr, 4);
    return unified;
}

static bool IsOwnAddress(const sockaddr* address)
{
    const in6_addr wanted = ToIPv6(address);
    const uint8_t* ipv4 = wanted.s6_addr + 12;
    if (IN6_IS_ADDR_LOOPBACK(&wanted) || IN6_IS_ADDR_UNSPECIFIED(&wanted) ||
        (IN6_IS_ADDR_V4MAPPED(&wanted) && (ipv4[0] == 127 || ipv4[0] == 0)))
        return true;
    ifaddrs* interfaces = nullptr;
    getifaddrs(&interfaces);
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> all(interfaces, freeifaddrs);
    for (const ifaddrs* each = interfaces; each; each = each->ifa_next) {
        const sockaddr* own = each->ifa_addr;
        if (!own || (own->sa_family != AF_INET && own->sa_family != AF_INET6))
            continue;
        const in6_addr unified = ToIPv6(own);
        if (IN6_ARE_ADDR_EQUAL(&unified, &wanted))
            return true;
    }
    return false;
}

static bool IsOwn(const addrinfo* addresses)
{
    for (; addresses; addresses = addresses->ai_next)
        if (IsOwnAddress(addresses->ai_addr))
            return true;
    return false;
}

static thread_local bool g_forbidOwnHosts = false;
bool dl_forbid_own_hosts(bool forbid) { return std::exchange(g_forbidOwnHosts, forbid); }

bool dl_is_own_host(const char* host)
{
    const bool forbidden = dl_forbid_own_hosts(false);
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> found(dl_look_up_host(host, 1, SOCK_STREAM), freeaddrinfo);
    dl_forbid_own_hosts(forbidden);
    return IsOwn(found.get());
}

// A DNS lookup, which cannot be interrupted.
struct LookUp {
    LookUp(const char* host, const addrinfo& wanted) : host(host), wanted(wanted) {}
    LookUp(const LookUp&) = delete;
    LookUp& operator=(const LookUp&) = delete;
    ~LookUp()
    {
        if (found)
            freeaddrinfo(found);
        close(answered);
    }

    const std::string host;
    const addrinfo wanted;
    addrinfo* found = nullptr;
    std::atomic<int> result{EAI_AGAIN}; // written last
    const int answered = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
};

// getaddrinfo on a thread of its own, so that a cancelled transfer need not wait for it.
static int LookUpHost(const char* host, const addrinfo& wanted, addrinfo** found)
{
    const auto lookup = std::make_shared<LookUp>(host, wanted);
    std::thread([lookup] {
        lookup->result = getaddrinfo(lookup->host.c_str(), nullptr, &lookup->wanted, &lookup->found);
        eventfd_write(lookup->answered, 1);
    }).detach();
    if (WaitForSocket(lookup->answered, POLLIN, PeerClock::now() + std::chrono::hours(1)) <= 0)
        return EAI_AGAIN;
    const int result = lookup->result;
    *found = std::exchange(lookup->found, nullptr);
    return result;
}

addrinfo* dl_look_up_host(const char* host, int ipv6_allowed, int socket_type)
{
    addrinfo wanted{};
    wanted.ai_flags = AI_NUMERICHOST;
    wanted.ai_family = ipv6_allowed ? AF_UNSPEC : AF_INET;
    wanted.ai_socktype = socket_type;
    addrinfo* found = nullptr;
    int result = getaddrinfo(host, nullptr, &wanted, &found);
    if (result == EAI_NONAME && host) {
        wanted.ai_flags = 0;
        result = LookUpHost(host, wanted, &found);
    }
    if (result != 0) {
        libd_log(LIBD_COMMON, LIBD_ERROR, "getaddrinfo: %s\n", gai_strerror(result));
        return nullptr;
    }
    if (!g_forbidOwnHosts || !IsOwn(found))
        return found;
    libd_log(LIBD_COMMON, LIBD_ERROR, "no connection to %s, which is this machine\n", host);
    freeaddrinfo(found);
    return nullptr;
}

static void SetPort(sockaddr* address, int port)
{
    if (address->sa_family == AF_INET6)
        reinterpret_cast<sockaddr_in6*>(address)->sin6_port = htons(uint16_t(port));
    else
        reinterpret_cast<sockaddr_in*>(address)->sin_port = htons(uint16_t(port));
}

static void LogAddress(const addrinfo& address, int port)
{
    char text[NI_MAXHOST] = "";
    getnameinfo(address.ai_addr, address.ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
    libd_log(LIBD_COMMON, LIBD_NOTICE, "Connecting IP = %s, Port = %d\n", text, port);
}

static bool ConnectWithin(int socket, const addrinfo& address, int seconds, int& problem)
{
    const int flags = fcntl(socket, F_GETFL);
    if (seconds > 0)
        fcntl(socket, F_SETFL, flags | O_NONBLOCK);
    if (connect(socket, address.ai_addr, address.ai_addrlen) != 0) {
        problem = errno;
        if (problem != EINPROGRESS)
            return false;
        if (dl_select(socket, 2, seconds) <= 0)
            return false;
        socklen_t size = sizeof problem;
        getsockopt(socket, SOL_SOCKET, SO_ERROR, &problem, &size);
        if (problem != 0)
            return false;
    }
    fcntl(socket, F_SETFL, flags);
    return true;
}

// The connected socket, or -1.
static int ConnectTo(const addrinfo& address, int port, int timeout)
{
    const int socket = ::socket(address.ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (socket < 0) {
        libd_log(LIBD_COMMON, LIBD_ERROR, "Create Socket Error\n");
        return -1;
    }
    SetPort(address.ai_addr, port);
    LogAddress(address, port);
    int problem = 0;
    if (ConnectWithin(socket, address, timeout, problem))
        return socket;
    libd_log(LIBD_COMMON, LIBD_ERROR, "Connect Failed! ret %d, errno %d timeout %d error %d\n", -1, errno, timeout,
             problem);
    close(socket);
    return -1;
}

int dl_connect(const char* host, int port, int ipv6_allowed, int timeout_seconds)
{
    libd_log(LIBD_COMMON, LIBD_NOTICE, "Connecting %s:%d\n", host, port);
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> addresses(dl_look_up_host(host, ipv6_allowed, SOCK_STREAM),
                                                                       freeaddrinfo);
    if (!addresses)
        return DL_ERR_HOST;
    for (const addrinfo* address = addresses.get(); address; address = address->ai_next) {
        const int socket = ConnectTo(*address, port, timeout_seconds);
        if (socket >= 0)
            return socket;
    }
    return DL_ERR_CONNECT;
}
