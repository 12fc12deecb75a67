/*
 * Sets up the audio controller and passes call audio and wireless headset events on to the objects
 * that handle them. Init puts the phone into its idle state and registers the handlers, which
 * bring timer, adapter and Bluetooth messages to the single instance. The call methods post
 * through m_handler, and m_talks records the calls that have audio, which blocks the video
 * preview. Every access to the adapter here holds m_ehsLock, either directly or through WithEHS.
 */
#include "VoiceManager.h"
#include "callcore.h"
#include "etlMsgHandler.h"
#include "phonekit.h"
#include "trace.h"

CVoiceManager* CVoiceManager::GetInstance()
{
    static CVoiceManager manager;
    return &manager;
}

static int voice_ProcessTimer(msgObject& msg) { return CVoiceManager::GetInstance()->OnTimer(msg.wParam); }

static int voice_OnEXPStatusChange(msgObject& msg)
{
    // Init registers this handler for the id range from inserted to removed, so every id other
    // than the first is treated as a removal.
    if (msg.id == PHONE_MSG_EHS_INSERTED)
        voice_EHSInsert(static_cast<int>(msg.wParam));
    else
        voice_EHSRemove(static_cast<int>(msg.wParam));
    return 0;
}

static int voice_OnBTHSMSG(msgObject& msg)
{
    CVoiceManager::GetInstance()->SetBTHSStatus(msg.wParam == 1);
    return 0;
}

void CVoiceManager::Init()
{
    m_volume.SetVolume(false);
    m_bHeadset = false;                         // the jack cannot detect a headset
    // Read before the switch below, so that the channel code finds the real position of the hook.
    m_handset = GetHandsetState();
    SwitchChannel(CHANNEL_IDLE);
    // Being static, the table is registered by the first Init only and lives until the program
    // ends.
    static const CMessageHandlers messages{
        {TM_TIMER,               TM_TIMER,              voice_ProcessTimer},
        {PHONE_MSG_EHS_INSERTED, PHONE_MSG_EHS_REMOVED, voice_OnEXPStatusChange},
        {BT_MSG_HEADSET,         BT_MSG_HEADSET,        voice_OnBTHSMSG},
    };
}

void CVoiceManager::StartTalk(int callId, const VOICE_PARAM* param)
{
    app_log(MODULE_VOICE, 6, "CVoiceManager::StartTalk iCallID=[0x%x]\n", callId);
    // Has to come before the call is entered in m_talks.
    PreviewVideo(0);
    m_handler.StartTalk(callId, param);
    m_talks.insert(callId);
    // true forces the talk volume, even if the call logic does not report a talk yet. On the
    // handset this gives VOLUME_TALK_HANDSET instead of the tone volume.
    m_volume.SetVolume(true);
}

void CVoiceManager::StopTalk(int callId)
{
    app_log(MODULE_VOICE, 6, "CVoiceManager::StopTalk iCallID=[0x%x]\n", callId);
    m_handler.StopTalk(callId);
    m_talks.erase(callId);
}

void CVoiceManager::ResetTalk(const VOICE_PARAM* param, int callId)
{
    app_log(MODULE_VOICE, 6, "CVoiceManager::ResetTalk iCallID=[0x%x]\n", callId);
    m_handler.SetupNetwork(callId, param);
    m_volume.SetVolume(true);
}

void CVoiceManager::SetMuteVoice(int callId, bool mute)
{
    app_log(MODULE_VOICE, 6, "SetMuteVoice iCallID=%d bMute=%d\n", callId, mute);
    m_handler.SetMuteVoice(callId, mute);
}

void CVoiceManager::ResetVPM()
{
    m_handler.ResetVPM();
    // All calls have lost their audio. Ids left here would keep PreviewVideo refusing a preview.
    m_talks.clear();
}

void CVoiceManager::ExitEchoTest()
{
    m_bHeadset = false;
    m_handler.EchoTest(CVPMMSGHandlerSIP::ECHO_EXIT);
}

// -1 toggles. During a call a preview can only be ended.
bool CVoiceManager::PreviewVideo(int preview)
{
    app_log(MODULE_VOICE, 6, "PreviewVideo iPreview=%d\n", preview);
    if (!m_talks.empty() && preview != 0)
        return false;
    const bool wanted = preview == -1 ? !m_videoPreview : preview != 0;
    // True means that the wanted state was already set. A change is recorded, but answered with a
    // warning and false.
    if (wanted == m_videoPreview)
        return true;
    m_videoPreview = wanted;
    etlWarningMessage(false, __FILE__, __LINE__, "[VOICE] PreviewVideo can not used for SIP Phone!");
    return false;
}

// Wireless headset adapter

void CVoiceManager::EHSInsert(int index)
{
    app_log(MODULE_VOICE, 6, "[voice_EHSInsert]\n");
    const std::lock_guard lock(m_ehsLock);
    // The new adapter is built while the lock is held, so its constructor must not call anything
    // that uses WithEHS: the mutex is not recursive. The old adapter is destroyed only after the
    // new one exists.
    m_pEHS = std::make_unique<CWirelessHeadset>(*this, index);
}

void CVoiceManager::EHSRemove()
{
    app_log(MODULE_VOICE, 6, "[voice_EHSRemove]\n");
    // Waits for a key press that is still being handled on the other thread, so the adapter is not
    // deleted under it.
    const std::lock_guard lock(m_ehsLock);
    m_pEHS.reset();
}

void CVoiceManager::CloseEHS()
{
    WithEHS([](CWirelessHeadset& headset) { headset.Close(false); });
}

void CVoiceManager::SwitchEHSStatus()
{
    app_log(MODULE_VOICE, 6, "[voice_SwitchEHSStatus]\n");
    WithEHS([](CWirelessHeadset& headset) { headset.SwitchEHSStatus(); });
}

int CVoiceManager::GetEHSIndex()
{
    // Remains -1 if no adapter is plugged in.
    int index = -1;
    WithEHS([&](CWirelessHeadset& headset) { index = headset.GetIndex(); });
    return index;
}

void CVoiceManager::EHSOnKeyPressed()
{
    app_log(MODULE_VOICE, 6, "[voice_EHSOnKeyPressed]\n");
    WithEHS([](CWirelessHeadset& headset) { headset.OnKeyPressed(); });
}
