// A UDP socket that accepts only one server: any port of its address at first, then the port of the first answer.
#pragma once
#include <sys/socket.h>
#include <optional>
#include <string>
#include "TftpPacket.h"

class CTftpSocket {
public:
    CTftpSocket() = default;
    ~CTftpSocket();
    CTftpSocket(const CTftpSocket&) = delete;
    CTftpSocket& operator=(const CTftpSocket&) = delete;

    int Open(const std::string& host, int port, bool useIPv6); // 0 or a DL_RESULT
    bool SendRequest(const TftpPacket& packet);                // to the port given to Open
    bool Send(const TftpPacket& packet);
    bool WaitForAnswer(int seconds); // without receiving it
    std::optional<TftpPacket> Receive(int seconds);
    void Discard(); // drops packets that are waiting

private:
    bool BindToRandomPort(int family);
    bool IsFromServer(sockaddr_storage& sender);

    int m_socket = -1;
    socklen_t m_addressLength = 0;
    sockaddr_storage m_requests{}; // where requests go
    sockaddr_storage m_server{};
    bool m_answered = false;
};
