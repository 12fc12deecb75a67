/*
 * Routes sound by muting the devices of the old audio mode, switching the Bluetooth PCM link and
 * then loading equaliser and gains for the new one. Register numbers are worked out once from the
 * board's records; the sound parameters are fetched through callbacks at each change. The public
 * setters take the mutex and the private helpers rely on it, so a callback must not call those
 * setters again. Opening a device is always the last step, after its equaliser is set.
 */
#include "AudioLayer.h"
#include <fcntl.h>
#include <algorithm>
#include <cerrno>
#include <cstring>
#include "AudioModes.h"
#include "Streams/DriverAccess.h"
#include "kdev.h"

namespace {
constexpr const char* kSource = "audio.c";
constexpr int32_t kMuted = -1000;
constexpr int kRate = 16000;
enum { AUDIO_BLUETOOTH = 3, AUDIO_NONE = 7 };

// The devices of an audio mode. The first uses block 0 of the mode's parameters, the second block 1.
struct ModeDevices {
    int first, second;                          // -1: none
    bool equalisesSecond = true;
};
// Indexed by the audio layer's mode number, so the order must match the audio column of
// kAudioModes. Devices 0 to 3 carry the numbers of the modes that use them alone: row 4 is handset
// 1 with hands-free 0.
constexpr ModeDevices kModes[] = {
    {0, -1}, {1, -1}, {2, -1}, {3, -1}, {1, 0}, {2, 0}, {2, 1, false}, {-1, -1},
};

// Guards the index into kModes and the lookup in ParametersOf, neither of which checks again.
bool IsKnown(int audioMode, int band) { return FindMode(&AudioMode::audio, audioMode) && (band == 0 || band == 1); }
}

CAudioLayer::CAudioLayer(const CBoardInfo& board, AudioCallbacks callbacks)
    : m_callbacks(std::move(callbacks)),
      m_hal(g_kdev.open("/dev/halaudio", O_RDWR)),
      m_pcmHook(g_kdev.open("/dev/pcm_hook", O_RDWR)),
      m_mode(AUDIO_NONE)
{
    // The hook is optional: without it only the Bluetooth mode fails, with -ENODEV. The audio
    // device below is required.
    if (m_pcmHook < 0)
        EngineLog(LOG_IAUD, 4, "open dev %s failed %s, unsupport hook\n", "/dev/pcm_hook", strerror(errno));
    Require(m_hal >= 0 && DeviceRequest(m_hal, HAL_MODE, 1) >= 0, kSource);
    for (const AudioMode& mode : kAudioModes) {
        // Combined modes have no record, as they reuse the devices of the single modes.
        if (mode.board < 0)
            continue;
        const BoardRecord& record = board.Record(mode.ipp);
        int32_t codec = 0;
        Require(FindByName(m_hal, HAL_CODEC_ID, record.codec, codec), kSource);
        // The codec number fills the bits from 8 up, the input or output bits start at 4, and the
        // low digit selects the register. Codec 2 with input bits 3 gives 0x231 for the first
        // register and 0x208 for the third.
        const int32_t base = codec << 8;
        const int32_t input = record.inputBits << 4, output = record.outputBits << 4;
        m_devices[mode.audio] = {codec, {base | input | 1, base | 9, base | 8, base | 4, base | output}};
    }
    // Silence matches the starting mode AUDIO_NONE; SetMode later opens just the devices it needs.
    for (int device = 0; device < static_cast<int>(m_devices.size()); ++device)
        MuteDevices(device);
}

CAudioLayer::~CAudioLayer()
{
    EngineLog(LOG_IAUD, 6, "audio exited\n");
    StopPlayback();
    // The link has to be stopped while its hook is still open.
    if (m_pcmIsOn)
        StopPcm();
    if (m_pcmHook >= 0)
        g_kdev.close(m_pcmHook);
    DeviceRequest(m_hal, HAL_MODE, 0);
    g_kdev.close(m_hal);
}

