#include "VoiceApi.h"
#include <cerrno>
#include "Devices/AudioModes.h"
#include "EngineLog.h"
#include "VoiceConfig.h"

namespace {
constexpr int kVolumeMax = 35;
constexpr int kVolumeRecommended = 15;
constexpr int kFirstDigit = 16;
constexpr const char* kSource = "ipp_volume.c";

enum EndpointEvent { EVENT_DIGIT = 2, EVENT_RTP_DETECTED = 28 };

// The endpoint's callback has no context parameter, so its target is static.
std::mutex s_eventMutex;
CVoiceApi* s_eventTarget;
}

CVoiceApi::CVoiceApi(const VoiceConfig& config, RtpDetected detected)
    : m_rtpDetected(std::move(detected)),
      m_audio(m_board, AudioSide()),
      m_mixer(m_board),
      m_ccu(CallControlSide()),
      m_talks(m_ccu, m_parameters, m_band),
      m_tones(m_ccu),
      m_ring(m_ccu, m_talks)
{
    EngineLog(LOG_IIPP, 5, "ipp created\n");
    Configure(config);
    SetMode(IPP_HANDSET);
    std::lock_guard<std::mutex> guard(s_eventMutex);
    s_eventTarget = this;
}

CVoiceApi::~CVoiceApi()
{
    EngineLog(LOG_IIPP, 5, "ipp terminated\n");
    std::lock_guard<std::mutex> guard(s_eventMutex);
    s_eventTarget = nullptr;
}

AudioCallbacks CVoiceApi::AudioSide()
{
    return {[](int) {}, [this] { return m_band.load(); },
            [this](int, int, AudioParameters& parameters) { m_parameters.Audio(parameters); }};
}

CallControlCallbacks CVoiceApi::CallControlSide()
{
    return {[this] { return m_band.load(); },
            [this](int ippMode, int level, VolumeGains& gains) {
                return m_parameters.Volume(ippMode, m_band, level, gains);
            },
            OnEndpointEvent};
}

void CVoiceApi::OnEndpointEvent(int event, int stream, int slot, int index)
{
    std::lock_guard<std::mutex> guard(s_eventMutex);
    if (s_eventTarget)
        s_eventTarget->HandleEvent(event, stream, slot, index);
}

void CVoiceApi::HandleEvent(int event, int stream, int slot, int index)
{
    switch (event) {
        case 0: case 1: case 3: case 4: case 8: case 12:
            return;
        case EVENT_DIGIT:                       // the index is the digit, which must not be logged
            EngineLog(LOG_IIPP, 6, "EptEvent event %d streamid %d slot_num %d\n", event, stream, slot);
            PlayReceivedDigit(index);
            return;
        case EVENT_RTP_DETECTED:
            EngineLog(LOG_IIPP, 6, "EptEvent event %d streamid %d slot_num %d index %d\n", event, stream, slot, index);
            m_rtpDetected(CallOfStream(stream), index);
            return;
        default:
            EngineLog(LOG_IIPP, 4, "Got Unknow event %d\n", event);
    }
}

void CVoiceApi::PlayReceivedDigit(int index)
{
    Guard guard(m_mutex);
    if (m_playsReceivedDigits)
        m_tones.PlayDigit(kFirstDigit + index);
}

int CVoiceApi::CallOfStream(int stream)
{
    Guard guard(m_mutex);
    return m_talks.CallOfStream(stream);
}

int CVoiceApi::TalkStart(int callId, const TalkParam& param)
{
    Guard guard(m_mutex);
    const int error = m_talks.Start(callId, param);
    if (!error)
        m_recording.Resume();
    return error;
}

int CVoiceApi::TalkModify(int callId, const TalkParam& param)
{
    Guard guard(m_mutex);
    const bool wasSilent = !m_talks.IsAnyActive();
    const int error = m_talks.Modify(callId, param);
    if (wasSilent && m_talks.IsAnyActive())     // new parameters may also resume a held call
        m_recording.Resume();
    return error;
}

int CVoiceApi::TalkStop(int callId)
{
    Guard guard(m_mutex);
    const int error = m_talks.Stop(callId);
    PauseRecordingIfNoneActive();
    return error;
}

int CVoiceApi::TalkHold(int callId, bool hold)
{
    Guard guard(m_mutex);
    const int error = m_talks.Hold(callId, hold);
    if (hold)
        PauseRecordingIfNoneActive();
    else if (!error)
        m_recording.Resume();
    return error;
}

