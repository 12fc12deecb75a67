// Sockets. CreateSocket takes the arguments of socket(); bind(), sendto() and the like take the object as their
// descriptor.
#pragma once

namespace ETL_SocketHelper {
class chSocket {
public:
    chSocket() = default;
    chSocket(const chSocket&) = delete;
    chSocket& operator=(const chSocket&) = delete;
    ~chSocket();
    bool CreateSocket(int family, int type, int protocol);
    bool IsValidSocket() const;
    void DestroySocket();
    // Length of one datagram, 0 when none came in time, -1 on an error.
    int SelectAndReceive(void* buffer, int size, int milliseconds);
    operator int() const;

private:
    int m_fd = -1;
};
using chSocketUDP = chSocket;
class chFD_SET {
public:
    explicit chFD_SET(int socket);

    // ---- Not called in this phone

    int writeSelect(int ms);        // 1 when writable, 0 when the time was up, -1 on an error

private:
    int m_fd;
};
}
using ETL_SocketHelper::chSocket, ETL_SocketHelper::chSocketUDP, ETL_SocketHelper::chFD_SET;