int CAudioLayer::SetMode(int ippMode, const PcmParameters* pcm)
{
    const AudioMode* mode = FindMode(&AudioMode::ipp, ippMode);
    if (!mode) {
        EngineLog(LOG_IIPP, 3, "Unkwon IPP_MODE %d\n", ippMode);
        return -EINVAL;
    }
    std::lock_guard<std::mutex> guard(m_mutex);
    EngineLog(LOG_IAUD, 6, "audio set ipp_mode %d\n", ippMode);
    // Asking for the present mode again sends nothing and ignores pcm.
    if (mode->audio == m_mode)
        return 0;
    MuteDevices(m_mode);
    m_mode = mode->audio;
    // A failed link does not undo the mode: equaliser and gains are still set, and the error is
    // returned at the end.
    const int error = SwitchPcm(mode->audio, pcm);
    if (mode->audio != AUDIO_NONE) {
        const int band = Band();
        SetEqualiser(mode->audio, band);
        SetGain(mode->audio, band);
    }
    return error;
}

// Writes to the devices of the given mode, which need not be the present one.
int CAudioLayer::ApplyEqualiser(int audioMode, int band)
{
    if (!IsKnown(audioMode, band))
        return -EINVAL;
    std::lock_guard<std::mutex> guard(m_mutex);
    SetEqualiser(audioMode, band);
    return 0;
}

int CAudioLayer::ApplyGain(int audioMode, int band)
{
    if (!IsKnown(audioMode, band))
        return -EINVAL;
    std::lock_guard<std::mutex> guard(m_mutex);
    SetGain(audioMode, band);
    return 0;
}

// Keeps no mute flag. Unmuting fetches the gains anew, so a volume changed in the meantime takes
// effect, and a later change of mode opens its devices again.
int CAudioLayer::Mute(bool mute)
{
    std::lock_guard<std::mutex> guard(m_mutex);
    EngineLog(LOG_IAUD, 6, "audio %s\n", mute ? "mute" : "unmute");
    if (m_mode == AUDIO_NONE)
        EngineLog(LOG_IAUD, 4, "Audio in mode none no need mute\n");
    else if (mute)
        MuteDevices(m_mode);
    else
        SetGain(m_mode, Band());
    return 0;
}

int CAudioLayer::Band() const
{
    if (m_callbacks.band)
        return m_callbacks.band();
    EngineLog(LOG_IAUD, 4, "NO audio_req_band_mode callback\n");
    return 0;
}

// The callback expects IPP numbers, so audio mode 0 is asked for as IPP_MODE_HANDFREE. Whatever it
// does not fill in stays zero. Unlike band, this callback is not tested and must be set.
AudioParameters CAudioLayer::ParametersOf(int audioMode, int band) const
{
    AudioParameters parameters{};
    m_callbacks.parameters(FindMode(&AudioMode::audio, audioMode)->ipp, band, parameters);
    return parameters;
}

void CAudioLayer::SetEqualiser(int audioMode, int band) const
{
    EngineLog(LOG_IAUD, 6, "apply equ\n");
    const auto [first, second, equalisesSecond] = kModes[audioMode];
    const AudioParameters parameters = ParametersOf(audioMode, band);
    if (first >= 0)
        WriteEqualiser(m_devices[first], parameters.equaliser[0]);
    // Headset with handset, mode 6, leaves the handset's equaliser as it is.
    if (second >= 0 && equalisesSecond)
        WriteEqualiser(m_devices[second], parameters.equaliser[1]);
}

void CAudioLayer::SetGain(int audioMode, int band) const
{
    EngineLog(LOG_IAUD, 6, "apply gain\n");
    const ModeDevices& devices = kModes[audioMode];
    const AudioParameters parameters = ParametersOf(audioMode, band);
    if (devices.second >= 0)
        WriteGains(m_devices[devices.second], parameters.gain[1]);
    if (devices.first >= 0)
        WriteGains(m_devices[devices.first], parameters.gain[0]);
}

