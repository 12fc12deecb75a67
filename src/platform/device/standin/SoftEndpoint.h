// The DSP endpoint in software: five streams, three devices with one microphone and one loudspeaker, and the tones.
// Results are 0 or a negative errno value. Any thread may call.
#pragma once
#include <atomic>
#include <bitset>
#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>
#include <thread>
#include "EptEventQueue.h"
#include "EptParameters.h"
#include "RtpStream.h"
#include "SoundFiles.h"

class CSoftEndpoint {
public:
    static constexpr int kStreams = 5;
    static constexpr int kDevices = 3;

    ~CSoftEndpoint() { Stop(); }

    int Start();                        // a thread that calls Step every 10 ms
    int Stop();                         // ends it, and calls that wait for an event
    void Step(int64_t number);          // 10 ms of sound for all streams; never on two threads at once

    int CreateStream(const stream_parm& parm);                          // its id
    int ModifyStream(int stream, const stream_parm& parm);
    int DeleteStream(int stream);
    int QueryStream(int stream, int element, void* values);
    int Attach(int device, int stream, bool on);
    int Join(int first, int second, bool on);

    int PlayTone(int stream, int tone, const EptTone& request);
    int ConfigureTone(int tone, const EptToneProfile& profile);
    int PlayRingPacket(int stream, const uint8_t* packet, size_t size, bool first, bool wideband);   // waits for room

    int SetParameter(int device, int parameter, const int32_t* values);
    int QueryParameter(int device, int parameter, int32_t* values);
    CEptEventQueue& Events() { return m_events; }

private:
    struct Talk {
        explicit Talk(CRtpReceiver::EventHandler raise) : stream(std::move(raise)) {}
        CRtpStream stream;
        std::bitset<kDevices> devices;
        std::bitset<kStreams> joined;
        SoundStep received = {};
    };

    void Run();
    bool HasWork() const;                                       // a stream or a tone is active
    void WaitForWork();
    SoundStep ApplyVolume(SoundStep heard);                     // of the device that is in use
    SoundStep MixStreams(int64_t time, const SoundStep& spoken);    // returns what the user hears
    SoundStep OutgoingSound(const Talk& talk, const SoundStep& spoken) const;
    Talk* Find(int stream);

    std::mutex m_mutex;
    std::condition_variable m_stepDone, m_changed;
    std::optional<Talk> m_talks[kStreams];
    CEptParameters m_devices[kDevices] = {CEptParameters(0), CEptParameters(0), CEptParameters(2)};
    std::map<int, EptToneProfile> m_tones;
    CToneGenerator m_localTone;
    CEptEventQueue m_events;

    // only used by the endpoint's thread
    CMicrophone m_microphone;
    CLoudspeaker m_loudspeaker;
    SoundStep m_spoken = {};

    std::mutex m_threadMutex;
    std::thread m_thread;
    std::atomic<bool> m_running = false;
};
