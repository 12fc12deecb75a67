// A wireless headset base on the expansion port: its link follows the channel, it rings, and its talk key is a channel
// key. The talk key comes from the port's own thread, everything else from the GUI thread.
#pragma once
#include <cstdint>

class CVoiceManager;

class CWirelessHeadset {
public:
    CWirelessHeadset(const CVoiceManager& voice, int index);
    ~CWirelessHeadset();

    void Open(bool force);
    void Close(bool force);
    void PlayRing();
    void StopRing();
    bool OnTimer(uintptr_t timer);
    void SwitchEHSStatus();
    void OnKeyPressed();
    int GetIndex() const { return m_iIndex; }

private:
    void Control(int command);
    bool IsHeadsetInUse() const;

    const CVoiceManager& m_voice;
    bool m_open = false;
    bool m_ringing = false;
    int m_ringRepeat = 3000;                    // ms
    int m_stopDelay = 500;
    const int m_iIndex;                         // below 0 there is no device to command
};
