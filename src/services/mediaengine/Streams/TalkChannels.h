// The audio of the calls, and the DSP streams that carry it. A ring file borrows a stream, too.
// Results are 0, -EINVAL for invalid arguments, or -ENOSPC when no channel or stream is free.
#pragma once
#include <array>
#include <atomic>
#include <deque>
#include <vector>
#include "CallControl.h"
#include "Codecs.h"
#include "Devices/BoardParameters.h"
#include "TalkParam.h"

class CTalkChannels {
public:
    // The band follows the codec of the latest call: 0 narrowband, 1 wideband.
    CTalkChannels(CCallControl& ccu, const CBoardParameters& board, std::atomic<int>& band);
    CTalkChannels(const CTalkChannels&) = delete;

    int Start(int callId, const TalkParam& param);
    int Modify(int callId, const TalkParam& param);
    int Stop(int callId);
    int Hold(int callId, bool hold);
    int Join(const std::vector<int>& callIds);
    int Split(const std::vector<int>& callIds);

    bool IsAnyUsed() const;
    bool IsAnyActive() const;                   // a call that is not on hold
    int CallOfStream(int stream) const;         // -1: none
    void SetDtmfRelay(bool relay) { m_dtmfRelay = relay; }

    int BorrowStream();                         // -1: none is free
    void ReturnStream(int stream);

private:
    struct Channel {
        int callId;
        int stream = -1;                        // -1: the channel is free
        bool isJoined = false;
        const Codec* codec = nullptr;
        TalkParam param;
    };
    struct RtpContext {                         // continues the RTP stream when a stopped call starts again
        int callId;
        uint32_t sequence, ssrc;
    };

    Channel* Find(int callId);
    Channel* FindFree();
    int FreeStream(int first) const;
    const Codec* FillVoice(const TalkParam& param, stream_parm& parm);  // null when refused
    bool FillSrtp(const TalkParam& param, stream_parm& parm);
    bool FillSockets(const TalkParam& param, stream_parm& parm);
    bool FillChangedRtp(const TalkParam& old, const TalkParam& param, stream_parm& parm);
    bool FillChangedRtcp(const TalkParam& old, const TalkParam& param, stream_parm& parm);
    void ContinueRtp(int callId, stream_parm& parm);
    void KeepRtp(int callId, int stream);
    void SetTalkState(bool talking);
    void AdaptEchoTail();

    CCallControl& m_ccu;
    const CBoardParameters& m_board;
    std::atomic<int>& m_band;
    std::array<Channel, 8> m_channels;
    std::array<bool, CCallControl::kStreams> m_streamUsed{};
    std::deque<RtpContext> m_history;           // oldest first
    bool m_dtmfRelay = false;
    bool m_conferenceTuning = false;
};
