/*
 * Drives the streams of the DSP endpoint and keeps a state for each, so that starting, modifying,
 * stopping or deleting one that was not created is refused. These calls send the checked or
 * queried parameters to the endpoint first, then record the new state and settle which stream has
 * the acoustic devices. A stream in a conference must be split from it before StreamStop has an
 * effect; StreamDelete takes care of that itself.
 */
#include "CallControl.h"
#include <cerrno>
#include <utility>
#include "StreamElements.h"

namespace {
constexpr const char* kSource = "ccu.c";
constexpr int kSignalToneCallback = 10;
enum { QUERY_ALL = 48, QUERY_RTP_CONTEXT = 52 };
enum { CONFERENCE_SPLIT = 0, CONFERENCE_JOIN = 2 };
enum { BOTH_WAYS = 0, INACTIVE = 3 };           // connection modes

int Refuse(const char* text)
{
    EngineLog(LOG_ICCU, 3, "%s", text);
    return -EINVAL;
}

int NotCreated(int id)
{
    EngineLog(LOG_ICCU, 3, "stream %d is not created yet\n", id);
    return -EINVAL;
}
}

CCallControl::CCallControl(CallControlCallbacks callbacks)
    : m_callbacks(std::move(callbacks)), m_default(DefaultStreamParm())
{
    EngineLog(LOG_ICCU, 6, "ccu init\n");
    Require(m_endpoint.Open(), kSource);
    for (int device : {DEVICE_HANDSET, DEVICE_HANDSFREE, DEVICE_HEADSET})
        m_acoustics.Set(device, DEVICE_IN_TALK | DEVICE_GAINS | DEVICE_MUTE, DefaultDeviceParm());
    // The volume callback is required, the event callback is optional. The endpoint must be open
    // by now, since the event callback is registered through it.
    if (!m_callbacks.volume)
        Panic(kSource, "cb func invalid ");
    if (m_callbacks.event && !m_endpoint.Request(EPT_SET_CALLBACK, kSignalToneCallback, m_callbacks.event))
        Panic(kSource, "Could not set up signal tone callback ");
}

CCallControl::~CCallControl()
{
    if (m_ring >= 0)
        RingUnset();
    // The endpoint is closed only after this loop, because deleting a stream still sends requests
    // to it.
    for (int id = 0; id < kStreams; ++id)
        if (IsCreated(id))
            StreamDelete(id);
    m_endpoint.Close();
    EngineLog(LOG_ICCU, 6, "ccu exited\n");
}

bool CCallControl::IsCreated(int id) const
{
    // The range is tested before the array is read, so -1 and other wrong numbers count as not
    // created. A stopped stream still counts as created until it is deleted.
    return id >= 0 && id < kStreams && m_streams[id].state != STREAM_NONE;
}

void CCallControl::Send(int id, const stream_parm& parm)
{
    Require(m_endpoint.Request(EPT_MODIFY_STREAM, id, &parm), kSource);
}

int CCallControl::StreamCreate(int& id, const stream_parm& parm)
{
    EngineLog(LOG_ICCU, 6, "ccu stream create\n");
    const auto block = CheckedStreamParm(parm);
    if (!block)
        return Refuse("check stream fail\n");
    int32_t created = -1;
    // The endpoint picks the number, which is checked before it indexes m_streams or reaches the
    // caller.
    Require(m_endpoint.Request(EPT_CREATE_STREAM, &created, &*block, 0) && created >= 0 && created < kStreams, kSource);
    id = created;
    m_streams[id].state = STREAM_CREATED;
    return SetAgc(id, m_default.agc);
}

int CCallControl::StreamStart(int id, const stream_parm& parm)
{
    EngineLog(LOG_ICCU, 6, "ccu stream %d start\n", id);
    if (!IsCreated(id))
        return NotCreated(id);
    const auto block = CheckedStreamParm(parm);
    if (!block)
        return Refuse("stream parm err\n");
    Send(id, *block);
    m_streams[id].state = block->cnxMode == BOTH_WAYS ? STREAM_ACTIVE : STREAM_INACTIVE;
    // A stream with sound both ways takes the devices in any case; another one gets them only if
    // the current stream is not active.
    if (IsActive(id) || !IsActive(m_current))
        AssignDevices(id);
    return 0;
}

int CCallControl::StreamModify(int id, const stream_parm& parm)
{
    if (!IsCreated(id))
        return NotCreated(id);
    EngineLog(LOG_ICCU, 6, "ccu stream %d modify, stream state %d.\n", id, m_streams[id].state);
    const auto block = CheckedStreamParm(parm);
    if (!block)
        return Refuse("stream parm err\n");
    Send(id, *block);
    SetAgc(id, m_default.agc);
    // An active stream needs nothing more. For another one StreamStart sends the block a second
    // time, marks the stream active and assigns the devices.
    if (block->cnxMode == BOTH_WAYS)
        return IsActive(id) ? 0 : StreamStart(id, *block);
    m_streams[id].state = STREAM_INACTIVE;
    if (block->cnxMode == INACTIVE)
        ReassignDevices(id);
    else if (!IsActive(m_current))              // one-way streams have sound, too: the far end's music on hold
        AssignDevices(id);
    return 0;
}

