// All messages of phoneui to the media engine go through this class.
#pragma once
#include <string>
#include "audiopath.h"

enum REAL_CHANNEL : int {                       // device paths
    REAL_NONE, REAL_HANDSET, REAL_HEADSET, REAL_HANDFREE, REAL_GROUP_HEADSET, REAL_GROUP_HANDSET, REAL_TWO_HEADSETS,
    REAL_ONLYMIC, REAL_HANDFREE_MUTED
};

class CVoiceManager;

class CVPMMSGHandlerSIP {
public:
    explicit CVPMMSGHandlerSIP(const CVoiceManager& voice) : m_voice(voice) {}

    // Posts only if the path changes. If the message cannot be sent, the old path stays the current one.
    void OpenChannel(REAL_CHANNEL channel);
    void CloseBluetoothChannel();
    REAL_CHANNEL GetRealChannel() const { return m_realChannel; }
    void SetRealChannel(REAL_CHANNEL channel) { m_realChannel = channel; }

    void PlayTone(TONE_TYPE tone, int strategy);
    void StopTone();
    void PlayRing(const std::string& path);
    void StopRing();
    bool IsRealPlayRing() const { return m_realPlayRing; }         // the engine plays a file
    void PlayDTMF(int key);
    void SendRemoteDTMF(int callId, int digit, DTMF_DIR direction);

    void StartTalk(int callId, const VOICE_PARAM* param);
    void StopTalk(int callId);
    bool SetupNetwork(int callId, const VOICE_PARAM* param);
    void SetFarMute(int callId, const VOICE_PARAM* param, bool farMute);
    void SetCallHold(int callId);
    void StartConf(int count, const int* callIds);
    void StopConf(int count, const int* callIds);
    void SetMuteVoice(int callId, bool mute);
    void ResetVPM();                            // stops the audio of all calls

    enum ECHO_STEP { ECHO_EXIT, ECHO_ENTER, ECHO_RECORD, ECHO_PLAY };

    static constexpr int kMinVolume = 0, kMaxVolume = 15;
    bool SetVolumeToVPM(int volume);

    // ---- Not called in this phone

    void EchoTest(ECHO_STEP step);

private:
    bool PostMSGToVPM(uint32_t id, int wParam, int lParam);
    bool PostMSGToVPMEx(uint32_t id, int wParam, int lParam, int size, const void* data);
    static int MapToneType(TONE_TYPE tone);
    bool PostOpen(REAL_CHANNEL channel);
    void SetUpEngine();

    const CVoiceManager& m_voice;
    unsigned m_engine = 0;                      // thread of the engine
    int m_volume = -1;                          // last one sent; -1: none
    REAL_CHANNEL m_realChannel = REAL_NONE;
    bool m_realPlayRing = false;
};
