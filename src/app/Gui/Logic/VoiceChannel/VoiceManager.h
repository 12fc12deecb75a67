// The one audio controller of phoneui: follows hook switch and channel keys, and opens the device that a situation asks
// for. GUI thread.
#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include "VPMMSGHandlerSIP.h"
#include "VolumeManager.h"
#include "WirelessHeadset.h"
#include "audiopath.h"


// CWirelessHeadset::OnKeyPressed picks between the two EHS codes by its link state: off hook while
// the link is closed, on hook while it is open.
enum {
    KEY_HANDFREE = 0x1000039, KEY_HEADSET = 0x1000040, KEY_ON_HOOK = 0x2000080, KEY_OFF_HOOK = 0x2000081,
    KEY_EHS_OFF_HOOK = 0x2000084, KEY_EHS_ON_HOOK = 0x2000085
};

// Holds two kinds of state that must not be confused: the current channel, and the flags for the
// chosen device. The channel may be CHANNEL_IDLE while m_bHeadset is still set, and
// CWirelessHeadset then still counts the headset as in use.
class CVoiceManager {
public:
    static CVoiceManager& GetInstance();

    void Init();
    // Requests made through this reference, such as hold and conference in audiopath.cpp, go to
    // the handler without passing through this class, so none of the flags or m_vTalks change with
    // them.
    CVPMMSGHandlerSIP& Handler() { return m_vHandler; }
    CVolumeManager& Volume() { return m_vVolume; }

    // Channel (ChannelSwitch.cpp)
    void SwitchChannel(CHANNEL_MODE mode);
    CHANNEL_MODE GetCurrentChannel() const { return m_eCurrentChannel; }
    // Only records the channel. No device is opened or closed here; that takes SwitchChannel.
    void SetCurrentChannel(CHANNEL_MODE channel) { m_eCurrentChannel = channel; }
    bool GetHandsetStatus() const { return m_bHandset; }
    bool GetHandfreeStatus() const { return m_bHandfree; }
    bool GetHeadsetStatus() const { return m_bHeadset; }
    void SetHandfreeStatus(bool on);
    void SetGroup(bool forceOpen);
    static bool IsChannelKey(int key);
    bool OnChannelKeyPress(int key);
    bool GetHandsetState() const;               // of the hook switch itself: lifted

    void SetBTHSStatus(bool connected);
    bool GetBTHSStatus() const { return m_bBluetooth; }
    bool IsBTHSChannelAvailable() const;
    bool IsBluetoothMode() const;
    bool OpenBluetoothChannel();
    bool CloseBluetoothChannel();

    // Talks
    void StartTalk(int callId, const VOICE_PARAM* param);
    void StopTalk(int callId);
    void ResetTalk(const VOICE_PARAM* param, int callId);
    void SetMuteVoice(int callId, bool mute);
    void ResetVPM();
    void ExitEchoTest();
    bool PreviewVideo(int preview);

    // Rings and tones (RingTone.cpp)
    void PlayRing(const std::string& path);
    void PlayDefaultRing();
    void StopRing(bool onlyPreview);
    bool IsPlayingRing() const { return m_bPlayingRing; }
    bool IsRingHeadset() const;
    bool IsRingInMenu() const { return false; }
    static bool IsRingFile(const char* path);   // 8 kHz mono mu-law
    const std::string& GetRingFile() const { return m_sRingFile; }
    void PlayTone(TONE_TYPE tone, int durationMs, CHANNEL_MODE channel, int strategy);
    void StopTone(TONE_TYPE tone);
    bool IsPlayingTone() const { return m_bPlayingTone; }
    void PlayDTMF(int key, bool force);
    bool OnTimer(unsigned long timer);

    // Wireless headset adapter
    void EHSInsert(int index);
    void EHSRemove();
    void CloseEHS();
    void SwitchEHSStatus();
    int GetEHSIndex();
    // Runs beside GUI thread calls such as EHSRemove, so m_pEHS can be reached from two threads.
    void EHSOnKeyPressed();                     // from the expansion port's thread

private:
    void OpenRealChannel(REAL_CHANNEL channel);
    void OpenIdleChannel();
    void OpenRingChannel();
    void OpenTalkChannel();
    void OpenHandset();
    void OpenHandfree(CHANNEL_MODE mode);
    void OpenHeadset(bool openWireless, bool twoHeadsets);
    void CloseHeadsetOnIdle();
    void SwitchChannelToPlayToneOnIdle();
    bool OnHandfreeKey();
    bool OnHeadsetKey();
    bool OnKeyPressForCallCenter(int key);
    bool OnHeadsetKeyForCallCenter();
    bool OtherKey(int key);
    std::string DefaultRingFile() const;

    CVPMMSGHandlerSIP m_vHandler;
    // Gets this object while it is still being constructed. The flags below are not yet
    // initialised at that moment, so the constructor of CVolumeManager must not read them.
    CVolumeManager m_vVolume{*this};
    std::recursive_mutex m_vEHSLock;
    // Destroying the adapter also kills its two timers. It is declared after m_vEHSLock and is
    // therefore destroyed before the lock.
    std::unique_ptr<CWirelessHeadset> m_pEHS;   // null without an adapter

    bool m_bHandset = false;                    // lifted
    // Outlasts a call: it can be set on an idle phone, and the next talk is then expected to open
    // the headset.
    bool m_bHeadset = false;                    // chosen
    bool m_bHandfree = false;
    bool m_bGroupHeadset = false;               // the last group was with the headset
    bool m_bBluetooth = false;                  // connected
    CHANNEL_MODE m_eCurrentChannel = CHANNEL_IDLE;

    // Must not share its address with another live timer id, so it has to stay a member of the
    // single instance and not become a temporary.
    int m_iToneTimer = 0;                       // its address is the timer's id
    bool m_bPlayingTone = false;
    TONE_TYPE m_eTone = TONE_ANY;
    bool m_bPlayingRing = false;
    std::string m_sRingFile;
    bool m_bVideoPreview = false;
    // Keyed by call id, so one call has at most one entry. The blocks are not owned here.
    std::map<int, const VOICE_PARAM*> m_vTalks; // the callers' blocks, never read
};
