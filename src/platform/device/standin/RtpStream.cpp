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
    if (socket && !m_vSocket) {
        m_vSender.Begin(parm.sequence[0], parm.ssrc[0]);
        m_vReceiver.Begin();
    }
    m_vSocket = std::move(socket);
    m_vParm = parm;
    return true;
}

const SoundCodec* CRtpStream::Codec() const
{
    return m_vParm.srtp[0].enable || m_vParm.srtp[1].enable ? nullptr : FindSoundCodec(m_vParm.codec);
}

SoundStep CRtpStream::Receive()
{
    if (m_vSocket)
        m_vReceiver.Receive(m_vSocket, m_vParm, Codec());
    return m_vReceiver.Sound().Take();
}

void CRtpStream::Send(int64_t time, SoundStep sound)
{
    m_vTone.AddTo(sound);
    const SoundCodec* codec = Codec();
    if (m_vSocket && codec && (m_vParm.cnxMode == 0 || m_vParm.cnxMode == 1))
        m_vSender.Send(m_vSocket, m_vParm, *codec, time, sound);
    else
        m_vSender.Pause();
}

bool CRtpStream::SendDigit(int digit, const EptTone& tone)
{
    m_vSender.StopDigit();
    if (!IsDigit(digit) || m_vParm.direction[0].dtmfMode != 2)
        return false;
    m_vSender.StartDigit(digit, tone.level[0], tone.duration);
    return true;
}

bool CRtpStream::PlayRing(const uint8_t* data, size_t size, bool wideband)
{
    const auto packet = ReadRtpPacket(data, size);
    if (!packet)
        return false;
    const SoundCodec* codec = Codec();
    if (codec && packet->header.payloadType == m_vParm.direction[1].payload)
        m_vReceiver.Play(*packet, *codec, wideband ? 2 * kSampleRate : codec->clock);
    return true;
}
