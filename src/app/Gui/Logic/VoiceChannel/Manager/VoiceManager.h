// The one audio controller of phoneui: follows hook switch and channel keys, and opens the device that a situation asks
// for. GUI thread.
#pragma once
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include "ChannelForResume.h"
#include "VPMMSGHandlerSIP.h"
#include "VolumeManager.h"
#include "WirelessHeadset.h"
#include "audiopath.h"

class CVoiceManager {
public:
    static CVoiceManager* GetInstance();

    void Init();
    CVPMMSGHandlerSIP& Handler() { return m_handler; }
    CVolumeManager& Volume() { return m_volume; }

    // Channel (ChannelSwitch.cpp)
    void SwitchChannel(CHANNEL_MODE mode);
    CHANNEL_MODE GetCurrentChannel() const { return m_currentChannel; }
    bool GetHandsetStatus() const { return m_handset; }
    bool GetHandfreeStatus() const { return m_handfree; }
    bool GetHeadsetStatus() const { return m_bHeadset; }
    void SetHandfreeStatus(bool on);
    void SetGroup(bool forceOpen);
    static bool IsChannelKey(int key);
    bool OnChannelKeyPress(int key);
    bool GetHandsetState() const;               // reads the hook switch; true: lifted

    void SetBTHSStatus(bool connected);
    bool IsBTHSChannelAvailable() const;
    bool IsBluetoothMode() const;
    bool OpenBluetoothChannel();
    bool CloseBluetoothChannel();

    // The audio of calls
    void StartTalk(int callId, const VOICE_PARAM* param);
    void StopTalk(int callId);
    void ResetTalk(const VOICE_PARAM* param, int callId);
    void SetMuteVoice(int callId, bool mute);
    void ResetVPM();
    bool PreviewVideo(int preview);

    // Rings and tones (RingTone.cpp)
    void PlayRing(const std::string& path);
    void StopRing(bool onlyPreview);
    bool IsPlayingRing() const { return m_bPlayingRing; }
    bool IsRingHeadset() const;
    static std::string FindRingFile(std::string name);
    static std::string DefaultRingFile();
    const std::string& GetRingFile() const { return m_ringFile; }
    void PlayTone(TONE_TYPE tone, int durationMs, CHANNEL_MODE channel, int strategy);
    void StopTone(TONE_TYPE tone);
    bool IsPlayingTone() const { return m_playingTone; }
    void PlayDTMF(int key, bool force);
    bool OnTimer(uintptr_t timer);

    // Wireless headset adapter
    void EHSInsert(int index);
    void EHSRemove();
    void CloseEHS();
    void SwitchEHSStatus();
    int GetEHSIndex();
    void EHSOnKeyPressed();                     // from the expansion port's thread

    // ---- Not called in this phone

    void ExitEchoTest();
    void PlayDefaultRing();
    static bool IsRingFile(const char* path);   // 8 kHz mono mu-law

private:
    void OpenRealChannel(REAL_CHANNEL channel);
    void OpenIdleChannel();
    void OpenRingChannel();
    void OpenTalkChannel();
    void OpenHandset();
    void OpenHandfree(CHANNEL_MODE mode);
    void OpenHeadset(bool openWireless, bool twoHeadsets);
    void CloseHeadsetOnIdle();
    void OpenIdleToneChannel(CHANNEL_MODE channel);
    void OnHandfreeKey(bool agent);
    void OnHeadsetKey(bool agent);
    void LeaveHeadset(bool agent);
    void OnHookSwitch(bool lifted, bool agent);

    CVPMMSGHandlerSIP m_handler{*this};
    CVolumeManager m_volume{*this};
    CChannelForResume m_resume{*this};

    // Does nothing without an adapter. The lock is needed since the talk key comes on the expansion port's thread.
    template <class Action> void WithEHS(Action action)
    {
        const std::lock_guard lock(m_ehsLock);
        if (m_pEHS)
            action(*m_pEHS);
    }
    std::mutex m_ehsLock;
    std::unique_ptr<CWirelessHeadset> m_pEHS;

    bool m_handset = false;                     // lifted
    bool m_bHeadset = false;                    // chosen
    bool m_handfree = false;
    bool m_groupHeadset = false;                // group listening uses the headset, not the handset
    bool m_bluetooth = false;                   // connected
    CHANNEL_MODE m_currentChannel = CHANNEL_IDLE;

    int m_toneTimer = 0;
    bool m_playingTone = false;
    TONE_TYPE m_tone = TONE_ANY;
    bool m_bPlayingRing = false;
    std::string m_ringFile;
    bool m_videoPreview = false;
    std::set<int> m_talks;                      // call ids
};
