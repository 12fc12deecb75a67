#include "etlSocket.h"
#include <algorithm>
#include <cerrno>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include "etlBase.h"

namespace ETL_SocketHelper {

// Signals do not end the wait.
static int Wait(int fd, short events, int ms)
{
    const unsigned start = etlGetTickCount();
    for (;;) {
        const int left = ms - static_cast<int>(etlGetTickCount() - start);
        pollfd state{fd, events, 0};
        const int ready = poll(&state, 1, std::max(left, 0));
        if (ready >= 0 || errno != EINTR)
            return ready > 0 && (state.revents & POLLNVAL) ? -1 : ready;
    }
}

chSocket::~chSocket() { DestroySocket(); }

bool chSocket::CreateSocket(int family, int type, int protocol)
{
    DestroySocket();
    m_fd = socket(family, type | SOCK_CLOEXEC, protocol);
    return IsValidSocket();
}

bool chSocket::IsValidSocket() const { return m_fd >= 0; }

void chSocket::DestroySocket()
{
    if (m_fd >= 0)
        close(m_fd);
    m_fd = -1;
}

int chSocket::SelectAndReceive(void* buffer, int size, int milliseconds)
{
    if (!buffer || size < 0 || m_fd < 0)
        return -1;
    const int ready = Wait(m_fd, POLLIN, milliseconds);
    return ready > 0 ? static_cast<int>(recv(m_fd, buffer, size, MSG_DONTWAIT)) : ready;
}

chSocket::operator int() const { return m_fd; }

chFD_SET::chFD_SET(int socket) : m_fd(socket) {}
int chFD_SET::writeSelect(int ms) { return m_fd < 0 ? -1 : Wait(m_fd, POLLOUT, ms); }

}
