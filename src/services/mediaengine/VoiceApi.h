// The engine's voice API: calls, tones, rings, recordings, audio modes and volume, behind one lock. Results are 0 or a
// negative errno value, as everywhere below.
#pragma once
#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <vector>
#include "Devices/AudioLayer.h"
#include "Devices/BoardInfo.h"
#include "Devices/BoardParameters.h"
#include "Devices/Mixer.h"
#include "Sounds/CallRecording.h"
#include "Sounds/FileRing.h"
#include "Sounds/Tones.h"
#include "Streams/CallControl.h"
#include "Streams/TalkChannels.h"

struct VoiceConfig;

class CVoiceApi {
public:
    // Called on the endpoint's event thread, without the API's lock, when a call receives another payload type.
    using RtpDetected = std::function<void(int callId, int payload)>;

    CVoiceApi(const VoiceConfig& config, RtpDetected detected);
    ~CVoiceApi();
    CVoiceApi(const CVoiceApi&) = delete;
    void Configure(const VoiceConfig& config);

    int TalkStart(int callId, const TalkParam& param);
    int TalkModify(int callId, const TalkParam& param);
    int TalkStop(int callId);
    int TalkHold(int callId, bool hold);
    int TalkJoin(const std::vector<int>& callIds);
    int TalkSplit(const std::vector<int>& callIds);
    int TalkMute(bool mute);

    void ToneLoad(const ToneTexts& texts);
    int TonePlay(int tone, int directions);
    int ToneStop(int directions);
    int DigitPlay(int digit);
    int DigitSend(int digit, int directions);
    int DigitPause();                           // ms until the far end can tell the next digit from this one

    int RingPlay(int directions, int loop, const std::string& path);
    int RingStop(int directions);
    int RingPause();
    int RingResume();
    int RingSeek(int seconds);

    int RecordStart(const std::string& path, int limitKb);      // 0: no limit
    int RecordStop();
    int RecordPause();
    int RecordResume();

    int SetMode(int ippMode, const PcmParameters* pcm = nullptr);       // not 0 if the Bluetooth path failed
    int Mode();
    int SetVolume(int volume);

private:
    using Guard = std::lock_guard<std::mutex>;

    AudioCallbacks AudioSide();
    CallControlCallbacks CallControlSide();
    static void OnEndpointEvent(int event, int stream, int slot, int index);
    void HandleEvent(int event, int stream, int slot, int index);
    void PlayReceivedDigit(int index);
    int CallOfStream(int stream);
    void PauseRecordingIfNoneActive();

    void ApplyDtmf(const VoiceConfig& config);
    void ApplySendGains(const VoiceConfig& config);
    void ApplySideTone(const VoiceConfig& config);
    void ApplyComfortNoise(const VoiceConfig& config);
    void ApplyVad(const VoiceConfig& config);
    void ApplyEcho(const VoiceConfig& config);
    void ApplyJitter(const VoiceConfig& config);
    void ApplyTones(const VoiceConfig& config);
    void ApplyRtcp(const VoiceConfig& config);

    std::mutex m_mutex;
    RtpDetected m_rtpDetected;
    std::atomic<int> m_band{0};
    int m_mode = 0;
    int m_volume = 0;
    bool m_isMuted = false;
    bool m_playsReceivedDigits = false;
    CBoardParameters m_parameters;
    CBoardInfo m_board;
    CAudioLayer m_audio;
    CMixer m_mixer;
    CCallControl m_ccu;
    CTalkChannels m_talks;
    CTones m_tones;
    CFileRing m_ring;
    CCallRecording m_recording;
};
