// Plays a WAVE file as evenly spaced RTP packets. The callback runs on the player's thread.
// Results are 0 or a negative errno value.
#pragma once
#include <functional>
#include <string>
#include <vector>
#include "TimedThread.h"
#include "WaveFile.h"

enum RingEvent {
    RING_CLOSED = 0xAA01,
    RING_START  = 0xAB00,                       // a negative result cancels the start
    RING_STOP   = 0xAB01,                       // stopped, or at the end of the last loop
    RING_PAUSE  = 0xAB02,
    RING_RESUME = 0xAB03,                       // a negative result cancels it
    RING_PACKET = 0xAC00,                       // data and size: one packet with its RTP header
};

class CRingPlayer {
public:
    using Callback = std::function<int(int event, const void* data, int size)>;

    CRingPlayer(Callback callback, size_t packetMax);
    ~CRingPlayer();
    CRingPlayer(const CRingPlayer&) = delete;

    int Configure(int priority, int lead, int lateness);        // lead, lateness: ms; 0: as before
    int Open(const char* path, int payload = 0, int packetTime = 0, int payloadSize = 0);       // 0: as the file says
    int Play(int loops);
    int Stop();
    int Pause();
    int Resume(bool again = false);             // again: the whole file from its beginning
    int Seek(int seconds);                      // takes effect with the next resume

    int PayloadType();
    int PacketTime();                           // milliseconds
    int SampleRate();

    // ---- Not called in this phone

    bool IsOpen();                              // prepared, playing, paused or at its end

private:
    struct PacketFormat { int payload, packetTime, payloadSize; };

    bool Prepare();
    bool ChooseFormat();
    int CloseFile();
    int Start(int loops);
    int Continue();
    int SeekTo(int seconds);
    bool ReadPacket();
    void SendPacket();
    CTimedThread::Clock::time_point FirstPacketTime() const;
    void Arm(CTimedThread::Clock::time_point next);
    int Halt(int event);
    void OnDue();

    // Once the thread runs, only it uses these members.
    const Callback m_callback;
    const size_t m_packetMax;
    std::chrono::milliseconds m_lead{9}, m_lateness{60};

    std::string m_path;
    PacketFormat m_given{}, m_format{};         // 0 in m_given: use the value of the file
    int m_file = -1;
    WaveInfo m_wave;
    int m_position = 0;
    int m_seek = -1;                            // position for the next resume
    int m_loops = 0, m_loopsLeft = 0;

    std::vector<uint8_t> m_packet;              // the next one, with room for its RTP header
    bool m_isRead = false;                      // m_packet holds sound
    uint16_t m_sequence = 0;
    uint32_t m_timestamp = 0, m_ssrc = 0;

    CTimedThread::Clock::time_point m_next;     // when the next packet leaves
    CTimedThread m_thread;
};