// One party that leaves or is held does not end the recording of the others.
void CVoiceApi::PauseRecordingIfNoneActive()
{
    if (!m_talks.IsAnyActive())
        m_recording.Pause();
}

int CVoiceApi::TalkJoin(const std::vector<int>& callIds)
{
    Guard guard(m_mutex);
    return m_talks.Join(callIds);
}

int CVoiceApi::TalkSplit(const std::vector<int>& callIds)
{
    Guard guard(m_mutex);
    return m_talks.Split(callIds);
}

int CVoiceApi::TalkMute(bool mute)
{
    EngineLog(LOG_IIPP, 5, "ipp talk %s\n", mute ? "MUTE" : "UMUTE");
    Guard guard(m_mutex);
    if (mute != m_isMuted)
        m_ccu.AecMute(mute);
    m_isMuted = mute;
    return 0;
}

void CVoiceApi::ToneLoad(const ToneTexts& texts)
{
    Guard guard(m_mutex);
    m_tones.Load(texts);
}

int CVoiceApi::TonePlay(int tone, int directions)
{
    Guard guard(m_mutex);
    return m_tones.Play(tone, directions, m_talks.IsAnyUsed());
}

int CVoiceApi::ToneStop(int directions)
{
    Guard guard(m_mutex);
    return m_tones.Stop(directions, m_talks.IsAnyUsed());
}

int CVoiceApi::DigitPlay(int digit)
{
    Guard guard(m_mutex);
    return m_tones.PlayDigit(digit);
}

int CVoiceApi::DigitSend(int digit, int directions)
{
    Guard guard(m_mutex);
    return m_tones.SendDigit(digit, directions, m_talks.IsAnyUsed());
}

int CVoiceApi::DigitPause()
{
    Guard guard(m_mutex);
    return m_tones.DigitPause();
}

int CVoiceApi::RingPlay(int directions, int loop, const std::string& path)
{
    Guard guard(m_mutex);
    return m_ring.Play(directions, loop, path);
}

int CVoiceApi::RingStop(int directions)
{
    Guard guard(m_mutex);
    return m_ring.Stop(directions);
}

int CVoiceApi::RingPause()
{
    Guard guard(m_mutex);
    return m_ring.Pause();
}

int CVoiceApi::RingResume()
{
    Guard guard(m_mutex);
    return m_ring.Resume();
}

int CVoiceApi::RingSeek(int seconds)
{
    Guard guard(m_mutex);
    return m_ring.Seek(seconds);
}

int CVoiceApi::RecordStart(const std::string& path, int limitKb)
{
    Guard guard(m_mutex);
    return m_recording.Start(path, limitKb, m_mode);
}

int CVoiceApi::RecordStop()
{
    Guard guard(m_mutex);
    return m_recording.Stop();
}

int CVoiceApi::RecordPause()
{
    Guard guard(m_mutex);
    return m_recording.Pause();
}

int CVoiceApi::RecordResume()
{
    Guard guard(m_mutex);
    return m_recording.Resume();
}

int CVoiceApi::SetMode(int ippMode, const PcmParameters* pcm)
{
    if (ippMode < IPP_NONE || ippMode > IPP_GROUP_BOTH)
        return -EINVAL;
    EngineLog(LOG_IIPP, 5, "ipp set mode %d\n", ippMode);
    Guard guard(m_mutex);
    Require(m_ccu.SetMode(IPP_NONE) == 0, kSource);
    const int error = m_audio.SetMode(ippMode, pcm);
    Require(m_mixer.SetMode(ippMode) == 0, kSource);
    Require(m_ccu.SetMode(ippMode) == 0, kSource);
    m_mode = ippMode;
    if (ippMode != IPP_NONE)
        Require(m_ccu.SetVolume(m_volume) == 0, kSource);
    m_recording.SetMode(ippMode);
    return error;
}

int CVoiceApi::Mode()
{
    Guard guard(m_mutex);
    return m_mode;
}

int CVoiceApi::SetVolume(int volume)
{
    EngineLog(LOG_IIPP, 5, "ipp set volume %d\n", volume);
    if (volume < 0 || volume > kVolumeMax)
        return -EINVAL;
    if (volume > kVolumeRecommended)
        EngineLog(LOG_IIPP, 4, "ipp set volume %d over recommend value\n", volume);
    Guard guard(m_mutex);
    if (m_mode == IPP_NONE)
        return 0;
    VolumeGains gains;
    if (!m_parameters.Volume(m_mode, m_band, volume, gains))
        return -EINVAL;
    Require(m_ccu.SetVolume(volume) == 0, kSource);
    m_volume = volume;
    return 0;
}
