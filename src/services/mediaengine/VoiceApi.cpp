#include "VoiceApi.h"
#include <cerrno>
#include "AudioModes.h"
#include "EngineLog.h"
#include "VoiceConfig.h"
#include "etlBase.h"

namespace {
constexpr int kVolumeMax = 35;
constexpr int kVolumeRecommended = 15;
constexpr int kFirstDigit = 16;
constexpr const char* kSource = "ipp_volume.c";

enum EndpointEvent { EVENT_DIGIT = 2, EVENT_RTP_DETECTED = 28 };

// The endpoint's events come without a context of ours.
std::mutex s_vEventMutex;
CVoiceApi* s_pEventTarget;
}

CVoiceApi::CVoiceApi(const VoiceConfig& config, RtpDetected detected)
    : m_vRtpDetected(std::move(detected)),
      m_vAudio(m_vBoard, AudioSide()),
      m_vMixer(m_vBoard),
      m_vCcu(CallControlSide()),
      m_vTalks(m_vCcu, m_vParameters, m_vBand),
      m_vTones(m_vCcu),
      m_vRing(m_vCcu, m_vTalks)
{
    engineLog(LOG_IIPP, 5, "ipp created\n");
    Configure(config);
    SetMode(IPP_HANDSET);
    std::lock_guard<std::mutex> guard(s_vEventMutex);
    s_pEventTarget = this;
}

CVoiceApi::~CVoiceApi()
{
    engineLog(LOG_IIPP, 5, "ipp terminated\n");
    std::lock_guard<std::mutex> guard(s_vEventMutex);
    s_pEventTarget = nullptr;
}

AudioCallbacks CVoiceApi::AudioSide()
{
    return {[](int) {}, [this] { return m_vBand.load(); },
            [this](int, int, AudioParameters& parameters) { m_vParameters.Audio(parameters); }};
}

CallControlCallbacks CVoiceApi::CallControlSide()
{
    return {[this] { return m_vBand.load(); },
            [this](int ippMode, int level, VolumeGains& gains) {
                return m_vParameters.Volume(ippMode, m_vBand, level, gains);
            },
            OnEndpointEvent};
}

void CVoiceApi::OnEndpointEvent(int event, int stream, int slot, int index)
{
    std::lock_guard<std::mutex> guard(s_vEventMutex);
    if (s_pEventTarget)
        s_pEventTarget->HandleEvent(event, stream, slot, index);
}

void CVoiceApi::HandleEvent(int event, int stream, int slot, int index)
{
    switch (event) {
        case 0: case 1: case 3: case 4: case 8: case 12:
            return;
        case EVENT_DIGIT:    // its index is the digit, which the log must not tell
            engineLog(LOG_IIPP, 6, "EptEvent event %d streamid %d slot_num %d\n", event, stream, slot);
            PlayReceivedDigit(index);
            return;
        case EVENT_RTP_DETECTED:
            engineLog(LOG_IIPP, 6, "EptEvent event %d streamid %d slot_num %d index %d\n", event, stream, slot, index);
            m_vRtpDetected(CallOfStream(stream), index);
            return;
        default:
            engineLog(LOG_IIPP, 4, "Got Unknow event %d\n", event);
    }
}

void CVoiceApi::PlayReceivedDigit(int index)
{
    Guard guard(m_vMutex);
    if (m_vPlaysReceivedDigits)
        m_vTones.PlayDigit(kFirstDigit + index);
}

int CVoiceApi::CallOfStream(int stream)
{
    Guard guard(m_vMutex);
    return m_vTalks.CallOfStream(stream);
}

int CVoiceApi::TalkStart(int callId, const TalkParam& param)
{
    Guard guard(m_vMutex);
    const int error = m_vTalks.Start(callId, param);
    if (!error)
        m_vRecording.Resume();
    return error;
}

int CVoiceApi::TalkModify(int callId, const TalkParam& param)
{
    Guard guard(m_vMutex);
    const bool wasSilent = !m_vTalks.IsAnySounding();
    const int error = m_vTalks.Modify(callId, param);
    if (wasSilent && m_vTalks.IsAnySounding())    // new parameters bring a talk back from hold, too
        m_vRecording.Resume();
    return error;
}

int CVoiceApi::TalkStop(int callId)
{
    Guard guard(m_vMutex);
    const int error = m_vTalks.Stop(callId);
    PauseRecordingInSilence();
    return error;
}

int CVoiceApi::TalkHold(int callId, bool hold)
{
    Guard guard(m_vMutex);
    const int error = m_vTalks.Hold(callId, hold);
    if (hold)
        PauseRecordingInSilence();
    else if (!error)
        m_vRecording.Resume();
    return error;
}

// One party that leaves or is held does not end the recording of the others.
void CVoiceApi::PauseRecordingInSilence()
{
    if (!m_vTalks.IsAnySounding())
        m_vRecording.Pause();
}

