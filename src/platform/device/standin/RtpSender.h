// Sends the sound and the digits of one stream: a packet for every packet time.
#pragma once
#include <optional>
#include <vector>
#include "SoundCodec.h"
#include "SoundStep.h"
#include "ept.h"

class CRtpSender {
public:
    void Begin(uint32_t sequence, uint32_t ssrc);       // number of the first packet; SSRC 0: a random one
    uint16_t LastSequence() const { return m_sequence; }
    uint32_t Ssrc() const { return m_ssrc; }

    // The next 10 ms; time counts the samples of the endpoint's clock.
    void Send(int socket, const stream_parm& parm, const SoundCodec& codec, int64_t time, const SoundStep& sound);
    void Pause();

    void StartDigit(int digit, int level, int milliseconds);    // as RFC 4733 events in place of the sound
    void StopDigit();

private:
    struct Digit {
        int event, volume;
        int wanted, sent;           // samples
        uint32_t timestamp;
        int endPackets;
    };
    void AppendDigit(int samples, int unitsPerSample);

    uint16_t m_sequence = 0;
    uint32_t m_ssrc = 0;
    uint32_t m_firstTimestamp = 0;
    bool m_marker = true;           // the next packet begins a stretch of sound
    std::optional<Digit> m_digit;
    std::vector<int16_t> m_sound;   // of the packet to come
    std::vector<uint8_t> m_packet;
};
