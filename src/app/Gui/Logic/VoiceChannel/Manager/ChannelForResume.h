// Restores the channel when a ring or tone ends, unless the user has chosen another one meanwhile.
#pragma once
#include "audiopath.h"

class CVoiceManager;

class CChannelForResume {
public:
    explicit CChannelForResume(CVoiceManager& voice) : m_voice(voice) {}

    void SetChannelBeforeRing(CHANNEL_MODE channel) { m_eChannelBeforeRing = channel; }
    void SetChannelBeforeTone(CHANNEL_MODE channel) { m_eChannelBeforeTone = channel; }
    void ResumeAfterRing();
    void ResumeAfterTone();
    void ChannelKeyPress() { m_eChannelBeforeRing = m_eChannelBeforeTone = CHANNEL_AUTO; }

private:
    void Resume(CHANNEL_MODE& channel);

    CVoiceManager& m_voice;
    CHANNEL_MODE m_eChannelBeforeRing = CHANNEL_AUTO;       // none
    CHANNEL_MODE m_eChannelBeforeTone = CHANNEL_AUTO;
};
