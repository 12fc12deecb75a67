#pragma once

namespace ETL_SocketHelper {
class chSocket {
public:
    ~chSocket();
    bool CreateSocket(int family, int type, int protocol);
    bool IsValidSocket() const;
    void DestroySocket();
    int SelectAndReceive(void* buffer, int size, int milliseconds);
    operator int() const;
};
using chSocketUDP = chSocket;
class chFD_SET {
public:
    explicit chFD_SET(int socket);
    int writeSelect(int ms);
};
}
using ETL_SocketHelper::chSocket, ETL_SocketHelper::chSocketUDP, ETL_SocketHelper::chFD_SET;
