/*
 * Finds the volume that fits the current sound and device and sends it to the media engine. The
 * type comes from the call state and the channel, the value from the configuration under that
 * type's key, limited to the engine's range. SetVolumeToVPM then skips values that were already
 * sent, using m_lastType and m_lastVolume. For the ring volume it also starts or stops the ring
 * file, so changing the volume can change what the engine plays.
 */
#include "VolumeManager.h"
#include <algorithm>
#include "FindRow.h"
#include "VoiceManager.h"
#include "callcore.h"
#include "configParser.h"
#include "etlBase.h"
#include "trace.h"

// VOLUME_CURRENT has no key and would give an empty one, so callers replace it by a real type
// first.
static const char* KeyOf(VOLUME_TYPE type)
{
    static const struct { VOLUME_TYPE id; const char* key; } kKeys[] = {
        {VOLUME_RING,          "VolumeRing"},               {VOLUME_COLOR_RINGBACK, "VolumeColorRingback"},
        {VOLUME_TALK_HANDFREE, "VolumeTalkOutputHandfree"}, {VOLUME_TONE_HANDFREE,  "VolumeToneHandfree"},
        {VOLUME_TALK_HANDSET,  "VolumeTalkOutputHandset"},  {VOLUME_TONE_HANDSET,   "VolumeToneHandset"},
        {VOLUME_TALK_HEADSET,  "VolumeTalkOutputHeadset"},  {VOLUME_TONE_HEADSET,   "VolumeToneHeadset"},
        {VOLUME_GROUP,         "VolumeOutputGroup"},
    };
    const auto* row = FindRow(kKeys, type);
    return row ? row->key : "";
}

// Used for new values and for those read from the configuration, so a stored 20 is applied as 15
// and a -1 as 0.
static int Valid(int volume)
{
    const int valid = std::clamp(volume, CVPMMSGHandlerSIP::kMinVolume, CVPMMSGHandlerSIP::kMaxVolume);
    app_log(MODULE_VOICE, 6, "%d, %d\n", volume, valid);
    return valid;
}

void CVolumeManager::SetVolume(int volume, VOLUME_TYPE type, bool save)
{
    if (type == VOLUME_CURRENT)
        type = GetVolumeType(false);
    volume = Valid(volume);
    // Without save the value holds only until SetVolume(bool) applies the stored one again.
    if (save)
        configParser_SetConfigInt(KeyOf(type), volume);
    SetVolumeToVPM(type, volume);
}

void CVolumeManager::SetVolume(bool talk)
{
    const VOLUME_TYPE type = GetVolumeType(talk);
    const int volume = GetVolume(type);
    app_log(MODULE_VOICE, 6, "[VOICE] CVolumeManager::SetVolume iVolume=%d eType=%d\n", volume, type);
    SetVolumeToVPM(type, volume);
}

int CVolumeManager::GetVolume(VOLUME_TYPE type) const
{
    return Valid(configParser_GetConfigInt(KeyOf(type == VOLUME_CURRENT ? GetVolumeType(false) : type)));
}

VOLUME_TYPE CVolumeManager::GetVolumeType(bool talk) const
{
    bool talking = false, ringback = false;
    talkLogic_GetTalkAndColorRingbackStatus(talking, ringback);
    // The argument can only force the talk volume; false leaves the decision to the call logic.
    return GetVolumeTypeByChannel(talk || talking);
}

VOLUME_TYPE CVolumeManager::GetVolumeTypeByChannel(bool talking) const
{
    // Checked before the channel, so a ring for calls has the ring volume on whichever device it
    // is played.
    if (talkLogic_IsAllSessionRinging() && m_voice.IsPlayingRing())
        return VOLUME_RING;
    const bool headset = m_voice.GetHeadsetStatus(), lifted = m_voice.GetHandsetStatus();
    switch (m_voice.GetCurrentChannel()) {
        // Reached for example by a preview, which plays on this channel without ringing calls.
        case CHANNEL_RING:
            return VOLUME_RING;
        case CHANNEL_HANDSET:
            return talking ? VOLUME_TALK_HANDSET : VOLUME_TONE_HANDSET;
        case CHANNEL_HANDFREE: case CHANNEL_HANDFREE_MUTED: case CHANNEL_HANDFREE_ONLYMIC:
            return talking ? VOLUME_TALK_HANDFREE : VOLUME_TONE_HANDFREE;
        case CHANNEL_HEADSET: case CHANNEL_TWO_HEADSETS:
            return talking ? VOLUME_TALK_HEADSET : VOLUME_TONE_HEADSET;
        case CHANNEL_GROUP:
            return VOLUME_GROUP;
        case CHANNEL_IDLE:
            if (headset)
                return VOLUME_TONE_HEADSET;
            // A tone on the idle phone without a headset comes from the speaker, see
            // OpenIdleToneChannel, although the channel is still idle.
            return m_voice.IsPlayingTone() ? VOLUME_TONE_HANDFREE : VOLUME_TONE_HANDSET;
        case CHANNEL_AUTO:
            // The headset goes before the lifted handset, and the speaker is what remains. During
            // a talk with the handset lifted and no headset this gives VOLUME_TALK_HANDSET.
            if (talking)
                return headset ? VOLUME_TALK_HEADSET : lifted ? VOLUME_TALK_HANDSET : VOLUME_TALK_HANDFREE;
            return headset ? VOLUME_TONE_HEADSET : lifted ? VOLUME_TONE_HANDSET : VOLUME_TONE_HANDFREE;
        default:
            etlWarningMessage(false, __FILE__, __LINE__, "[VOICE] GetVolumeTypeByChannel, can't get correct channel!");
            return VOLUME_TONE_HANDSET;
    }
}

// Sends headset volumes even if unchanged, since their types cover two devices, a wired and a Bluetooth headset.
void CVolumeManager::SetVolumeToVPM(VOLUME_TYPE type, int volume)
{
    // Must run before the comparison below. If two rings in a row have volume 0, the second volume
    // counts as unchanged, yet its file still has to be stopped.
    if (type == VOLUME_RING)
        ProcessZeroVolumeOfRing(volume);
    const bool always = type == VOLUME_TALK_HEADSET || type == VOLUME_TONE_HEADSET;
    if (type == m_lastType && volume == m_lastVolume && !always) {
        app_log(MODULE_VOICE, 6, "[VOICE] Volume is same as before!\n");
        return;
    }
    app_log(MODULE_VOICE, 6, "[CVolumeManager::SetVolumeToVPM] eType=%d, Logic Volume=%d\n", type, volume);
    // A volume that could not be posted is not remembered, so the next request with the same value
    // tries again.
    if (!m_voice.Handler().SetVolumeToVPM(volume))
        return;
    m_lastType = type;
    m_lastVolume = volume;
}

// At volume 0 the phone still counts as ringing, but the ring file is not played.
void CVolumeManager::ProcessZeroVolumeOfRing(int volume)
{
    // Changing the ring volume while nothing rings must not start a file.
    if (!m_voice.IsPlayingRing())
        return;
    if (volume == 0) {
        app_log(MODULE_VOICE, 6, "CVolumeManager::ProcessZeroVolumeOfRing StopRing\n");
        m_voice.Handler().StopRing();
    } else if (!m_voice.Handler().IsRealPlayRing()) {
        app_log(MODULE_VOICE, 6, "CVolumeManager::ProcessZeroVolumeOfRing PlayRing\n");
        m_voice.Handler().PlayRing(m_voice.GetRingFile());
    }
}
