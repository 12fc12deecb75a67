#include <arpa/inet.h>
#include <fcntl.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <cerrno>
#include <chrono>
#include <memory>
#include <string>
#include "fetch.h"

int dl_select(int socket, int mode, int seconds)
{
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::seconds(seconds);
    pollfd waiting{socket, short((mode & 1 ? POLLIN : 0) | (mode & 2 ? POLLOUT : 0)), 0};
    for (;;) {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now()).count();
        const int ready = poll(&waiting, 1, left > 0 ? int(left) : 0);
        if (ready >= 0 || errno != EINTR)
            return ready;
    }
}

addrinfo* dl_look_up_host(const char* host, int ipv6_allowed, int socket_type)
{
    addrinfo wanted{};
    wanted.ai_family = ipv6_allowed ? AF_UNSPEC : AF_INET;
    wanted.ai_socktype = socket_type;
    addrinfo* found = nullptr;
    const int result = getaddrinfo(host, nullptr, &wanted, &found);
    if (result == 0)
        return found;
    libd_log(LIBD_COMMON, LIBD_ERROR, "getaddrinfo: %s\n", gai_strerror(result));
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
