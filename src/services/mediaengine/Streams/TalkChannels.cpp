/*
 * Runs the talks of calls on the DSP streams. Start pairs a free channel with a free stream,
 * Modify and Hold change the running stream, and Stop frees both but keeps the RTP numbers by call
 * id, so that a later Start of the same call continues them. A channel is in use while its stream
 * is not negative; m_streamUsed also covers streams lent out by BorrowStream. The Fill functions
 * prepare a stream_parm in memory, which StreamStart or StreamModify then applies. Join and Split
 * connect and disconnect talks pairwise, then adapt the echo canceller.
 */
#include "TalkChannels.h"
#include <strings.h>
#include <algorithm>
#include <cerrno>
#include "EngineLog.h"

namespace {
constexpr size_t kHistoryMax = 64;
constexpr int kLightConferenceWeight = 12;
constexpr int kTailLengthRegister = 169;
constexpr int kTailLengthCount = 24;

void CloseUnlessKept(int32_t kept, int32_t& socket)
{
    if (socket != kept)
        CCallControl::CloseSocket(socket);
}

bool Contains(const std::vector<int>& callIds, int callId)
{
    return std::find(callIds.begin(), callIds.end(), callId) != callIds.end();
}
}

CTalkChannels::CTalkChannels(CCallControl& ccu, const CBoardParameters& board, std::atomic<int>& band)
    : m_ccu(ccu), m_board(board), m_band(band)
{
    stream_parm parm;
    ccu.FillDefault(parm);
    ccu.FillCodec(parm, FindStaticCodec(0)->id, 0);
    ccu.FillPacketTime(parm, 20);
    // FreeStream returns a position as a stream id, so the ids created here have to match their
    // places 0, 1, 2 and so on.
    for (int place = 0; place < CCallControl::kStreams; ++place) {
        int stream = -1;
        Require(ccu.StreamCreate(stream, parm) == 0, "ipp_chmg.c");
        if (stream != place)
            EngineLog(LOG_IIPP, 3, "stream resource occupied\n");
    }
    EngineLog(LOG_IIPP, 6, "chmg init stream\n");
    Require(ccu.StreamStart(0, parm) == 0, "ipp_chmg.c");
}

int CTalkChannels::Start(int callId, const TalkParam& param)
{
    EngineLog(LOG_IIPP, 5, "ch talk start callid 0x%x\n", callId);
    Channel* channel = FindFree();
    const int stream = FreeStream(0);
    // A second Start for the same call would leave two channels with one call id, and Find would
    // see just the first.
    if (Find(callId)) {
        EngineLog(LOG_IIPP, 3, "callid 0x%x has a talk already\n", callId);
        return -EINVAL;
    }
    if (!channel || stream < 0) {
        EngineLog(LOG_IIPP, 3, channel ? "stream used out\n" : "chan used out\n");
        return -ENOSPC;
    }

    stream_parm parm;
    m_ccu.FillDefault(parm);
    ContinueRtp(callId, parm);
    const Codec* codec = FillVoice(param, parm);
    // Until StreamStart succeeds, parm holds sockets that no stream has taken, so a failure here
    // closes them. The order matters: a bad codec is refused before FillSockets runs.
    if (!codec || !FillSockets(param, parm) || m_ccu.StreamStart(stream, parm) != 0) {
        EngineLog(LOG_IIPP, 3, "Inval call param\n");
        CCallControl::CloseSocket(parm.rtpSocket);
        CCallControl::CloseSocket(parm.rtcpSocket);
        return -EINVAL;
    }
    // Must come before the channel is filled: the test then holds for the first talk alone, and
    // the devices are told once.
    if (!IsAnyUsed())
        SetTalkState(true);
    m_band = codec->band;
    m_streamUsed[stream] = true;
    *channel = {callId, stream, false, codec, param};
    LogTalkParam(param);
    return 0;
}

