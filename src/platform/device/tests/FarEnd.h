// The far end of a call, on the loopback interface.
#pragma once
#include <arpa/inet.h>
#include <cstring>
#include <string>
#include <vector>
#include <sys/socket.h>
#include "Descriptor.h"
#include "standin/RtpPacket.h"
#include "ept.h"

// Owns both sockets of the connection: the near one is lent to the device by number in the stream
// block, the far one is read and written by the test. The object therefore has to outlive the
// streams that use it.
class CFarEnd {
public:
    struct Received {
        RtpHeader header;
        std::string payload;
    };

    // A stream block that sends to this far end; codec 0 with payload type 0 is PCMU.
    stream_parm Block(int codec, int payloadType) const
    {
        stream_parm parm = {};
        parm.codec = codec;
        parm.packetTime = 20;
        parm.sequence[0] = 1;
        for (auto& direction : parm.direction)
            direction = {2, codec, payloadType, 12, 101, {}};
        parm.rtpSocket = m_near;
        parm.rtpAddress.family = AF_INET;
        parm.rtpAddress.length = sizeof(sockaddr_in);
        // The system chose the port, so the address has to be asked from the socket.
        const sockaddr_in address = AddressOf(m_far);
        memcpy(parm.rtpAddress.destination, &address, sizeof address);
        return parm;
    }

    // Advances the clock by 160 ticks for each packet, which is 20 ms at 8000 Hz; the first packet
    // has time 160.
    void Send(int payloadType, const std::string& payload) { Send(payloadType, payload, m_time += 160); }
    // With a time of its own, for packets that don't follow the regular clock. The sequence number
    // still advances, starting at 1 and wrapping after 65535.
    void Send(int payloadType, const std::string& payload, uint32_t time)
    {
        std::vector<uint8_t> packet;
        AppendRtpHeader(packet, {false, static_cast<uint8_t>(payloadType), ++m_sequence, time, 7});
        packet.insert(packet.end(), payload.begin(), payload.end());
        SendBytes(packet);
    }
    // Sends the bytes unchanged, so they needn't form a valid RTP packet.
    void SendBytes(const std::vector<uint8_t>& bytes)
    {
        const sockaddr_in address = AddressOf(m_near);
        sendto(m_far, bytes.data(), bytes.size(), 0, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    }

    // Takes everything that has arrived and never waits, so the result may be empty. Datagrams
    // that aren't RTP are dropped, and an empty one doesn't end the loop, because only a negative
    // size does.
    std::vector<Received> Receive() const
    {
        std::vector<Received> all;
        uint8_t data[4096];
        for (ssize_t size; (size = recv(m_far, data, sizeof data, MSG_DONTWAIT)) >= 0;)
            if (const auto packet = ReadRtpPacket(data, static_cast<size_t>(size)))
                all.push_back({packet->header, {reinterpret_cast<const char*>(packet->payload), packet->size}});
        return all;
    }

    void AttachAsStranger(const CFarEnd& other) // to the same near end, from another host
    {
        // The duplicate refers to the same socket, yet each object closes its own descriptor.
        m_near = CDescriptor(dup(other.m_near));
        m_far = Open(INADDR_LOOPBACK + 1);
    }
    void CloseNear() { m_near.Close(); }
    int Socket() const { return m_far; }

private:
    static CDescriptor Open(in_addr_t host = INADDR_LOOPBACK)
    {
        CDescriptor socket(::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0));
        // Port 0 lets the system pick a free one, so several far ends can exist at once.
        const sockaddr_in address = {AF_INET, 0, {htonl(host)}, {}};
        bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address);
        return socket;
    }
    static sockaddr_in AddressOf(const CDescriptor& socket)
    {
        sockaddr_in address = {};
        socklen_t length = sizeof address;
        getsockname(socket, reinterpret_cast<sockaddr*>(&address), &length);
        return address;
    }

    CDescriptor m_near = Open(), m_far = Open();
    uint16_t m_sequence = 0;
    uint32_t m_time = 0;
};
