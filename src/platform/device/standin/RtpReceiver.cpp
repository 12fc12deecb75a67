#include "RtpReceiver.h"

#include <algorithm>
#include <cstddef>
#include <string_view>
#include <netinet/in.h>

namespace {

constexpr int kPacketsAtOnce = 64;          // a flood must not hold up the other streams
constexpr int kSilence = 50;                // steps of 10 ms without a packet of the peer
constexpr int kLatestPackets = 10;          // a sequence number further back means that the sender has restarted

// Digit events of RFC 4733 as the engine counts them: 0 to 9, 10 to 13 A to D, 14 "*", 15 "#".
constexpr int kDigitIndex[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 14, 15, 10, 11, 12, 13};

// The address without its port, since a far end may send from another port than it listens on.
std::string_view HostOf(int family, const void* address)
{
    const auto* bytes = static_cast<const char*>(address);
    return family == AF_INET6 ? std::string_view(bytes + offsetof(sockaddr_in6, sin6_addr), sizeof(in6_addr))
                              : std::string_view(bytes + offsetof(sockaddr_in, sin_addr), sizeof(in_addr));
}

}

void CRtpReceiver::Begin()
{
    m_payloadType = -1;
    m_latest.reset();
    m_digitTime.reset();
    m_playout.Clear();
    m_silence = kSilence;
}

void CRtpReceiver::Receive(int socket, const stream_parm& parm, const SoundCodec* codec)
{
    uint8_t data[4096];
    const EptAddress& peer = parm.rtpAddress;
    m_silence = std::min(m_silence + 1, kSilence);
    for (int i = 0; i < kPacketsAtOnce; ++i) {
        sockaddr_storage sender = {};
        socklen_t length = sizeof sender;
        const ssize_t size =
            recvfrom(socket, data, sizeof data, MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&sender), &length);
        if (size < 0)
            return;
        const bool isPeer = HostOf(sender.ss_family, &sender) == HostOf(peer.family, peer.destination);
        if (isPeer)
            m_silence = 0;
        if (isPeer || m_silence == kSilence)
            Accept(data, static_cast<size_t>(size), parm, codec);
    }
}

void CRtpReceiver::Accept(const uint8_t* data, size_t size, const stream_parm& parm, const SoundCodec* codec)
{
    const auto packet = ReadRtpPacket(data, size);
    const EptDirection& expected = parm.direction[1];
    if (!packet || parm.cnxMode == 1 || parm.cnxMode == 3)
        return;
    if (expected.dtmfMode == 2 && packet->header.payloadType == expected.dtmfPayload) {
        if (!parm.srtp[1].enable)               // encrypted events would be read as random digits
            AcceptDigit(*packet);
        return;
    }
    if (packet->header.payloadType != m_payloadType) {
        m_payloadType = packet->header.payloadType;
        m_raise(EVENT_PAYLOAD_TYPE, m_payloadType);
    }
    if (codec && m_payloadType == expected.payload && !IsLate(packet->header))
        Play(*packet, *codec, codec->clock);
}

bool CRtpReceiver::IsLate(const RtpHeader& header)
{
    const int ahead = m_latest ? static_cast<int16_t>(header.sequence - m_latest->sequence) : 1;
    if (ahead <= 0 && ahead > -kLatestPackets && header.ssrc == m_latest->ssrc)
        return true;
    m_latest = header;
    return false;
}

void CRtpReceiver::AcceptDigit(const RtpPacket& packet)
{
    if (packet.size < 4 || packet.payload[0] >= std::size(kDigitIndex) || packet.header.timestamp == m_digitTime)
        return;
    m_digitTime = packet.header.timestamp;
    m_raise(EVENT_DIGIT, kDigitIndex[packet.payload[0]]);
}

void CRtpReceiver::Play(const RtpPacket& packet, const SoundCodec& codec, int rate)
{
    m_decoded.clear();
    codec.decode(packet.payload, packet.size, m_decoded);
    if (rate == 2 * kSampleRate)
        HalveRate(m_decoded);
    m_playout.Add(m_decoded);
}