int CTalkChannels::Modify(int callId, const TalkParam& param)
{
    EngineLog(LOG_IIPP, 5, "ch talk modify callid 0x%x\n", callId);
    Channel* channel = Find(callId);
    if (!channel) {
        EngineLog(LOG_IIPP, 3, "UNKWON callid 0x%x\n", callId);
        return -EINVAL;
    }
    if (param == channel->param)
        return 0;
    EngineLog(LOG_IIPP, 5, "old call param:\n");
    LogTalkParam(channel->param);
    EngineLog(LOG_IIPP, 5, "new call param:\n");
    LogTalkParam(param);

    stream_parm parm;
    m_ccu.GetStreamParm(channel->stream, parm);
    // This copy remembers the sockets in use. If RTP moves from socket 40 to 52, a failure closes
    // 52 and keeps 40, while success closes 40; a socket that is the same in both records stays
    // open.
    stream_parm before = parm;
    const Codec* codec = FillVoice(param, parm);
    if (!codec || !FillChangedRtp(channel->param, param, parm) || !FillChangedRtcp(channel->param, param, parm) ||
        m_ccu.StreamModify(channel->stream, parm) != 0) {
        CloseUnlessKept(before.rtpSocket, parm.rtpSocket);
        CloseUnlessKept(before.rtcpSocket, parm.rtcpSocket);
        return -EINVAL;
    }
    CloseUnlessKept(parm.rtpSocket, before.rtpSocket);
    CloseUnlessKept(parm.rtcpSocket, before.rtcpSocket);
    m_band = codec->band;
    channel->codec = codec;
    channel->param = param;
    return 0;
}

int CTalkChannels::Stop(int callId)
{
    EngineLog(LOG_IIPP, 5, "ipp callid 0x%x talk stop\n", callId);
    Channel* channel = Find(callId);
    if (!channel) {
        EngineLog(LOG_IIPP, 3, "UNKWON callid 0x%x\n", callId);
        return -EINVAL;
    }
    const int stream = channel->stream;
    m_band = NARROWBAND;
    Require(m_ccu.StreamStop(stream) == 0, "ipp_chcc.c");
    // The numbers are read before the stream is released, since the next talk on it starts with
    // numbers of its own.
    KeepRtp(callId, stream);
    m_streamUsed[stream] = false;
    *channel = {};
    // The channel was emptied just above, so this holds once the last talk has ended.
    if (!IsAnyUsed())
        SetTalkState(false);
    return 0;
}

int CTalkChannels::Hold(int callId, bool hold)
{
    EngineLog(LOG_IIPP, 5, "ipp callid 0x%x talk %s\n", callId, hold ? "hold" : "unhold");
    const Channel* channel = Find(callId);
    if (!channel) {
        EngineLog(LOG_IIPP, 3, "UNKWON callid 0x%x\n", callId);
        return -EINVAL;
    }
    // Holding is a Modify with direction 0, so a repeated Hold finds equal parameters and leaves
    // the stream alone. Unhold sets both directions, whatever the talk had before.
    TalkParam param = channel->param;
    param.direction = hold ? 0 : TALK_SEND | TALK_RECEIVE;
    return Modify(callId, param);
}

int CTalkChannels::Join(const std::vector<int>& callIds)
{
    EngineLog(LOG_IIPP, 5, "ipp conf %zu lines\n", callIds.size());
    // A bad id turns the result into -EINVAL, but the rest of the list is still joined.
    int result = 0;
    for (const int callId : callIds) {
        Channel* channel = Find(callId);
        if (!channel || channel->isJoined) {
            EngineLog(LOG_IIPP, 4, channel ? "callid 0x%x invalid all already connect\n" : "UNKWON callid 0x%x\n",
                      callId);
            result = -EINVAL;
            continue;
        }
        // The call is connected to those already joined and to those in the list. With A and B
        // listed and C joined, A gets B and C, then B gets A and C, so the pair A and B is
        // requested from both sides.
        for (const Channel& other : m_channels) {
            if (other.stream >= 0 && &other != channel && (other.isJoined || Contains(callIds, other.callId)))
                m_ccu.Conference(channel->stream, other.stream);
        }
        channel->isJoined = true;
    }
    AdaptEchoTail();
    return result;
}

int CTalkChannels::Split(const std::vector<int>& callIds)
{
    EngineLog(LOG_IIPP, 5, "ipp splite %zu lines\n", callIds.size());
    int result = 0;
    for (const int callId : callIds) {
        Channel* channel = Find(callId);
        if (!channel || !channel->isJoined) {
            EngineLog(LOG_IIPP, 4,
                      channel ? "callid 0x%x invalid for split or not connect\n" : "error no callid 0x%x\n", callId);
            result = -EINVAL;
            continue;
        }
        // The other calls keep their own connections: splitting A from A, B and C leaves B with C.
        // A call left alone keeps isJoined, and its weight counts, until it is split itself.
        for (const Channel& other : m_channels) {
            if (other.stream >= 0 && &other != channel)
                m_ccu.Split(channel->stream, other.stream);
        }
        channel->isJoined = false;
    }
    AdaptEchoTail();
    return result;
}

