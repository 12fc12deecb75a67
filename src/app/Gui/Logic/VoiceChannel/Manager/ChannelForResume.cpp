#include "ChannelForResume.h"
#include <utility>
#include "VoiceManager.h"
#include "callcore.h"
#include "trace.h"

void CChannelForResume::ResumeAfterRing()
{
    app_log(MODULE_VOICE, 6, "[VOICE] CChannelForResume::ResumeAfterRing() m_eChannelBeforeRing=%d\n",
            m_eChannelBeforeRing);
    Resume(m_eChannelBeforeRing);
}

void CChannelForResume::ResumeAfterTone()
{
    app_log(MODULE_VOICE, 6, "[VOICE] CChannelForResume::ResumeAfterTone() m_eChannelBeforeTone=%d\n",
            m_eChannelBeforeTone);
    Resume(m_eChannelBeforeTone);
}

void CChannelForResume::Resume(CHANNEL_MODE& remembered)
{
    const CHANNEL_MODE channel = std::exchange(remembered, CHANNEL_AUTO);
    const bool call = talkLogic_SessionExist(false);
    if (channel == CHANNEL_GROUP) {
        m_voice.SetGroup(true);
    } else if (channel != CHANNEL_AUTO && channel != CHANNEL_RING && !(channel == CHANNEL_IDLE && call)) {
        m_voice.SwitchChannel(channel);         // but never back to idle during a call
        if (call)
            m_voice.SwitchEHSStatus();          // reopens the link, which the speaker has closed
    }
}
