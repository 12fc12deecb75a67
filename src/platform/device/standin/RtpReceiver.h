// Receives the packets of one stream and keeps their sound until it is due. Other senders are only played while the
// peer that the stream block names is silent.
#pragma once
#include <functional>
#include <optional>
#include <vector>
#include "PlayoutBuffer.h"
#include "RtpPacket.h"
#include "SoundCodec.h"
#include "ept.h"

enum StreamEvent { EVENT_DIGIT = 2, EVENT_PAYLOAD_TYPE = 28 };

class CRtpReceiver {
public:
    using EventHandler = std::function<void(StreamEvent event, int index)>;
    explicit CRtpReceiver(EventHandler raise) : m_raise(std::move(raise)) {}

    void Begin();                       // after a change of the socket
    void Receive(int socket, const stream_parm& parm, const SoundCodec* codec);     // what has arrived, without waiting
    void Accept(const uint8_t* data, size_t size, const stream_parm& parm, const SoundCodec* codec);
    void Play(const RtpPacket& packet, const SoundCodec& codec, int rate);
    CPlayoutBuffer& Sound() { return m_playout; }
    const CPlayoutBuffer& Sound() const { return m_playout; }

private:
    void AcceptDigit(const RtpPacket& packet);
    bool IsLate(const RtpHeader& header);

    EventHandler m_raise;
    int m_silence = 0;                          // of the peer, in steps
    int m_payloadType = -1;                     // of the latest packet with sound
    std::optional<RtpHeader> m_latest;
    std::optional<uint32_t> m_digitTime;        // timestamp of the latest digit, the same in all its packets
    std::vector<int16_t> m_decoded;
    CPlayoutBuffer m_playout;
};
