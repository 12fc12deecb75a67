// Selects the audio device: handset, headset or speaker.
#include <fcntl.h>
#include "InputHook.h"
#include "TalkUI.h"
#include "TestMode.h"
#include "VoiceManager.h"
#include "callcore.h"
#include "configParser.h"
#include "kdev.h"
#include "lamps.h"
#include "phonekit.h"
#include "trace.h"

static bool IsSet(const char* key) { return configParser_GetConfigInt(key) != 0; }

static void LightHeadset(bool on)
{
    if (!TestMode_IsTestRunning())
        ledlamp::ledlamp_PostEvent(ledlamp::LAMP_HEADSET, on);
}

void CVoiceManager::OpenRealChannel(REAL_CHANNEL channel)
{
    m_handler.OpenChannel(channel);
    m_volume.SetVolume(false);
    talkUI_UpdateChannelIcon();
}

void CVoiceManager::SwitchChannel(CHANNEL_MODE mode)
{
    switch (mode) {
        case CHANNEL_AUTO: return SwitchChannel(talkLogic_SessionExist(false) ? CHANNEL_TALK : CHANNEL_IDLE);
        case CHANNEL_IDLE: return OpenIdleChannel();
        case CHANNEL_RING: return OpenRingChannel();
        case CHANNEL_HANDSET: return OpenHandset();
        case CHANNEL_HANDFREE: case CHANNEL_HANDFREE_MUTED: case CHANNEL_HANDFREE_ONLYMIC: return OpenHandfree(mode);
        case CHANNEL_HEADSET: return OpenHeadset(false, false);
        case CHANNEL_GROUP: return SetGroup(false);
        case CHANNEL_TALK: return OpenTalkChannel();
        case CHANNEL_TWO_HEADSETS: return OpenHeadset(false, true);
    }
}

void CVoiceManager::OpenTalkChannel()
{
    if (m_bPlayingRing)
        OpenRingChannel();
    else if (m_bHeadset)
        OpenHeadset(false, voice_IsCallCenterMode() && m_handset);
    else if (m_handset && !voice_IsCallCenterMode())
        OpenHandset();
    else
        OpenHandfree(CHANNEL_HANDFREE);
}

// Without a call the handset's or headset's path stays open, ready for the next one.
void CVoiceManager::OpenIdleChannel()
{
    if (m_currentChannel != CHANNEL_IDLE)
        ResetVPM();
    const bool prior = IsSet("HeadsetPriorSwitch"), last = IsSet("LastHeadSet");
    app_log(MODULE_VOICE, 6, "[CVoiceManager::OpenIdleChannel] [%d][%d][%d]\n", m_bHeadset, prior, last);
    m_currentChannel = CHANNEL_IDLE;
    if (m_bHeadset)
        OpenHeadset(false, false);
    else if (prior && last)
        OpenHeadset(true, false);
    else
        OpenHandset();
    m_currentChannel = CHANNEL_IDLE;
    talkUI_UpdateChannelIcon();
}

void CVoiceManager::OpenRingChannel()
{
    REAL_CHANNEL channel = REAL_HANDFREE;
    if (IsRingHeadset()) {
        ledlamp::ledlamp_PostEvent(ledlamp::LAMP_HEADSET, true);
        channel = configParser_GetConfigInt("RingerDevice") == 2 ? REAL_GROUP_HEADSET : REAL_HEADSET;
    }
    if (talkLogic_IsAllSessionRinging() && m_handfree)
        SetHandfreeStatus(false);
    m_currentChannel = CHANNEL_RING;
    OpenRealChannel(channel);
}

void CVoiceManager::OpenHandset()
{
    if (m_currentChannel == CHANNEL_HANDSET) {
        etlWarningMessage(false, __FILE__, __LINE__, "[VOICE] current channel is already handset!");
        return;
    }
    app_log(MODULE_VOICE, 6, "[CVoiceManager::OpenHandset]\n");
    m_currentChannel = CHANNEL_HANDSET;
    CloseEHS();                                 // so that the wireless headset's key can take the call back
    SetHandfreeStatus(false);
    LightHeadset(false);
    OpenRealChannel(REAL_HANDSET);
}

void CVoiceManager::OpenHandfree(CHANNEL_MODE mode)
{
    if (m_currentChannel == mode) {
        app_log(MODULE_VOICE, 4, "[Warning] current channel is already handfree!\n");
        SetHandfreeStatus(true);
        return;
    }
    app_log(MODULE_VOICE, 6, "[CVoiceManagerOpenHandfree] eChannel=%d\n", mode);
    m_currentChannel = mode;
    m_bHeadset = false;
    CloseEHS();
    SetHandfreeStatus(true);
    LightHeadset(false);
    CommonUnits_RemoveStatus(STATUS_HEADSET);
    OpenRealChannel(mode == CHANNEL_HANDFREE_MUTED ? REAL_HANDFREE_MUTED
                    : mode == CHANNEL_HANDFREE_ONLYMIC ? REAL_ONLYMIC : REAL_HANDFREE);
}