int CVoiceApi::TalkJoin(const std::vector<int>& callIds)
{
    Guard guard(m_vMutex);
    return m_vTalks.Join(callIds);
}

int CVoiceApi::TalkSplit(const std::vector<int>& callIds)
{
    Guard guard(m_vMutex);
    return m_vTalks.Split(callIds);
}

int CVoiceApi::TalkMute(bool mute)
{
    engineLog(LOG_IIPP, 5, "ipp talk %s\n", mute ? "MUTE" : "UMUTE");
    Guard guard(m_vMutex);
    if (mute != m_vIsMuted)
        must(m_vCcu.AecMute(mute) == 0, kSource);
    m_vIsMuted = mute;
    return 0;
}

void CVoiceApi::ToneLoad(const ToneTexts& texts)
{
    Guard guard(m_vMutex);
    m_vTones.Load(texts);
}

int CVoiceApi::TonePlay(int tone, int directions)
{
    Guard guard(m_vMutex);
    return m_vTones.Play(tone, directions, m_vTalks.IsAnyUsed());
}

int CVoiceApi::ToneStop(int directions)
{
    Guard guard(m_vMutex);
    return m_vTones.Stop(directions, m_vTalks.IsAnyUsed());
}

int CVoiceApi::DigitPlay(int digit)
{
    return PlayAndWait([&] { return m_vTones.PlayDigit(digit); });
}

int CVoiceApi::DigitSend(int digit, int directions)
{
    return PlayAndWait([&] { return m_vTones.SendDigit(digit, directions, m_vTalks.IsAnyUsed()); });
}

// The next digit must find this one finished.
int CVoiceApi::PlayAndWait(const std::function<int()>& play)
{
    int pause;
    {
        Guard guard(m_vMutex);
        if (const int error = play())
            return error;
        pause = m_vTones.DigitPause();
    }
    etlSleep(pause);
    return 0;
}

int CVoiceApi::RingPlay(int directions, int loop, const std::string& path)
{
    Guard guard(m_vMutex);
    return m_vRing.Play(directions, loop, path);
}

int CVoiceApi::RingStop(int directions)
{
    Guard guard(m_vMutex);
    return m_vRing.Stop(directions);
}

int CVoiceApi::RingPause()
{
    Guard guard(m_vMutex);
    return m_vRing.Pause();
}

int CVoiceApi::RingResume()
{
    Guard guard(m_vMutex);
    return m_vRing.Resume();
}

int CVoiceApi::RingSeek(int seconds)
{
    Guard guard(m_vMutex);
    return m_vRing.Seek(seconds);
}

int CVoiceApi::RecordStart(const std::string& path, int limitKb)
{
    Guard guard(m_vMutex);
    return m_vRecording.Start(path, limitKb, m_vMode);
}

int CVoiceApi::RecordStop()
{
    Guard guard(m_vMutex);
    return m_vRecording.Stop();
}

int CVoiceApi::RecordPause()
{
    Guard guard(m_vMutex);
    return m_vRecording.Pause();
}

int CVoiceApi::RecordResume()
{
    Guard guard(m_vMutex);
    return m_vRecording.Resume();
}

int CVoiceApi::SetMode(int ippMode, const PcmParameters* pcm)
{
    if (ippMode < IPP_NONE || ippMode > IPP_GROUP_BOTH)
        return EINVAL;
    engineLog(LOG_IIPP, 5, "ipp set mode %d\n", ippMode);
    Guard guard(m_vMutex);
    must(m_vCcu.SetMode(IPP_NONE) == 0, kSource);
    const int error = m_vAudio.SetMode(ippMode, pcm);
    must(m_vMixer.SetMode(ippMode) == 0, kSource);
    must(m_vCcu.SetMode(ippMode) == 0, kSource);
    m_vMode = ippMode;
    if (ippMode != IPP_NONE)
        must(m_vCcu.SetVolume(m_vVolume) == 0, kSource);
    m_vRecording.SetMode(ippMode);
    return error;
}

int CVoiceApi::Mode()
{
    Guard guard(m_vMutex);
    return m_vMode;
}

int CVoiceApi::SetVolume(int volume)
{
    engineLog(LOG_IIPP, 5, "ipp set volume %d\n", volume);
    if (volume < 0 || volume > kVolumeMax)
        return EINVAL;
    if (volume > kVolumeRecommended)
        engineLog(LOG_IIPP, 4, "ipp set volume %d over recommend value\n", volume);
    Guard guard(m_vMutex);
    if (m_vMode == IPP_NONE)
        return 0;
    VolumeGains gains;
    if (!m_vParameters.Volume(m_vMode, m_vBand, volume, gains))
        return EINVAL;
    must(m_vCcu.SetVolume(volume) == 0, kSource);
    m_vVolume = volume;
    return 0;
}
