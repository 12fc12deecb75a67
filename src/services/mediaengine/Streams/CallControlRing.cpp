/*
 * Plays a ring file by feeding RTP packets into a receive-only stream attached beside the current
 * one. RingCreate prepares the stream, RingWrite passes it packets from the player's thread, and
 * RingUnset detaches it and makes it inactive. The threads share m_ring, m_ringStarted and the
 * stream's isAttached flag, which are atomic for that reason. At most one ring stream exists at a
 * time.
 */
#include <cerrno>
#include <chrono>
#include <thread>
#include "CallControl.h"

namespace {
constexpr std::chrono::milliseconds kPauseAfterFailure{20};     // else the player would busy-loop while writes fail
enum { DTMF_NONE = 1, RECEIVE_ONLY = 2, INACTIVE = 3 };

int RingFailure()
{
    EngineLog(LOG_ICCU, 4, "ccu ring set mode err\n");
    return -EFAULT;
}

int WriteFailure()
{
    EngineLog(LOG_ICCU, 4, "ccu write rtp err\n");
    std::this_thread::sleep_for(kPauseAfterFailure);
    return -EFAULT;
}
}

int CCallControl::RingCreate(int stream, int payload, int codec, int packetTime)
{
    EngineLog(LOG_ICCU, 6, "ccu ring stream %d create\n", stream);
    if (stream < 0 || stream >= kStreams)
        return -EINVAL;
    if (m_ring >= 0) {
        EngineLog(LOG_ICCU, 3, "ring already playing\n");
        return RingFailure();
    }
    if (!IsCreated(stream)) {
        EngineLog(LOG_ICCU, 3, "play stream has not yet created\n");
        return RingFailure();
    }
    // The current stream owns the devices and can't be borrowed. As m_current starts at 0, stream
    // 0 is refused until another stream becomes current.
    if (stream == m_current) {
        EngineLog(LOG_ICCU, 3, "play stream %d err\n", stream);
        return RingFailure();
    }
    stream_parm parm = m_default;
    FillCodec(parm, codec, payload);
    FillPacketTime(parm, packetTime);
    // Payload 0 turns DTMF off in both directions.
    FillDtmfPayload(parm, 0, false, false);
    parm.cnxMode = RECEIVE_ONLY;
    if (!m_streams[stream].isAttached)
        Attach(stream);
    if (!m_endpoint.Request(EPT_MODIFY_STREAM, stream, &parm)) {
        EngineLog(LOG_ICCU, 4, "fail to set play parm, stream %d\n", stream);
        return RingFailure();
    }
    // Must precede the store to m_ring: once the player's thread sees the stream there it may
    // write, and its first packet has to find this flag cleared.
    m_ringStarted = false;
    m_ring = stream;
    return 0;
}

int CCallControl::RingWrite(const void* packet, int size, int rate)
{
    const int stream = m_ring;
    if (stream < 0) {
        EngineLog(LOG_ICCU, 4, "ring is not in playing\n");
        return WriteFailure();
    }
    if (!m_streams[stream].isAttached) {
        EngineLog(LOG_ICCU, 4, "ring not playing(%d) or not attach device\n", stream);
        return WriteFailure();
    }
    // exchange returns the old value, so the first packet after RingCreate is sent as the first
    // and later ones as next, even if that first write fails. The last argument of the request is
    // false for a rate of 8000 and true for another, such as 16000.
    const EndpointRequest request = m_ringStarted.exchange(true) ? EPT_WRITE_NEXT_RTP : EPT_WRITE_FIRST_RTP;
    if (m_endpoint.Request(request, stream, packet, size, rate != 8000))
        return 0;
    EngineLog(LOG_ICCU, 4, "fail to play rtp, stream %d, packet size %d\n", stream, size);
    return WriteFailure();
}

void CCallControl::RingUnset()
{
    const int stream = m_ring;
    if (stream < 0) {
        EngineLog(LOG_ICCU, 4, "not in playing\n");
        return;
    }
    stream_parm parm = m_default;
    parm.cnxMode = INACTIVE;
    // Detaching first makes further writes fail early. If the modify request then fails, m_ring
    // stays set and RingCreate refuses a new ring; calling this again repeats the request, while
    // the second Detach does nothing.
    Detach(stream);
    if (!m_endpoint.Request(EPT_MODIFY_STREAM, stream, &parm)) {
        EngineLog(LOG_ICCU, 3, "modify stream %d err\n", stream);
        EngineLog(LOG_ICCU, 4, "fail to unset ccu ring mode\n");
        return;
    }
    m_ring = -1;
}