void CVoiceManager::OpenHeadset(bool openWireless, bool twoHeadsets)
{
    const CHANNEL_MODE mode = twoHeadsets ? CHANNEL_TWO_HEADSETS : CHANNEL_HEADSET;
    if (m_currentChannel == mode) {
        if (twoHeadsets)
            app_log(MODULE_VOICE, 4, "[Warning] current channel is already 2headset!\n");
        else
            etlWarningMessage(false, __FILE__, __LINE__, "[VOICE] current channel is already headset!");
        return;
    }
    app_log(MODULE_VOICE, 6, "[CVoiceManager::OpenHeadset] b2HeadsetMode = %d\n", twoHeadsets);
    m_currentChannel = mode;
    SetHandfreeStatus(false);
    m_bHeadset = true;
    if (openWireless && talkLogic_SessionExist(false))
        WithEHS([](CWirelessHeadset& headset) { headset.Open(false); });
    LightHeadset(true);
    CommonUnits_AddStatus(STATUS_HEADSET, "");
    OpenRealChannel(twoHeadsets ? REAL_TWO_HEADSETS : REAL_HEADSET);
    if (!IsSet("LastHeadSet"))
        configParser_SetConfigInt("LastHeadSet", 1);
}

void CVoiceManager::SetGroup(bool forceOpen)
{
    const bool cancel = m_currentChannel == CHANNEL_GROUP;
    app_log(MODULE_VOICE, 6, "[CVoiceManager::SetGroup] bForceToOpen=%d, bCancel=%d\n", forceOpen, cancel);
    if (IsBluetoothMode()) {
        app_log(MODULE_VOICE, 4, "Not support group mode while channel is bluetooth headset\n");
        return;
    }
    if (voice_IsCallCenterMode()) {
        if (m_currentChannel == CHANNEL_HEADSET)
            OpenHeadset(false, true);
        return;
    }
    if (cancel && !forceOpen)
        return m_groupHeadset ? OpenHeadset(false, false) : OpenHandset();

    if (m_currentChannel != CHANNEL_HANDSET && m_currentChannel != CHANNEL_HEADSET && !m_handset) {
        etlWarningMessage(false, __FILE__, __LINE__, "[VOICE] Invalid to open group!");
        return;
    }
    m_groupHeadset = m_currentChannel == CHANNEL_HEADSET;
    SetHandfreeStatus(true);
    m_currentChannel = CHANNEL_GROUP;
    OpenRealChannel(m_groupHeadset ? REAL_GROUP_HEADSET : REAL_GROUP_HANDSET);
}

void CVoiceManager::SetHandfreeStatus(bool on)
{
    if (on != m_handfree)
        app_log(MODULE_VOICE, 6, "[VOICE] SetHandfreeStatus = %d\n", on);
    m_handfree = on;
}

void CVoiceManager::CloseHeadsetOnIdle()
{
    if (IsSet("LastHeadSet"))
        configParser_SetConfigInt("LastHeadSet", 0);
    m_bHeadset = false;
    SwitchChannel(CHANNEL_IDLE);
}

// Keys. In call-centre mode the handset is a second headset, on which a trainer listens.

bool CVoiceManager::IsChannelKey(int key)
{
    return key == PHONE_KEY_HANDFREE || key == PHONE_KEY_HEADSET || key == PHONE_KEY_ON_HOOK ||
           key == PHONE_KEY_OFF_HOOK || key == PHONE_KEY_EHS_OPEN || key == PHONE_KEY_EHS_CLOSE;
}

bool CVoiceManager::OnChannelKeyPress(int key)
{
    if (key == PHONE_KEY_ON_HOOK || key == PHONE_KEY_OFF_HOOK)
        m_handset = key == PHONE_KEY_OFF_HOOK;  // whichever device is in use
    if (!IsSet("HeadSetKeyInTalkSwitch") && m_bHeadset && talkLogic_IsSessionInTalking())
        return false;
    const bool agent = voice_IsCallCenterMode();
    if (agent)
        app_log(MODULE_VOICE, 6, "[VOICE] CVoiceManager::OnKeyPressForCallCenter iKey=%d\n", key);
    if (!IsChannelKey(key) || (agent && key == PHONE_KEY_EHS_CLOSE)) {
        PlayDTMF(key, false);
        return false;
    }
    if (key == PHONE_KEY_HANDFREE)
        OnHandfreeKey(agent);
    else if (key == PHONE_KEY_HEADSET)
        OnHeadsetKey(agent);
    else if (key == PHONE_KEY_ON_HOOK || key == PHONE_KEY_OFF_HOOK)
        OnHookSwitch(key == PHONE_KEY_OFF_HOOK, agent);
    else if (key == PHONE_KEY_EHS_OPEN)
        OpenHeadset(true, false);
    m_resume.ChannelKeyPress();
    return true;
}

