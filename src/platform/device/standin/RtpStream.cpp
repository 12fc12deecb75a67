#include "RtpStream.h"

#include <fcntl.h>

bool CRtpStream::Configure(const stream_parm& parm)
{
    CDescriptor socket;
    if (parm.rtpSocket != 0) {
        socket = CDescriptor(fcntl(parm.rtpSocket, F_DUPFD_CLOEXEC, 3));
        if (!socket)
            return false;
    }
    if (socket && !m_socket) {
        m_sender.Begin(parm.sequence[0], parm.ssrc[0]);
        m_receiver.Begin();
    }
    m_socket = std::move(socket);
    m_parm = parm;
    return true;
}

const SoundCodec* CRtpStream::Codec() const
{
    return m_parm.srtp[0].enable || m_parm.srtp[1].enable ? nullptr : FindSoundCodec(m_parm.codec);
}

SoundStep CRtpStream::Receive()
{
    if (m_socket)
        m_receiver.Receive(m_socket, m_parm, Codec());
    return m_receiver.Sound().Take();
}

void CRtpStream::Send(int64_t time, SoundStep sound)
{
    m_tone.AddTo(sound);
    const SoundCodec* codec = Codec();
    if (m_socket && codec && (m_parm.cnxMode == 0 || m_parm.cnxMode == 1))
        m_sender.Send(m_socket, m_parm, *codec, time, sound);
    else
        m_sender.Pause();
}

bool CRtpStream::SendDigit(int digit, const EptTone& tone)
{
    m_sender.StopDigit();
    if (!IsDigit(digit) || m_parm.direction[0].dtmfMode != 2)
        return false;
    m_sender.StartDigit(digit, tone.level[0], tone.duration);
    return true;
}

bool CRtpStream::PlayRing(const uint8_t* data, size_t size, bool wideband)
{
    const auto packet = ReadRtpPacket(data, size);
    if (!packet)
        return false;
    const SoundCodec* codec = Codec();
    if (codec && packet->header.payloadType == m_parm.direction[1].payload)
        m_receiver.Play(*packet, *codec, wideband ? 2 * kSampleRate : codec->clock);
    return true;
}
