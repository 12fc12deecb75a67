#include "CallRecording.h"
#include <fcntl.h>
#include <cerrno>
#include "Devices/AudioModes.h"
#include "FindRow.h"
#include "Streams/DriverAccess.h"
#include "kdev.h"

namespace {
constexpr unsigned long kCapture = 0x400C4D01;
constexpr unsigned long kFlush = 0x40084D00;
constexpr unsigned long kRead = 0x80104D02;
constexpr int kReadMax = 7680;

enum Direction { FAR_END, MICROPHONE };

constexpr struct CaptureMode {
    IppMode id;
    int code;                                   // of the capture device
    int sources;                                // RecordSource bits
} kCaptureModes[] = {
    {IPP_NONE,          -1, 0},           {IPP_HANDSFREE,     0, RECORD_MICROPHONE},
    {IPP_HANDSET,       1,  RECORD_BOTH}, {IPP_HEADSET,       1, RECORD_BOTH},
    {IPP_BLUETOOTH,     3,  RECORD_BOTH}, {IPP_GROUP_HANDSET, 1, RECORD_BOTH},
    {IPP_GROUP_HEADSET, 1,  RECORD_BOTH}, {IPP_GROUP_BOTH,    1, RECORD_BOTH},
};
const CaptureMode& CaptureOf(int ippMode) { return *FindRow(kCaptureModes, ippMode); }
}

CCallRecording::CCallRecording()
    : m_device(g_kdev.open("/dev/halaudio_rcd", O_RDWR)),
      m_recorder([this](int event, void* data, int size) { return OnRecorderEvent(event, data, size); })
{
    EngineLog(LOG_IIPP, 5, "ipp record init\n");
    if (m_device < 0)
        EngineLog(LOG_IIPP, 3, "failed to open halaudio_rcd!\n");
    if (m_recorder.Configure(m_config) != 0)
        EngineLog(LOG_IIPP, 3, "fail to config record handle\n");
}

CCallRecording::~CCallRecording()
{
    EngineLog(LOG_IIPP, 5, "ipp record exit\n");
    if (m_device < 0)
        return;
    Stop();
    g_kdev.close(m_device);
}

int CCallRecording::Start(const std::string& path, int limitKb, int ippMode)
{
    EngineLog(LOG_IIPP, 5, "ipp start record %s %d k\n", path.c_str(), limitKb);
    if (!HasDevice())
        return -EINVAL;
    if (ippMode == IPP_NONE) {
        EngineLog(LOG_IIPP, 4, "IPP_MODE_NONE can not record\n");
        return 0;
    }
    if (path.empty() || limitKb < 0) {
        EngineLog(LOG_IIPP, 3, "record param invalid\n");
        return -EINVAL;
    }
    if (m_recorder.IsRecording()) {
        EngineLog(LOG_IIPP, 4, "record already start\n");
        return 0;
    }
    m_mode = ippMode;
    m_config.sources = CaptureOf(ippMode).sources;
    if (m_recorder.Configure(m_config) == 0 && m_recorder.Start(path.c_str(), limitKb) == 0) {
        if (Capture(true))
            return 0;
        m_recorder.Stop();
    }
    EngineLog(LOG_IIPP, 3, "fail to start record\n");
    Capture(false);
    return -EFAULT;
}

int CCallRecording::Stop()
{
    EngineLog(LOG_IIPP, 5, "ipp stop record\n");
    if (!HasDevice())
        return -EINVAL;
    if (!m_recorder.IsRecording())
        EngineLog(LOG_IIPP, 5, "record already stop\n");
    else
        Capture(false);
    const int error = m_recorder.Stop();
    if (error)
        EngineLog(LOG_IIPP, 3, "fail to stop record\n");
    return error;
}