void CVoiceManager::OnHandfreeKey(bool agent)
{
    const bool leavesGroup = m_currentChannel == CHANNEL_GROUP && m_groupHeadset;
    if (!leavesGroup)
        SetHandfreeStatus(!m_handfree);
    if (leavesGroup || m_handfree)
        OpenHandfree(CHANNEL_HANDFREE);
    else if (m_handset && !agent)
        OpenHandset();
}

void CVoiceManager::OnHeadsetKey(bool agent)
{
    if (m_bHeadset)
        return LeaveHeadset(agent);
    m_bHeadset = true;
    const bool call = talkLogic_SessionExist(false);
    if (call || !agent)
        OpenHeadset(true, agent && m_handset);
    if (!call)
        SwitchChannel(CHANNEL_IDLE);
}

void CVoiceManager::LeaveHeadset(bool agent)
{
    CommonUnits_RemoveStatus(STATUS_HEADSET);
    if (m_currentChannel == CHANNEL_IDLE)
        return CloseHeadsetOnIdle();
    if (m_currentChannel != CHANNEL_HEADSET && !(agent && m_currentChannel == CHANNEL_TWO_HEADSETS))
        return OpenHeadset(true, false);
    m_bHeadset = false;
    if (m_handset && !agent)
        OpenHandset();
    else
        OpenHandfree(CHANNEL_HANDFREE);
}

void CVoiceManager::OnHookSwitch(bool lifted, bool agent)
{
    if (!agent) {
        if (lifted)
            OpenHandset();
        return;
    }
    if (!talkLogic_SessionExist(false) || talkLogic_IsAllSessionRinging())
        return;
    app_log(MODULE_VOICE, 6, "[VOICE] CVoiceManager::OnKeyPressForCallCenter m_bHeadset=%d\n", m_bHeadset);
    if (m_bHeadset)
        OpenHeadset(false, lifted);
}

// The hook switch is a key that is down while the handset rests on it.
bool CVoiceManager::GetHandsetState() const
{
    constexpr char kKeypad[] = "/dev/keypad0";
    constexpr unsigned long kGetKeyState = 0x81004518;
    constexpr int kHookKey = 89;
    uint8_t keys[256] = {};
    const int fd = g_kdev.open(kKeypad, O_RDWR);
    if (fd < 0) {
        etlWarningMessage(false, __FILE__, __LINE__, "Fail Open Keyboad Device(%s)", kKeypad);
        return false;
    }
    const bool read = g_kdev.ioctl(fd, kGetKeyState, reinterpret_cast<uintptr_t>(keys)) >= 0;
    g_kdev.close(fd);
    return read && !(keys[kHookKey / 8] & 1 << kHookKey % 8);
}

// Bluetooth headset: it takes the place of the wired one.

bool CVoiceManager::IsBTHSChannelAvailable() const { return m_bluetooth && talkLogic_SessionExist(false); }
bool CVoiceManager::IsBluetoothMode() const { return m_bluetooth && m_handler.GetRealChannel() == REAL_HEADSET; }

void CVoiceManager::SetBTHSStatus(bool connected)
{
    if (connected == m_bluetooth)
        return;
    m_bluetooth = connected;
    const bool open = m_handler.GetRealChannel() == REAL_HEADSET;
    if (!connected && m_bHeadset) {             // the next call must not use it either
        CommonUnits_RemoveStatus(STATUS_HEADSET);
        LightHeadset(false);
        m_bHeadset = false;
        if (open)
            SwitchChannel(CHANNEL_AUTO);
    } else if (connected && open) {
        OpenBluetoothChannel();
    }
}

bool CVoiceManager::OpenBluetoothChannel()
{
    app_log(MODULE_VOICE, 6, "CVoiceManager::OpenBluetoothChannel()\n");
    m_handler.SetRealChannel(REAL_NONE);
    m_handler.OpenChannel(REAL_HEADSET);
    return true;
}

bool CVoiceManager::CloseBluetoothChannel()
{
    app_log(MODULE_VOICE, 6, "CVoiceManager::CloseBluetoothChannel()\n");
    m_handler.CloseBluetoothChannel();
    return true;
}
