// One stream of the endpoint, as its stream block configures it, with a socket of its own.
#pragma once
#include "Descriptor.h"
#include "RtpReceiver.h"
#include "RtpSender.h"
#include "ToneGenerator.h"

class CRtpStream {
public:
    explicit CRtpStream(CRtpReceiver::EventHandler raise) : m_receiver(std::move(raise)) {}

    bool Configure(const stream_parm& parm);        // false, and nothing changed, without a usable socket
    const stream_parm& Parm() const { return m_parm; }
    uint16_t LastSequence() const { return m_sender.LastSequence(); }
    uint32_t Ssrc() const { return m_sender.Ssrc(); }

    bool HasWork() const { return m_socket || m_tone.IsOn() || !m_receiver.Sound().IsEmpty(); }
    SoundStep Receive();                            // the next 10 ms from the far end
    void Send(int64_t time, SoundStep sound);       // the next 10 ms to the far end, with the stream's tone

    // Ends the previous digit. False if `digit` is none, or if the stream sends digits as tones.
    bool SendDigit(int digit, const EptTone& tone);
    CToneGenerator& Tone() { return m_tone; }

    // Packets of a ring file, which come without a socket.
    void BeginRing() { m_receiver.Sound().Clear(); }
    bool HasRoomForRing() const { return m_receiver.Sound().HasRoom(); }
    bool PlayRing(const uint8_t* data, size_t size, bool wideband);     // false when it is no packet

private:
    const SoundCodec* Codec() const;                // null when the stream carries no sound

    stream_parm m_parm = {};
    CDescriptor m_socket;
    CRtpSender m_sender;
    CRtpReceiver m_receiver;
    CToneGenerator m_tone;
};
