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

constexpr int kFirstPort = 20000, kPortsOfPhone = 250, kPhones = 20;

static int g_port = kFirstPort;

int GetRtpEchoPort() { return g_port; }

void StartRtpEcho()
{
    for (int phone = 0; phone < kPhones; ++phone) {
        g_port = kFirstPort + phone * kPortsOfPhone;
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<uint16_t>(g_port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        CDescriptor echo(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0));
        if (bind(echo, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
            std::thread(Echo, std::move(echo)).detach();
            return;
        }
    }
    etlWarningMessage(false, __FILE__, __LINE__, "no port for the RTP echo, calls are silent: %s", strerror(errno));
}
