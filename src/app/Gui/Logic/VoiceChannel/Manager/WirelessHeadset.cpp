/*
 * Controls a wireless headset through its adapter: opens and closes the link, repeats the ring by
 * timer and turns the talk key into a key message for the GUI. m_open holds the state of the link,
 * and requests without force send nothing if it already matches. The voice manager creates the
 * object when an adapter is plugged in and calls it under its lock, since the talk key arrives on
 * another thread.
 */
#include "WirelessHeadset.h"
#include "InputHook.h"
#include "VoiceManager.h"
#include "keypanel.h"
#include "startup.h"
#include "threadTimer.h"
#include "trace.h"

CWirelessHeadset::CWirelessHeadset(const CVoiceManager& voice, int index) : m_voice(voice), m_iIndex(index)
{
    const bool open = IsHeadsetInUse();
    app_log(MODULE_VOICE, 6, "CWirelessHeadset::InitStatus %s\n", open ? "Open" : "Close");
    // Forced, because m_open says nothing yet about the state in which the adapter really is.
    if (open)
        Open(true);
    else
        Close(true);
}

CWirelessHeadset::~CWirelessHeadset()
{
    stopTimer(m_ringRepeat);
    stopTimer(m_stopDelay);
}

bool CWirelessHeadset::IsHeadsetInUse() const
{
    const CHANNEL_MODE channel = m_voice.GetCurrentChannel();
    // On the idle phone the channel names no device, so the chosen headset decides.
    return channel == CHANNEL_HEADSET || channel == CHANNEL_TWO_HEADSETS ||
           (channel == CHANNEL_IDLE && m_voice.GetHeadsetStatus());
}

void CWirelessHeadset::Control(int command)
{
    if (m_iIndex >= 0)
        dsskey_EHSCtrl(m_iIndex, command);
}

void CWirelessHeadset::Open(bool force)
{
    if (!force && m_open) {
        app_log(MODULE_VOICE, 6, "[VOICE] EHS is already opened\n");
        return;
    }
    m_open = true;
    // Before start-up is finished only the state is recorded.
    if (!g_bAfterInit)
        return;
    Control(EHS_OPEN);
    app_log(MODULE_VOICE, 6, "[VOICE] EHS Open\n");
}

void CWirelessHeadset::Close(bool force)
{
    if (!force && !m_open) {
        app_log(MODULE_VOICE, 6, "[VOICE] EHS is already closed\n");
        return;
    }
    if (m_iIndex < 0)
        return;
    // Closing also ends a ring; with the flag left set, the next PlayRing would do nothing.
    m_ringing = false;
    stopTimer(m_ringRepeat);
    m_open = false;
    if (g_bAfterInit)
        Control(EHS_CLOSE);
}

void CWirelessHeadset::PlayRing()
{
    if (m_ringing)
        return;
    m_ringing = true;
    stopTimer(m_stopDelay);                     // otherwise the delayed stop of the last ring would end this one
    Control(EHS_RING);
    startTimer(m_ringRepeat);
}

void CWirelessHeadset::StopRing()
{
    if (!m_ringing)
        return;
    m_ringing = false;
    stopTimer(m_ringRepeat);
    // No command is sent yet; OnTimer sends it when the delay is over.
    startTimer(m_stopDelay);
}

// Repeats the ring. Some time after StopRing it sets the link again, which ends the ring on the headset.
bool CWirelessHeadset::OnTimer(uintptr_t timer)
{
    if (timer == timerIdOf(m_ringRepeat)) {
        Control(EHS_RING);
        return true;
    }
    if (timer != timerIdOf(m_stopDelay))
        return false;
    app_log(MODULE_VOICE, 6, "time out to stop ring...\n");
    stopTimer(m_stopDelay);
    // Forced, since m_open already has this value and a plain call would return without a command.
    if (m_open)
        Open(true);
    else
        Close(true);
    return true;
}

void CWirelessHeadset::SwitchEHSStatus()
{
    if (IsHeadsetInUse())
        Open(false);
}

void CWirelessHeadset::OnKeyPressed()
{
    const int key = m_open ? PHONE_KEY_EHS_CLOSE : PHONE_KEY_EHS_OPEN;
    // Switched without a command to the adapter. An unforced Open or Close that follows the key
    // therefore finds its state already reached.
    m_open = !m_open;
    // Posted rather than called directly, so that the channel is switched on the GUI thread.
    msgPostMsgToThread(msgGetThreadByName("app_phoneui"), PHONE_MSG_EXP_KEY, key, 0);
}
