// Rings, tones and key tones, and the channel that they need.
#include <cstdio>
#include <cstring>
#include "Bluetooth.h"
#include "CommonAPI.h"
#include "InputHook.h"
#include "TalkUI.h"
#include "UIManager.h"
#include "VoiceManager.h"
#include "callcore.h"
#include "configParser.h"
#include "etlFile.h"
#include "phonekit.h"
#include "threadTimer.h"
#include "trace.h"

// A path of 99 characters is still accepted. One of 100 makes PlayRing take the default ring and
// FindRingFile return an empty string.
constexpr size_t kMaxRingPath = 99;
constexpr char kDefaultRing[] = "/phone/resource/sysdata/sound/Ring1.wav";

static bool IsSilent(const std::string& path)
{
    return CommonAPI_StringMatch(path, "Silent.wav", false, MATCH_ANYWHERE) ||
           CommonAPI_StringMatch(path, "Silence.wav", false, MATCH_ANYWHERE);
}

bool CVoiceManager::IsRingHeadset() const
{
    // The setting alone does not decide: while no headset is chosen, the result is false for every
    // configured device.
    const int device = configParser_GetConfigInt("RingerDevice");
    return (device == 1 || device == 2) && m_bHeadset;
}

// Compares the bytes behind the RIFF size: form type and format chunk.
bool CVoiceManager::IsRingFile(const char* path)
{
    static const unsigned char kMuLaw[] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' ', 18, 0, 0, 0, 7, 0, 1, 0,
                                           0x40, 0x1F, 0, 0, 0x40, 0x1F, 0, 0, 1, 0};
    unsigned char header[8 + sizeof kMuLaw];
    FILE* file = path ? fopen(path, "rbe") : nullptr;
    if (!file)
        return false;
    // Asks for the whole header as one item, so a file shorter than these 34 bytes counts as not
    // read and is refused.
    const bool read = fread(header, sizeof header, 1, file) == 1;
    fclose(file);
    return read && memcmp(header + 8, kMuLaw, sizeof kMuLaw) == 0;
}

// Starts a ring, or replaces one that plays another file. Asking again for the file already
// playing changes nothing, so the channel remembered for the time after the ring is not
// overwritten by the ring's own channel.
void CVoiceManager::PlayRing(const std::string& given)
{
    const std::string path = given.size() > kMaxRingPath ? DefaultRingFile() : given;
    if (path.empty() || (m_bPlayingRing && path == m_ringFile))
        return;
    // Ends the old ring completely, with its mute and its channel, before the state for the new
    // one is recorded.
    if (m_bPlayingRing)
        StopRing(false);
    // Has to come before OpenRingChannel, which may change m_currentChannel.
    m_resume.SetChannelBeforeRing(m_currentChannel);
    OpenRingChannel();
    m_ringFile = path;

    // Decides only about the headsets. A silent file, or a ring while not all calls are ringing,
    // still goes to the media engine below.
    const bool heard = !IsSilent(path) && talkLogic_IsAllSessionRinging();
    if (heard) {
        WithEHS([](CWirelessHeadset& headset) {
            app_log(MODULE_VOICE, 6, "m_pEHS->PlayRing()\n");
            headset.PlayRing();
        });
    }
    // If the user has muted already, nothing is sent here, and the same test in StopRing then
    // leaves the user's mute in place.
    if (!talkLogic_GetMuteStatus())
        m_handler.SetMuteVoice(-1, true);
    if (heard && m_bluetooth)
        Bluetooth_HSPlayRing();
    m_bPlayingRing = true;
    app_log(MODULE_VOICE, 6, "[VOICE]CVoiceManager::PlayRing: strRingFile=[%s]\n", path.c_str());
    m_handler.PlayRing(path);
    // Comes last because the volume code reads m_bPlayingRing and m_ringFile. With a stored ring
    // volume of 0 it stops the file that was just started, while m_bPlayingRing stays true.
    m_volume.SetVolume(false);
}

// A name without a path, like "Ring1.wav", is one of the phone's own rings. "Default" and "Common" are no rings.
std::string CVoiceManager::FindRingFile(std::string name)
{
    const std::string lower = CommonAPI_StringConvert(name, CONVERT_LOWER);
    if (name.empty() || lower == "default" || lower == "common")
        return "";
    // "Ring1.wav" becomes "Resource:Ring1.wav", which the next call turns into a real path in
    // place. The length is checked only after that, since the real path is what gets played.
    if (name.find_first_of(":/") == std::string::npos)
        name = "Resource:" + name;
    CommonUnits_Hide2Real(name, PH_FILE_RING);
    return name.size() <= kMaxRingPath && pathFileExist(name.c_str()) ? name : "";
}

// Never returns an empty string: if the configured ring is missing, too long or no ring at all,
// the built-in path is used.
std::string CVoiceManager::DefaultRingFile()
{
    const std::string chosen = FindRingFile(configParser_GetConfigString("CurrentRing"));
    return chosen.empty() ? kDefaultRing : chosen;
}

void CVoiceManager::PlayDefaultRing()
{
    const std::string path = DefaultRingFile();
    app_log(MODULE_VOICE, 6, "%s\n", path.c_str());
    PlayRing(path);
}

