/*
 * Builds the parameter set that a stream is created, started or modified with. A caller starts
 * from a copy of the unit's defaults and then overwrites the parts that a call negotiates: codec,
 * packet time, DTMF, keys, addresses and sequence state. These methods change the caller's copy
 * and send nothing to the endpoint. The local RTP and RTCP parts also open and bind a UDP socket,
 * whose descriptor is left in the parameters, with 0 standing for no socket.
 */
#include <sys/socket.h>
#include <unistd.h>
#include <cerrno>
#include <utility>
#include "CallControl.h"
#include "StreamElements.h"

namespace {
enum { DTMF_NONE = 1, DTMF_PAYLOAD = 2, DTMF_KIND_EVENT = 12 };

// What the endpoint does with DTMF digits that it detects in the stream.
int RelayMode(int payload, bool first, bool second)
{
    // Without a usable payload type the two flags don't matter. For payload 101, both flags give
    // 2, the first alone 6 and the second alone 7.
    if (payload <= 0 || (!first && !second))
        return 3;
    return first && second ? 2 : first ? 6 : 7;
}

// On success the descriptor in out belongs to the caller. On failure out becomes 0, the value that
// CloseSocket skips, and a socket that was opened but not bound is closed here.
int OpenSocket(int32_t& out, const EptAddress& address)
{
    const int fd = socket(address.family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (fd >= 0 && bind(fd, reinterpret_cast<const sockaddr*>(address.source), address.length) == 0) {
        out = fd;
        return 0;
    }
    EngineLog(LOG_ICCU, 4, "open network fail\n");
    if (fd >= 0)
        close(fd);
    out = 0;
    return -1;
}
}

void CCallControl::FillDefault(stream_parm& parm)
{
    EngineLog(LOG_ICCU, 6, "ccu fill default parm\n");
    // Replaces the whole set, so this must come before the other Fill methods or their values are
    // lost.
    parm = m_default;
}

void CCallControl::FillDefault(device_parm& parm)
{
    parm = DefaultDeviceParm();
    // The gains are not defaults but those of the current mode's device, read back from it.
    GetSoftwareGain(parm.txGain, parm.rxGain);
}

int CCallControl::FillCodec(stream_parm& parm, int codec, int payload)
{
    EngineLog(LOG_ICCU, 6, "ccu fill codec %d payload %d\n", codec, payload);
    const int32_t value = codec;
    // SetElement comes first because it can refuse the codec; both directions then keep their
    // earlier codec and payload.
    if (SetElement(parm, ELEMENT_CODEC, &value) != 0) {
        EngineLog(LOG_ICCU, 3, "fail to fill codec_id = %d\n", codec);
        return -EINVAL;
    }
    for (EptDirection& direction : parm.direction) {
        direction.codec = codec;
        direction.payload = payload;
    }
    return 0;
}

void CCallControl::FillPacketTime(stream_parm& parm, int milliseconds)
{
    EngineLog(LOG_ICCU, 6, "ccu fill ptime %u\n", milliseconds);
    const int32_t value = milliseconds;
    SetElement(parm, ELEMENT_PACKET_TIME, &value);
}

int CCallControl::FillDtmfPayload(stream_parm& parm, int payload, bool first, bool second)
{
    EngineLog(LOG_ICCU, 6, "ccu fill dtmf payload %d \n", payload);
    // Payload 0 is valid and means that DTMF isn't sent as events.
    if (payload < 0 || payload > 256) {
        EngineLog(LOG_ICCU, 3, "invalid dtmf_payload %d\n", payload);
        return -EINVAL;
    }
    const int32_t relay = RelayMode(payload, first, second);
    SetElement(parm, ELEMENT_TONE_RELAY, &relay);
    for (EptDirection& direction : parm.direction) {
        direction.dtmfMode = payload ? DTMF_PAYLOAD : DTMF_NONE;
        // With payload 0 just the mode changes; dtmfKind and dtmfPayload keep what they held
        // before.
        if (!payload)
            continue;
        direction.dtmfKind = DTMF_KIND_EVENT;
        direction.dtmfPayload = payload;
    }
    return 0;
}

void CCallControl::FillSrtp(stream_parm& parm, const EptSrtp (&srtp)[2])
{
    EngineLog(LOG_ICCU, 6, "ccu fill srtp\n");
    parm.srtp[0] = srtp[0];
    parm.srtp[1] = srtp[1];
}

int CCallControl::FillRtp(stream_parm& parm, const EptAddress& address)
{
    EngineLog(LOG_ICCU, 6, "ccu fill local rtp\n");
    FillRtpAddress(parm, address);
    // The address is stored even if the socket can't be opened; rtpSocket is 0 then and the result
    // is -1, not an errno value.
    return OpenSocket(parm.rtpSocket, address);
}

int CCallControl::FillRtcp(stream_parm& parm, const EptAddress& address)
{
    EngineLog(LOG_ICCU, 6, "ccu fill local rtcp\n");
    // The unit's default decides, not the interval in parm. With RTCP off this succeeds without a
    // socket and leaves the RTCP address as it was.
    if (m_default.rtcpInterval == 0) {
        parm.rtcpSocket = 0;
        return 0;
    }
    FillRtcpAddress(parm, address);
    return OpenSocket(parm.rtcpSocket, address);
}

void CCallControl::FillRtpAddress(stream_parm& parm, const EptAddress& address)
{
    EngineLog(LOG_ICCU, 6, "ccu fill rtp addr\n");
    parm.rtpAddress = address;
}

void CCallControl::FillRtcpAddress(stream_parm& parm, const EptAddress& address)
{
    EngineLog(LOG_ICCU, 6, "ccu fill rtcp addr\n");
    parm.rtcpAddress = address;
}

void CCallControl::ClearRtpAddress(stream_parm& parm)
{
    EngineLog(LOG_ICCU, 6, "ccu clear rtp addr\n");
    parm.rtpAddress = {};
}

void CCallControl::ClearRtcpAddress(stream_parm& parm)
{
    EngineLog(LOG_ICCU, 6, "ccu clear rtcp addr\n");
    parm.rtcpAddress = {};
}

// Also stores values other than 0 in the second copy, which only a stream that continues an earlier one needs.
void CCallControl::FillSsrc(stream_parm& parm, uint32_t ssrc, uint32_t sequence)
{
    EngineLog(LOG_ICCU, 6, "ccu fill ssrc 0x%X seq num %u\n", ssrc, sequence);
    parm.ssrc[0] = ssrc;
    parm.sequence[0] = sequence;
    // A zero resets the first copy but not the second: after FillSsrc(parm, 5, 9), a call with 0
    // and 0 leaves 5 and 9 in the second.
    if (ssrc)
        parm.ssrc[1] = ssrc;
    if (sequence)
        parm.sequence[1] = sequence;
}

int CCallControl::FillRtpContext(stream_parm& parm, uint32_t sequence, uint32_t ssrc)
{
    EngineLog(LOG_ICCU, 6, "ccu fill rtp ctx\n");
    if (!CheckedStreamParm(parm)) {
        EngineLog(LOG_ICCU, 3, "stream parm err\n");
        return -EINVAL;
    }
    // The two methods take these values in opposite order, and as both are uint32_t the compiler
    // won't notice a swap.
    FillSsrc(parm, ssrc, sequence);
    return 0;
}

void CCallControl::FillConnectionMode(stream_parm& parm, int mode)
{
    EngineLog(LOG_ICCU, 6, "ccu fill stream cnx mode %d\n", mode);
    parm.cnxMode = mode;
}

void CCallControl::CloseSocket(int32_t& socket)
{
    // The field is zeroed before the close, so a second call does nothing and can't close a
    // descriptor that was reused meanwhile.
    if (const int32_t fd = std::exchange(socket, 0))
        close(fd);
}
