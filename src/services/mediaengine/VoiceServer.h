// The message thread "vaServer": turns the messages of the phone's voice channel into calls of the voice API.
#pragma once
#include <atomic>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>
#include "Devices/BluetoothLink.h"
#include "Sounds/EchoTest.h"
#include "VoiceConfig.h"
#include "etlMessage.h"
#include "ipp.h"
#include "threadTimer.h"

class CVoiceServer {
public:
    explicit CVoiceServer(VoiceConfig& config);
    ~CVoiceServer();
    CVoiceServer(const CVoiceServer&) = delete;

    void StartEchoTest();
    void Run();                                 // until TM_QUIT
    int OnMessage(msgObject& msg);

private:
    struct Request {
        uint32_t id;
        int wParam, lParam;
        msgObject& message;                     // carries the request's data

        std::optional<TalkParam> Param() const; // from a VOICE_PARAM in the message; empty if it is invalid
    };
    struct Talk {
        int callId;
        TalkParam param;
        bool isSilenced = false;                // received audio is muted while a tone plays
    };
    struct Digit { int callId, digit; };
    struct Voice {                              // created before its users and destroyed after them
        Voice(const VoiceConfig& config, CVoiceApi::RtpDetected detected) : api(ipp_create(config, std::move(detected)))
        {
        }
        ~Voice() { ipp_terminate(); }
        CVoiceApi& api;
    };
    struct Handler {
        uint32_t id;
        const char* name;
        void (CVoiceServer::*handle)(const Request&);
    };
    static const Handler kHandlers[24];

    void Reload(const Request& request);
    void msg_process(const Request& request);

    void OnTalkStart(const Request& request);
    void OnTalkMute(const Request& request);
    void OnTalkHold(const Request& request);
    void OnTalkConference(const Request& request);
    void OnTalkReset(const Request& request);
    void OnSendDigit(const Request& request);
    void OnPlayDigit(const Request& request);
    void OnPlayTone(const Request& request);
    void OnPlayFile(const Request& request);
    void OnRecordFile(const Request& request);
    void OnOpenMode(const Request& request);
    void OnOpenGroupMode(const Request& request);
    void OnOpenBluetoothMode(const Request& request);
    void OnOpenMicrophoneMode(const Request& request);
    void OnSetVolume(const Request& request);
    void OnEchoTest(const Request& request);
    void OnLoopTest(const Request& request);
    void OnObsoleteVolume(const Request& request);

    void StartTalk(const Request& request);
    void StopTalks(int callId);
    void JoinTalks();
    bool SplitTalks();
    std::vector<int> CallIds() const;
    Talk* FindTalk(int callId);

    void SendNextDigit();
    void StopTone();
    void MuteReceivedAudio();
    void OpenMode(int ippMode);
    void OnRtpDetected(int callId, int payload);
    void AdaptCodec(Talk& talk, int payload);
    void WaitForAdaptation();

    VoiceConfig& m_config;
    std::mutex m_mutex;
    std::vector<Talk> m_talks;                  // in the order of their start
    bool m_isConference = false;
    bool m_isRtpDetected = false;
    bool m_adaptsToRtp = false;
    int m_toneState = 1;                        // lParam of the PLAY_TONE that plays, 1 without a tone
    std::deque<Digit> m_digits;                 // typed faster than the far end can tell them apart
    IntervalTimer m_digitTimer;                 // until the next digit may be sent
    std::thread m_adaptation;
    std::atomic<bool> m_isAdapting{false};
    Voice m_voice;
    CBluetoothLink m_bluetooth{m_voice.api};
    CEchoTest m_echo{m_voice.api};
};
