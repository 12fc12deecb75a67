/*
 * Turns link and ring requests into open, close and ring commands for the adapter, and keeps
 * m_bOpen and m_bRinging so that repeated requests send nothing. Two timers drive the ring: one
 * repeats the command, the other sets the link again after the ring has stopped. Their ids are
 * member addresses, so the object must stay where it is while they run. A talk key press flips
 * m_bOpen and passes on a channel key, without a command to the adapter.
 */
#include "WirelessHeadset.h"
#include <cstdint>
#include "VoiceManager.h"
#include "etlMessage.h"
#include "keypanel.h"
#include "startup.h"
#include "trace.h"

constexpr int kLogModule = 38;
enum { EHS_OPEN, EHS_CLOSE, EHS_RING };

static uintptr_t TimerId(const int& member) { return reinterpret_cast<uintptr_t>(&member); }

CWirelessHeadset::CWirelessHeadset(int index) : m_iIndex(index)
{
    const bool open = IsHeadsetInUse();
    app_log(kLogModule, 6, "CWirelessHeadset::InitStatus %s\n", open ? "Open" : "Close");
    // Forced, because m_bOpen starts as false and an unforced Close would return without a
    // command.
    open ? Open(true) : Close(true);
}

CWirelessHeadset::~CWirelessHeadset()
{
    // A timer that outlived the object would carry the address of freed memory as its id.
    timerKillThreadTimer(TimerId(m_iRingRepeat));
    timerKillThreadTimer(TimerId(m_iStopDelay));
}

bool CWirelessHeadset::IsHeadsetInUse()
{
    const CVoiceManager& voice = CVoiceManager::GetInstance();
    const CHANNEL_MODE channel = voice.GetCurrentChannel();
    return channel == CHANNEL_HEADSET || (channel == CHANNEL_IDLE && voice.GetHeadsetStatus());
}

void CWirelessHeadset::Control(int command)
{
    if (m_iIndex >= 0)
        dsskey_EHSCtrl(m_iIndex, command);
}

void CWirelessHeadset::Open(bool force)
{
    if (!force && m_bOpen) {
        app_log(kLogModule, 6, "[VOICE] EHS is already opened\n");
        return;
    }
    // Recorded even before start-up has finished, when no command may be sent yet.
    m_bOpen = true;
    if (!g_bAfterInit)
        return;
    Control(EHS_OPEN);
    app_log(kLogModule, 6, "[VOICE] EHS Open\n");
}

void CWirelessHeadset::Close(bool force)
{
    if (!force && !m_bOpen) {
        app_log(kLogModule, 6, "[VOICE] EHS is already closed\n");
        return;
    }
    if (m_iIndex < 0)
        return;
    m_bRinging = false;
    // Otherwise the next repeat would ring a headset whose link has just been closed.
    timerKillThreadTimer(TimerId(m_iRingRepeat));
    m_bOpen = false;
    if (g_bAfterInit)
        Control(EHS_CLOSE);
}

void CWirelessHeadset::PlayRing()
{
    if (m_bRinging)
        return;
    m_bRinging = true;
    Control(EHS_RING);
    timerSetThreadTimer(TimerId(m_iRingRepeat), m_iRingRepeat);
}

void CWirelessHeadset::StopRing()
{
    if (!m_bRinging)
        return;
    m_bRinging = false;
    timerKillThreadTimer(TimerId(m_iRingRepeat));
    timerSetThreadTimer(TimerId(m_iStopDelay), m_iStopDelay);
}

// Some time after a ring the link is set again, which ends the ring on the headset.
bool CWirelessHeadset::OnTimer(unsigned long timer)
{
    if (timer == TimerId(m_iRingRepeat)) {
        Control(EHS_RING);
        return true;
    }
    if (timer != TimerId(m_iStopDelay))
        return false;
    app_log(kLogModule, 6, "time out to stop ring...\n");
    timerKillThreadTimer(timer);
    // m_bOpen already holds the wanted state, so an unforced call would return early and the
    // command would not be sent.
    m_bOpen ? Open(true) : Close(true);
    return true;
}

void CWirelessHeadset::SwitchEHSStatus()
{
    if (IsHeadsetInUse())
        Open(false);
}

void CWirelessHeadset::OnKeyPressed(bool direct)
{
    // Chosen before the flip: from a closed link, two quick presses give KEY_EHS_OFF_HOOK and then
    // KEY_EHS_ON_HOOK, even if the GUI thread has handled neither.
    const int key = m_bOpen ? KEY_EHS_ON_HOOK : KEY_EHS_OFF_HOOK;
    m_bOpen = !m_bOpen;
    if (direct)
        voice_OnChannelKeyPress(key);
    else
        msgPostMsgToThread(msgGetThreadByName("app_phoneui"), PHONE_MSG_EXP_KEY, key, 0);
}
