// One volume for each kind of sound and device; the one of the channel in use goes to the media engine.
#pragma once
#include "audiopath.h"

class CVoiceManager;

class CVolumeManager {
public:
    explicit CVolumeManager(CVoiceManager& voice) : m_voice(voice) {}

    void SetVolume(int volume, VOLUME_TYPE type, bool save);
    void SetVolume(bool talk);                  // applies what is stored for the channel in use
    int GetVolume(VOLUME_TYPE type) const;
    VOLUME_TYPE GetVolumeType(bool talk) const;
    VOLUME_TYPE GetVolumeTypeByChannel(bool talking) const;

private:
    void SetVolumeToVPM(VOLUME_TYPE type, int volume);
    void ProcessZeroVolumeOfRing(int volume);

    CVoiceManager& m_voice;
    VOLUME_TYPE m_lastType = VOLUME_CURRENT;    // as last sent
    int m_lastVolume = -1;
};