int CCallRecording::Pause()
{
    EngineLog(LOG_IIPP, 5, "ipp pause record\n");
    if (!HasDevice())
        return -EINVAL;
    if (!m_recorder.IsRecording() || m_recorder.IsPaused()) {
        EngineLog(LOG_IIPP, 5, "record already pause\n");
        return 0;
    }
    Capture(false);
    const int error = m_recorder.Pause();
    if (error)
        EngineLog(LOG_IIPP, 3, "fail to pause record\n");
    return error;
}

int CCallRecording::Resume()
{
    EngineLog(LOG_IIPP, 5, "ipp resume record\n");
    if (!HasDevice())
        return -EINVAL;
    if (!m_recorder.IsPaused()) {
        EngineLog(LOG_IIPP, 5, "record already resume\n");
        return 0;
    }
    const int error = m_recorder.Resume();
    if (error)
        EngineLog(LOG_IIPP, 3, "fail to resume record\n");
    return Capture(true) ? error : -EFAULT;
}

void CCallRecording::SetMode(int ippMode)
{
    if (m_device < 0 || !m_recorder.IsRecording())
        return;
    EngineLog(LOG_IIPP, 5, "ipp record setmode[%d]\n", ippMode);
    Capture(false);
    m_mode = ippMode;
    m_config.sources = CaptureOf(ippMode).sources;
    if (m_config.sources && m_recorder.Configure(m_config) != 0)
        EngineLog(LOG_IIPP, 3, "fail to config record handle\n");
    Capture(true);
}

// Runs on the recorder's thread.
int CCallRecording::OnRecorderEvent(int event, void* data, int size)
{
    switch (event) {
        case RECORD_READ_SPEAKER: return Read(FAR_END, data, size);
        case RECORD_READ_MICROPHONE: return Read(MICROPHONE, data, size);
        default: Flush(); return 0;
    }
}

int CCallRecording::Read(int direction, void* data, int size)
{
    if (size > kReadMax) {
        EngineLog(LOG_IIPP, 3, "buf_size error \n");
        return -EFAULT;
    }
    if (m_mode == IPP_NONE)
        return 0;
    if (m_mode == IPP_BLUETOOTH)
        return ReadUpsampled(direction, data, size);
    return RequestWords(m_device, kRead, CaptureOf(m_mode).code, direction, data, size);
}

// The Bluetooth path has half the recording's sample rate, so an average is inserted between each two samples.
int CCallRecording::ReadUpsampled(int direction, void* data, int size)
{
    int16_t samples[kReadMax / 2 / sizeof(int16_t)];
    const int bytes = RequestWords(m_device, kRead, CaptureOf(m_mode).code, direction, &samples[0], size / 2);
    auto* out = static_cast<int16_t*>(data);
    int16_t& last = m_lastSample[direction];
    for (int i = 0; i < bytes / 2; ++i) {
        *out++ = (last + samples[i]) / 2;
        *out++ = last = samples[i];
    }
    return bytes > 0 ? bytes * 2 : bytes;
}

bool CCallRecording::Capture(bool on)
{
    const auto [mode, code, sources] = CaptureOf(m_mode);
    bool isDone = true;
    if (sources & RECORD_SPEAKER)
        isDone &= RequestWords(m_device, kCapture, code, FAR_END, on) >= 0;
    if (sources & RECORD_MICROPHONE)
        isDone &= RequestWords(m_device, kCapture, code, MICROPHONE, on) >= 0;
    if (!isDone)
        EngineLog(LOG_IIPP, 3, "fail to enable record dev\n");
    return isDone;
}

void CCallRecording::Flush() const
{
    const auto [mode, code, sources] = CaptureOf(m_mode);
    if (!sources)
        EngineLog(LOG_IIPP, 5, "record_mode 0 \n");
    if (sources & RECORD_SPEAKER)
        RequestWords(m_device, kFlush, code, FAR_END);
    if (sources & RECORD_MICROPHONE)
        RequestWords(m_device, kFlush, code, MICROPHONE);
}

bool CCallRecording::HasDevice() const
{
    if (m_device < 0)
        EngineLog(LOG_IIPP, 3, "NO dev file:halaudio_rcd \n");
    return m_device >= 0;
}