int CCallControl::StreamStop(int id)
{
    EngineLog(LOG_ICCU, 6, "ccu stream %d stop\n", id);
    if (!IsCreated(id))
        return NotCreated(id);
    // The result is 0 although nothing was stopped: the caller has to split the stream and then
    // stop it again.
    if (m_streams[id].inConference) {
        EngineLog(LOG_ICCU, 4, "stream %d need split from conf first.\n", id);
        return 0;
    }
    stream_parm parm;
    // A modify request carries a whole block, so the present one is read from the endpoint before
    // its mode is changed.
    Require(m_endpoint.Request(EPT_QUERY_STREAM, id, QUERY_ALL, &parm), kSource);
    parm.cnxMode = INACTIVE;
    CloseSocket(parm.rtpSocket);
    CloseSocket(parm.rtcpSocket);
    Send(id, parm);
    m_streams[id].state = STREAM_STOPPED;
    Detach(id);
    ReassignDevices(id);
    return 0;
}

int CCallControl::StreamDelete(int id)
{
    EngineLog(LOG_ICCU, 6, "ccu stream %d del\n", id);
    if (!IsCreated(id))
        return NotCreated(id);
    // With this mark still set, StreamStop would return early and the stream would be deleted
    // without its sockets being closed.
    m_streams[id].inConference = false;
    if (m_streams[id].state != STREAM_STOPPED)
        StreamStop(id);
    Require(m_endpoint.DeleteStream(id), kSource);
    m_streams[id].state = STREAM_NONE;
    // Otherwise the stack could later return the number of a stream that is gone.
    m_stack.Remove(id);
    return 0;
}

int CCallControl::Conference(int a, int b)
{
    EngineLog(LOG_ICCU, 6, "ccu streamid %d streamid %d conf\n", a, b);
    // Both streams are checked before anything is joined, so a refusal changes nothing.
    for (int id : {a, b})
        if (!IsCreated(id))
            return NotCreated(id);
    Require(m_endpoint.Request(EPT_CONFERENCE, a, b, 3, 0, CONFERENCE_JOIN), kSource);
    for (int id : {a, b}) {
        m_streams[id].inConference = true;
        if (!m_streams[id].isAttached)
            Attach(id);
    }
    return 0;
}

void CCallControl::Split(int a, int b)
{
    EngineLog(LOG_ICCU, 6, "ccu stream %d stream %d split\n", a, b);
    if (!IsCreated(a) || !IsCreated(b) || !m_streams[a].inConference || !m_streams[b].inConference) {
        EngineLog(LOG_ICCU, 4, "stream %d and stream %d are not in conf state\n", a, b);
        return;
    }
    if (a == 0) {
        EngineLog(LOG_ICCU, 4, "stream %d must be quit from conf at last\n", a);
        return;
    }
    // Each pair of streams has a link of its own: remove all those of the stream that leaves.
    m_streams[a].inConference = false;
    int left = 0;
    for (int id = 0; id < kStreams; ++id) {
        if (!m_streams[id].inConference)
            continue;
        Require(m_endpoint.Request(EPT_CONFERENCE, a, id, 3, 0, CONFERENCE_SPLIT), kSource);
        ++left;
    }
    // With streams 0, 1 and 2 joined, Split(2, 0) removes the links 2-0 and 2-1 and leaves a
    // conference of two. Split(1, 0) then leaves stream 0 alone, which is no conference any more,
    // so its mark goes too.
    if (left == 1)
        m_streams[b].inConference = false;
    Detach(a);
    ReassignDevices(a);
}

int CCallControl::GetStreamParm(int id, stream_parm& parm)
{
    EngineLog(LOG_ICCU, 6, "ccu get stream %d parm\n", id);
    if (id < 0 || id >= kStreams)
        return -EINVAL;
    Require(m_endpoint.Request(EPT_QUERY_STREAM, id, QUERY_ALL, &parm), kSource);
    return 0;
}

int CCallControl::GetRtpContext(int id, uint32_t& sequence, uint32_t& ssrc)
{
    EngineLog(LOG_ICCU, 6, "ccu get stream %d rtp ctx.\n", id);
    if (id < 0 || id >= kStreams)
        return -EINVAL;
    // The endpoint fills in two words, the sequence number first. Only the range of the stream
    // number is checked here, not whether the stream was created.
    uint32_t context[2] = {};
    Require(m_endpoint.Request(EPT_QUERY_STREAM, id, QUERY_RTP_CONTEXT, context), kSource);
    sequence = context[0];
    ssrc = context[1];
    return 0;
}

int CCallControl::GetElement(int id, int element, int32_t* value) const
{
    return QueryElement(m_endpoint, id, element, value);
}