bool CTalkChannels::IsAnyUsed() const
{
    return std::any_of(m_channels.begin(), m_channels.end(),
                       [](const Channel& channel) { return channel.stream >= 0; });
}

bool CTalkChannels::IsAnyActive() const
{
    // A held talk has direction 0 and does not count, though its channel stays in use.
    return std::any_of(m_channels.begin(), m_channels.end(),
                       [](const Channel& channel) { return channel.stream >= 0 && channel.param.direction != 0; });
}

int CTalkChannels::CallOfStream(int stream) const
{
    const auto owner = std::find_if(m_channels.begin(), m_channels.end(),
                                    [=](const Channel& channel) { return channel.stream == stream; });
    // Free channels have a negative stream too, so without the first test -1 could match one of
    // them.
    return stream < 0 || owner == m_channels.end() ? -1 : owner->callId;
}

int CTalkChannels::BorrowStream()
{
    // Starting at 1 keeps stream 0 for talks.
    const int stream = FreeStream(1);
    if (stream >= 0)
        m_streamUsed[stream] = true;
    return stream;
}

void CTalkChannels::ReturnStream(int stream) { m_streamUsed[stream] = false; }

CTalkChannels::Channel* CTalkChannels::Find(int callId)
{
    const auto found = std::find_if(m_channels.begin(), m_channels.end(), [=](const Channel& channel) {
        // A free channel still has some value in callId, so the stream must be tested as well.
        return channel.stream >= 0 && channel.callId == callId;
    });
    return found == m_channels.end() ? nullptr : &*found;
}

CTalkChannels::Channel* CTalkChannels::FindFree()
{
    const auto found = std::find_if(m_channels.begin(), m_channels.end(),
                                    [](const Channel& channel) { return channel.stream < 0; });
    return found == m_channels.end() ? nullptr : &*found;
}

int CTalkChannels::FreeStream(int first) const
{
    const auto found = std::find(m_streamUsed.begin() + first, m_streamUsed.end(), false);
    return found == m_streamUsed.end() ? -1 : static_cast<int>(found - m_streamUsed.begin());
}

const Codec* CTalkChannels::FillVoice(const TalkParam& param, stream_parm& parm)
{
    if (strcasecmp(param.encoder.c_str(), param.decoder.c_str()) != 0 || param.encoderPayload != param.decoderPayload) {
        EngineLog(LOG_IIPP, 3, "Unsupport diff encodec %s %d decodec %s %d\n", param.encoder.c_str(),
                  param.encoderPayload, param.decoder.c_str(), param.decoderPayload);
        return nullptr;
    }
    const Codec* codec = FindCodec(param.encoder, param.encoderPayload);
    const int payload = codec ? PayloadOf(*codec, param.encoderPayload) : -1;
    if (payload < 0) {
        EngineLog(LOG_IIPP, 3, "Unknow enc codec %s payload %d\n", param.encoder.c_str(), param.encoderPayload);
        return nullptr;
    }
    m_ccu.FillPacketTime(parm, PacketTimeOf(*codec, param.packetTime));
    // The subtraction yields the directions that are off: a held talk with direction 0 passes
    // both, a two-way talk passes 0.
    m_ccu.FillConnectionMode(parm, (TALK_SEND | TALK_RECEIVE) - param.direction);
    const bool isFilled = m_ccu.FillCodec(parm, codec->id, payload) == 0 &&
                          m_ccu.FillDtmfPayload(parm, param.dtmfPayload, m_dtmfRelay, param.dtmfPayload != 0) == 0 &&
                          FillSrtp(param, parm);
    return isFilled ? codec : nullptr;
}

// False if there is only one key, since the other direction would be unencrypted.
bool CTalkChannels::FillSrtp(const TalkParam& param, stream_parm& parm)
{
    EptSrtp srtp[2]{};
    if (param.encoderSrtp.empty() != param.decoderSrtp.empty()) {
        EngineLog(LOG_IIPP, 3, "SRTP parse err\n");
        return false;
    }
    srtp[0].enable = srtp[1].enable = !param.encoderSrtp.empty();
    // std::string::copy adds no terminator; the zeroed array and the byte left over at the end
    // provide it, and a longer key is cut.
    param.encoderSrtp.copy(srtp[0].key, sizeof(srtp[0].key) - 1);
    param.decoderSrtp.copy(srtp[1].key, sizeof(srtp[1].key) - 1);
    m_ccu.FillSrtp(parm, srtp);
    return true;
}