// A device that the mode lacks is reported as codec 0.
std::pair<int32_t, int32_t> CAudioLayer::CodecsOf(int audioMode) const
{
    const auto codecOf = [this](int device) { return device < 0 ? 0 : m_devices[device].codec; };
    return {codecOf(kModes[audioMode].first), codecOf(kModes[audioMode].second)};
}

void CAudioLayer::MuteDevices(int audioMode) const
{
    for (int device : {kModes[audioMode].first, kModes[audioMode].second})
        if (device >= 0)
            WriteGains(m_devices[device], {kMuted, kMuted, kMuted, kMuted, kMuted});
}

// The third register is unmuted first and muted last.
void CAudioLayer::WriteGains(const Device& device, const int32_t (&gains)[5]) const
{
    // The numbers are indexes into registers, and 2 is the third. Its gain alone decides the
    // order: with -1000 the writes go 0, 1, 3, 4, 2.
    constexpr int kOpening[] = {2, 0, 1, 3, 4}, kClosing[] = {0, 1, 3, 4, 2};
    Require(RequestWords(m_hal, HAL_SET_RATE, device.codec, kRate) >= 0, kSource);
    for (int i : gains[2] == kMuted ? kClosing : kOpening)
        Require(RequestWords(m_hal, HAL_SET_REGISTER, device.registers[i], gains[i]) >= 0, kSource);
}

void CAudioLayer::WriteEqualiser(const Device& device, const uint8_t (&pair)[2][520]) const
{
    for (int direction : {1, 0}) {
        // The pair is stored the other way round: direction 1 takes block 0 and direction 0 takes
        // block 1.
        const uint8_t* wanted = pair[1 - direction];
        uint8_t present[520];
        Require(RequestWords(m_hal, HAL_READ_EQUALISER, device.codec, direction, &present[0]) >= 0, kSource);
        // Tables that the device already holds are not written again.
        if (memcmp(present, wanted, sizeof(present)) != 0)
            Require(RequestWords(m_hal, HAL_WRITE_EQUALISER, device.codec, direction, wanted) >= 0, kSource);
    }
}

int CAudioLayer::SwitchPcm(int audioMode, const PcmParameters* pcm)
{
    // An old link is stopped even if the new mode is Bluetooth too, so the steps below start from
    // a closed one.
    if (m_pcmIsOn)
        StopPcm();
    if (audioMode != AUDIO_BLUETOOTH)
        return 0;
    if (m_pcmHook < 0)
        return -ENODEV;
    if (!pcm) {
        EngineLog(LOG_IAUD, 4, "DSP PCM param is NULL\n");
        return -EINVAL;
    }
    const struct { PcmRequest request; int32_t words[2]; const char* error; } steps[] = {
        {PCM_SOCKET,     {pcm->input, pcm->output}, "AUDIO start pcm socket fail\n"},
        {PCM_PARAMETERS, {pcm->mtu, pcm->rate},     "AUDIO set pcm param fail\n"},
        {PCM_MODE,       {1, 0},                    "AUDIO start pcm mode fail\n"}};
    for (const auto& step : steps) {
        if (RequestWords(m_pcmHook, step.request, step.words[0], step.words[1]) >= 0)
            continue;
        EngineLog(LOG_IAUD, 4, "%s", step.error);
        // Called directly because m_pcmIsOn is still false here, so nothing later would take back
        // the steps that succeeded.
        StopPcm();
        return -EIO;
    }
    m_pcmIsOn = true;
    return 0;
}

// Undoes the start in reverse, mode before socket. Results are ignored, since some steps may never
// have been done.
void CAudioLayer::StopPcm()
{
    RequestWords(m_pcmHook, PCM_MODE, 0);
    RequestWords(m_pcmHook, PCM_SOCKET, 0, 0);
    m_pcmIsOn = false;
}
