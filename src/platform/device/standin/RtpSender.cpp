#include "RtpSender.h"

#include <random>
#include <sys/socket.h>
#include "RtpPacket.h"

namespace {

constexpr int kLongestDigit = 0x7FFF;       // samples; doubled for wideband it still fits into an event
constexpr int kEndPackets = 3;              // the last packet of a digit is repeated in case it gets lost

size_t SamplesPerPacket(int32_t packetTime)
{
    return std::clamp((packetTime + kStepMs - 1) / kStepMs, 1, 20) * kStepSamples;
}

}

void CRtpSender::Begin(uint32_t sequence, uint32_t ssrc)
{
    std::random_device random;
    m_sequence = static_cast<uint16_t>(sequence - 1);
    m_ssrc = ssrc != 0 ? ssrc : random();
    m_firstTimestamp = random();
    Pause();
}

void CRtpSender::Pause()
{
    m_sound.clear();
    m_digit.reset();
    m_marker = true;
}

void CRtpSender::Send(int socket, const stream_parm& parm, const SoundCodec& codec, int64_t time,
                      const SoundStep& sound)
{
    m_sound.insert(m_sound.end(), sound.begin(), sound.end());
    const auto samples = m_sound.size();
    if (samples < SamplesPerPacket(parm.packetTime))
        return;

    const int unitsPerSample = codec.clock / kSampleRate;
    const int64_t begin = time + kStepSamples - static_cast<int64_t>(samples);
    RtpHeader header = {m_marker, static_cast<uint8_t>(parm.direction[0].payload & 0x7F), ++m_sequence,
                        m_firstTimestamp + static_cast<uint32_t>(begin * unitsPerSample), m_ssrc};
    m_packet.clear();
    if (m_digit) {
        if (m_digit->sent == 0)
            m_digit->timestamp = header.timestamp;
        header.marker = m_digit->sent == 0;
        header.timestamp = m_digit->timestamp;
        header.payloadType = static_cast<uint8_t>(parm.direction[0].dtmfPayload & 0x7F);
        AppendRtpHeader(m_packet, header);
        AppendDigit(static_cast<int>(samples), unitsPerSample);
    } else {
        AppendRtpHeader(m_packet, header);
        if (unitsPerSample == 2)
            DoubleRate(m_sound);
        codec.encode(m_sound, m_packet);
        m_marker = false;
    }
    m_sound.clear();

    // A packet that cannot be sent is lost, as on any network; the sequence numbers continue.
    const EptAddress& peer = parm.rtpAddress;
    sendto(socket, m_packet.data(), m_packet.size(), MSG_DONTWAIT | MSG_NOSIGNAL,
           reinterpret_cast<const sockaddr*>(peer.destination),
           static_cast<socklen_t>(std::clamp<int32_t>(peer.length, 0, sizeof peer.destination)));
}

void CRtpSender::StartDigit(int digit, int level, int milliseconds)
{
    const int64_t samples = milliseconds * int64_t{kSampleRate / 1000};
    const int wanted = samples < 0 ? kLongestDigit : static_cast<int>(std::clamp<int64_t>(samples, 1, kLongestDigit));
    m_digit = Digit{digit, std::clamp(-level, 0, 63), wanted, 0, 0, 0};
}

void CRtpSender::StopDigit()
{
    if (m_digit)
        m_digit->wanted = std::min(m_digit->wanted, m_digit->sent + kStepSamples);
}

void CRtpSender::AppendDigit(int samples, int unitsPerSample)
{
    Digit& digit = *m_digit;
    digit.sent = std::min(digit.sent + samples, digit.wanted);
    const bool end = digit.sent == digit.wanted;
    const int duration = digit.sent * unitsPerSample;
    for (const int byte : {digit.event, end ? digit.volume | 0x80 : digit.volume, duration >> 8, duration})
        m_packet.push_back(static_cast<uint8_t>(byte));
    if (end && ++digit.endPackets == kEndPackets)
        m_digit.reset();
}
