#include "RtpEcho.h"

#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <thread>
#include "Descriptor.h"
#include "etlBase.h"

static void Echo(CDescriptor socket)
{
    for (char packet[65536];;) {
        sockaddr_in sender{};
        socklen_t length = sizeof sender;
        const ssize_t size =
            recvfrom(socket, packet, sizeof packet, 0, reinterpret_cast<sockaddr*>(&sender), &length);
        if (size >= 0)
            sendto(socket, packet, size, 0, reinterpret_cast<const sockaddr*>(&sender), length);
    }
}

void StartRtpEcho()
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(kRtpEchoPort);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    CDescriptor echo(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0));
    const bool bound = bind(echo, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    etlWarningMessage(bound, __FILE__, __LINE__, "the phone will not hear itself, port %d: %s", kRtpEchoPort,
                      strerror(errno));
    if (bound)
        std::thread(Echo, std::move(echo)).detach();
}