bool CTalkChannels::FillSockets(const TalkParam& param, stream_parm& parm)
{
    return m_ccu.FillRtp(parm, param.rtp) == 0 && (!param.rtcpOn || m_ccu.FillRtcp(parm, param.rtcp) == 0);
}

bool CTalkChannels::FillChangedRtp(const TalkParam& old, const TalkParam& param, stream_parm& parm)
{
    if (old.rtp == param.rtp)
        return true;
    m_ccu.FillRtpAddress(parm, param.rtp);
    // With the same source the present socket stays in parm, so a change of the far end alone
    // needs no new one.
    if (HasSameSource(old.rtp, param.rtp) || m_ccu.FillRtp(parm, param.rtp) == 0)
        return true;
    EngineLog(LOG_IIPP, 3, "Modify rtp ip err or ip conflict\n");
    return false;
}

bool CTalkChannels::FillChangedRtcp(const TalkParam& old, const TalkParam& param, stream_parm& parm)
{
    if (old.rtcpOn == param.rtcpOn && old.rtcp == param.rtcp)
        return true;
    if (!param.rtcpOn) {
        // Modify sees that 0 differs from the old socket and closes the old one after StreamModify
        // has succeeded.
        parm.rtcpSocket = 0;
        m_ccu.ClearRtcpAddress(parm);
        return true;
    }
    m_ccu.FillRtcpAddress(parm, param.rtcp);
    // If RTCP was off there is no socket to keep, so FillRtcp runs even if the address is the
    // same.
    if ((old.rtcpOn && HasSameSource(old.rtcp, param.rtcp)) || m_ccu.FillRtcp(parm, param.rtcp) == 0)
        return true;
    EngineLog(LOG_IIPP, 3, "Modify rtcp ip err or ip confict\n");
    return false;
}

void CTalkChannels::ContinueRtp(int callId, stream_parm& parm)
{
    const auto context = std::find_if(m_history.begin(), m_history.end(),
                                      [=](const RtpContext& kept) { return kept.callId == callId; });
    if (context == m_history.end()) {
        EngineLog(LOG_IIPP, 5, "callid 0x%x is a new talk not unhold\n", callId);
        parm.sequence[0] = 1;
        parm.sequence[1] = 0;
        return;
    }
    EngineLog(LOG_IIPP, 5, "callid 0x%x is a unhold call\n", callId);
    // A call kept with sequence 500 goes on with 501 and the same SSRC, so the receiver sees the
    // same RTP source.
    m_ccu.FillRtpContext(parm, context->sequence + 1, context->ssrc);
}

void CTalkChannels::KeepRtp(int callId, int stream)
{
    RtpContext context{callId, 0, 0};
    Require(m_ccu.GetRtpContext(stream, context.sequence, context.ssrc) == 0, "ipp_chmg.c");
    // Removing the old entry keeps one per call id, so ContinueRtp finds the latest numbers; past
    // 64 calls the oldest entry goes.
    m_history.erase(std::remove_if(m_history.begin(), m_history.end(),
                                   [=](const RtpContext& kept) { return kept.callId == callId; }),
                    m_history.end());
    m_history.push_back(context);
    if (m_history.size() > kHistoryMax)
        m_history.pop_front();
}

void CTalkChannels::SetTalkState(bool talking)
{
    device_parm parm{};
    parm.inTalk = talking;
    for (int device = 0; device < DEVICES; ++device)
        m_ccu.SetDeviceParm(device, DEVICE_IN_TALK, parm);
}

// A conference with demanding codecs leaves the echo canceller less DSP time, so its tail lengths are cut.
void CTalkChannels::AdaptEchoTail()
{
    int weight = 0;
    for (const Channel& channel : m_channels)
        weight += channel.isJoined ? channel.codec->weight : 0;
    // Two G722 streams weigh 6 + 6 = 12 and still count as light; a PCMU stream more makes 15 and
    // cuts the tails.
    const bool isDemanding = weight > kLightConferenceWeight;
    if (isDemanding == m_conferenceTuning)
        return;
    m_conferenceTuning = isDemanding;
    const std::array<int32_t, kTailLengthCount> cut{};
    // Both sources cover registers 169 to 192, and handsfreeTuning is indexed by register number,
    // so it needs at least 193 entries.
    m_ccu.SetSbaec(isDemanding ? cut.data() : m_board.handsfreeTuning.data() + kTailLengthRegister, kTailLengthCount,
                   kTailLengthRegister);
}