// With onlyPreview set, a ring that belongs to a call goes on. Without a ring the call does
// nothing, so it may be repeated.
void CVoiceManager::StopRing(bool onlyPreview)
{
    if (!m_bPlayingRing || (onlyPreview && talkLogic_IsSessionPlayingRing()))
        return;
    // Needs no test whether the headset was rung, since the adapter ignores a stop when it is not
    // ringing.
    WithEHS([](CWirelessHeadset& headset) { headset.StopRing(); });
    if (!talkLogic_GetMuteStatus())
        m_handler.SetMuteVoice(-1, false);
    if (m_bluetooth)
        Bluetooth_HSStopRing();
    m_bPlayingRing = false;
    m_handler.StopRing();
    app_log(MODULE_VOICE, 6, "[VOICE]CVoiceManager::StopRing\n");
    m_ringFile.clear();
    m_resume.ResumeAfterRing();
    // While other calls are still ringing, the ring channel stays open.
    const bool othersRing = talkLogic_SessionExist(false) && talkLogic_IsAllSessionRinging();
    if (m_currentChannel == CHANNEL_RING && !othersRing)        // after a preview, or if the handset has moved
        SwitchChannel(CHANNEL_AUTO);
    talkUI_UpdateChannelIcon();
}

// Plays a tone, if needed on another channel that is given back by StopTone. The same tone with a
// different channel is only moved there, not started again.
void CVoiceManager::PlayTone(TONE_TYPE tone, int durationMs, CHANNEL_MODE channel, int strategy)
{
    const bool isNew = !m_playingTone || tone != m_tone;
    if (!isNew && (channel == CHANNEL_AUTO || channel == m_currentChannel))
        return;
    if (isNew && m_playingTone)
        StopTone(TONE_ANY);
    m_playingTone = true;

    // On the handset with CHANNEL_HANDFREE asked for, "other" is true: the handset is remembered
    // and the channel switched. In group mode the speaker is already on, so isHeard is true,
    // nothing is switched and CHANNEL_AUTO is remembered.
    const bool isIdle = m_currentChannel == CHANNEL_IDLE && !talkLogic_SessionExist(false);
    const bool hasSpeaker = m_currentChannel == CHANNEL_GROUP || m_currentChannel == CHANNEL_RING;
    const bool isHeard = channel == CHANNEL_HANDFREE && hasSpeaker;
    const bool other = !isIdle && channel != CHANNEL_AUTO && channel != m_currentChannel && !isHeard;
    m_resume.SetChannelBeforeTone(other ? m_currentChannel : CHANNEL_AUTO);
    if (isIdle)
        OpenIdleToneChannel(channel);
    else if (other)
        SwitchChannel(channel);

    // Without a positive duration no timer is started here.
    if (durationMs > 0) {
        m_toneTimer = durationMs;
        startTimer(m_toneTimer);
    }
    m_volume.SetVolume(false);
    if (!isNew)
        return;
    m_handler.PlayTone(tone, strategy);
    m_tone = tone;
}

// Opens speaker or headset, never the handset on its hook. The channel stays idle, so that keys switch it as usual.
void CVoiceManager::OpenIdleToneChannel(CHANNEL_MODE channel)
{
    if (!m_bHeadset || channel == CHANNEL_HANDFREE)
        OpenRealChannel(REAL_HANDFREE);
    else
        OpenRealChannel(voice_IsCallCenterMode() && m_handset ? REAL_TWO_HEADSETS : REAL_HEADSET);
}

void CVoiceManager::StopTone(TONE_TYPE tone)
{
    if (!m_playingTone || (tone != TONE_ANY && tone != m_tone))
        return;
    // Also makes the tone timer fire only once, as OnTimer ends the tone through this method.
    stopTimer(m_toneTimer);
    m_handler.StopTone();
    m_playingTone = false;
    m_tone = TONE_ANY;
    m_resume.ResumeAfterTone();
    // A tone on the idle phone opened a device without leaving CHANNEL_IDLE, so the idle state of
    // the devices must be set up again.
    if (m_currentChannel == CHANNEL_IDLE)
        OpenIdleChannel();
}

bool CVoiceManager::OnTimer(uintptr_t timer)
{
    if (timer == timerIdOf(m_toneTimer)) {
        StopTone(TONE_ANY);
        return true;
    }
    // Stays false if there is no adapter or the timer is not one of its own.
    bool handled = false;
    WithEHS([&](CWirelessHeadset& headset) { handled = headset.OnTimer(timer); });
    return handled;
}

void CVoiceManager::PlayDTMF(int key, bool force)
{
    if (configParser_GetConfigInt("VolumeButtonSoundOn") == 0)
        return;
    // In a call the talk screen must be shown and the call logic must agree. Without a call only
    // digit keys on the idle screen are silent: for a 5 there, both halves of the condition are
    // false.
    const bool wanted = talkLogic_SessionExist(false) ? UIManager_IsInTalk() && talkLogic_IsPlayKeyDTMF(key)
                                                      : !UIManager_IsInIdle() || !IsDigitKey(key);
    const bool due = !m_bPlayingRing && key != PHONE_KEY_DECREASE && key != PHONE_KEY_INCREASE && wanted;
    // force overrides the ring, the volume keys and the screen, but not the setting checked at the
    // top.
    if (!due && !force)
        return;
    StopTone(TONE_ANY);
    m_handler.PlayDTMF(key);
}
