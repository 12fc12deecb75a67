#include "Recorder.h"
#include <endian.h>
#include <fcntl.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <system_error>
#include "EngineLog.h"

namespace {
constexpr int64_t kBufferMax = 23040;           // both sources' frames and the combined one
constexpr int64_t kFileMax = INT32_MAX - 1024;
constexpr std::chrono::milliseconds kPause{10};

int Failure(const char* text)
{
    EngineLog(LOG_IIPP, 3, "%s", text);
    return -EFAULT;
}

bool IsInterleaved(const RecorderConfig& config)
{
    return (config.mode & (RECORD_MIX | RECORD_INTERLEAVE)) == RECORD_INTERLEAVE;
}

// Interleaved sources are two channels, whatever the configuration says.
int ChannelsOf(const RecorderConfig& config) { return IsInterleaved(config) ? 2 : config.channels; }

const char* ErrorOf(const RecorderConfig& config)
{
    if (config.format < 0)
        return "format error!\n";
    if (config.rate > 32000)
        return "sample_rate error!\n";
    if (config.bits > 32)
        return "bit_per_sample error!\n";
    if (config.channels < 1 || config.channels > 2)
        return "channels error!\n";
    if (config.frameSize < 2 || (ChannelsOf(config) + int64_t{2}) * config.frameSize > kBufferMax)
        return "frame size error!\n";
    return nullptr;
}

WaveInfo WaveOf(const RecorderConfig& config)
{
    WaveInfo wave;
    wave.format = config.format;
    wave.channels = ChannelsOf(config);
    wave.sampleRate = config.rate;
    wave.bits = config.bits;
    wave.byteRate = config.rate * wave.channels * config.bits / 8;
    wave.dataOffset = WaveHeaderLength(config.format);
    return wave;
}

int16_t Mixed(int16_t a, int16_t b) { return std::clamp(a + b, -32768, 32767); }

bool WriteAt(int fd, const void* data, size_t size, int64_t position)
{
    return pwrite(fd, data, size, position) == static_cast<ssize_t>(size);
}

bool WriteNumberAt(int fd, uint32_t value, int64_t position)
{
    const uint32_t bytes = htole32(value);
    return WriteAt(fd, &bytes, sizeof(bytes), position);
}

bool IsSameSound(const WaveInfo& a, const WaveInfo& b)
{
    return a.format == b.format && a.channels == b.channels && a.sampleRate == b.sampleRate && a.bits == b.bits;
}
}

CRecorder::CRecorder(Callback callback)
    : m_callback(std::move(callback)),
      m_sources{{RECORD_SPEAKER, RECORD_READ_SPEAKER, " failed to read spk file \n", {}},
                {RECORD_MICROPHONE, RECORD_READ_MICROPHONE, " failed to read mic file \n", {}}}
{
    EngineLog(LOG_IIPP, 6, "1.0.0.6 for record\n");
}

CRecorder::~CRecorder() { Stop(); }

int CRecorder::Configure(const RecorderConfig& config)
{
    if (const char* error = ErrorOf(config)) {
        EngineLog(LOG_IIPP, 3, "%s", error);
        return -EINVAL;
    }
    if (m_thread)
        return m_thread->Call([&] {
            m_config.sources = config.sources;
            return 0;
        });
    m_config = config;
    return 0;
}

int CRecorder::Start(const char* path, int limitKb)
{
    if (!path || !*path || limitKb < 0) {
        EngineLog(LOG_IIPP, 3, "invalid args on start!\n");
        return -EINVAL;
    }
    if (IsRecording()) {
        EngineLog(LOG_IIPP, 4, "record still running, must stop first!\n");
        return 0;
    }
    Stop();                                     // cleans up after a recording that ended by itself
    m_path = path;
    m_limit = int64_t{limitKb} * 1024;
    if (OpenFile() != 0)
        return Failure("failed to open file \n");
    try {
        m_thread = std::make_unique<CTimedThread>([this] { OnDue(); });
    } catch (const std::system_error&) {
        CloseFile();
        return Failure("failed to pthread_create()\n");
    }
    const int error = m_thread->Call([this] { return Begin(); });
    if (error)
        Stop();
    return error;
}

int CRecorder::Stop()
{
    if (!m_thread)
        return 0;
    m_thread->Call([this] { return End(); });
    m_thread.reset();
    return 0;
}

int CRecorder::Pause() { return m_thread ? m_thread->Call([this] { return SetPaused(true); }) : -EINVAL; }
int CRecorder::Resume() { return m_thread ? m_thread->Call([this] { return SetPaused(false); }) : -EINVAL; }
bool CRecorder::IsPaused() const { return m_thread && m_thread->Call([this] { return m_isPaused; }); }
bool CRecorder::IsRecording() const { return m_thread && m_thread->Call([this] { return m_file >= 0; }); }

int CRecorder::OpenFile()
{
    if (!(m_config.mode & (RECORD_DELETE | RECORD_APPEND)))
        return Failure("FILE_EXIST,must choose DELETE or APPEND\n");
    if (m_config.mode & RECORD_DELETE)
        unlink(m_path.c_str());
    const bool exists = access(m_path.c_str(), F_OK) == 0;
    m_file = open(m_path.c_str(), O_RDWR | O_CLOEXEC | (exists ? 0 : O_CREAT | O_EXCL), 0666);
    if (m_file < 0) {
        EngineLog(LOG_IIPP, 3, "failed to open file,%s,%m\n", m_path.c_str());
        return -EFAULT;
    }
    const int error = exists ? ContinueFile() : CreateFile();
    if (error)
        CloseFile();
    return error;
}

int CRecorder::CreateFile()
{
    m_wave = WaveOf(m_config);
    return WriteWaveHeader(m_file, m_wave) == 0 ? 0 : Failure("failed to write wave header info\n");
}

int CRecorder::ContinueFile()
{
    if (ReadWaveHeader(m_file, m_wave) != 0)
        return Failure("failed to read wave header info\n");
    return IsSameSound(m_wave, WaveOf(m_config)) ? 0 : Failure("the existing recording has another format\n");
}

void CRecorder::CloseFile()
{
    if (m_file >= 0)
        close(m_file);
    m_file = -1;
}

int CRecorder::Begin()
{
    m_isPaused = false;
    for (Source& source : m_sources) {
        source.frame.resize(m_config.frameSize / sizeof(int16_t));
        source.filled = 0;
    }
    if (m_callback(RECORD_STARTED, nullptr, 0) < 0)
        return Failure("RECORD EVT START error!\n");
    m_thread->SetDue(CTimedThread::Clock::now());
    return 0;
}

int CRecorder::End()
{
    if (m_file < 0)
        EngineLog(LOG_IIPP, 5, "file closed\n");
    m_thread->SetDue(CTimedThread::kNever);
    if (m_callback(RECORD_STOPPED, nullptr, 0) < 0)
        EngineLog(LOG_IIPP, 3, "RECORD EVT STOP error!\n");
    m_isPaused = false;
    CloseFile();
    return 0;
}

int CRecorder::SetPaused(bool paused)
{
    if (m_file < 0) {
        EngineLog(LOG_IIPP, 3, "record file no open\n");
        return -EINVAL;
    }
    if (m_callback(paused ? RECORD_PAUSED : RECORD_RESUMED, nullptr, 0) < 0)
        return Failure(paused ? "RECORD EVT PAUSE error!\n" : "EVT RESUME err!\n");
    m_isPaused = paused;
    for (Source& source : m_sources)
        source.filled = 0;
    m_thread->SetDue(paused ? CTimedThread::kNever : CTimedThread::Clock::now());
    return 0;
}

void CRecorder::OnDue()
{
    const bool isLost = access(m_path.c_str(), F_OK) != 0;
    if (isLost)
        EngineLog(LOG_IIPP, 3, "record output file loss! please stop\n");
    const int got = isLost ? -EFAULT : ReadFrame();
    if (got < 0 || (got > 0 && !WriteFrame())) {
        EngineLog(LOG_IIPP, 3, "record next event err!\n");
        CloseFile();
        m_thread->SetDue(CTimedThread::kNever);
        return;
    }
    m_thread->SetDue(CTimedThread::Clock::now() + (got ? std::chrono::milliseconds(0) : kPause));
}

// 1 when a frame of each source is there, 0 when one still waits for sound, or a negative error.
int CRecorder::ReadFrame()
{
    for (Source& source : m_sources) {
        if (!(m_config.sources & source.bit))
            continue;
        const int size = source.frame.size() * sizeof(int16_t);
        auto* bytes = reinterpret_cast<char*>(source.frame.data());
        while (source.filled < size) {
            const int wanted = size - source.filled;
            const int got = m_callback(source.event, bytes + source.filled, wanted);
            if (got < 0)
                return Failure(source.readError);
            if (got == 0)
                return 0;
            source.filled += std::min(got, wanted);
        }
    }
    return m_config.sources & RECORD_BOTH ? 1 : 0;
}

// Combines the sources into the samples of the file: for each moment one per channel.
bool CRecorder::Combine()
{
    const auto& speaker = m_sources[0].frame;
    const auto& microphone = m_sources[1].frame;
    const bool hasBoth = m_config.sources == RECORD_BOTH;
    if (hasBoth && !(m_config.mode & (RECORD_MIX | RECORD_INTERLEAVE))) {
        EngineLog(LOG_IIPP, 3, "record mix , NO this algorithm!\n");
        return false;
    }
    const bool isStereo = hasBoth && IsInterleaved(m_config);
    const auto& only = m_config.sources & RECORD_SPEAKER ? speaker : microphone;
    m_sound.clear();
    for (size_t i = 0; i < only.size(); ++i) {
        const int16_t left = isStereo ? speaker[i] : hasBoth ? Mixed(speaker[i], microphone[i]) : only[i];
        m_sound.push_back(left);
        if (m_wave.channels == 2)
            m_sound.push_back(isStereo ? microphone[i] : left);
    }
    return true;
}

bool CRecorder::WriteFrame()
{
    if (!Combine())
        return false;
    for (Source& source : m_sources)
        source.filled = 0;
    const int size = m_sound.size() * sizeof(int16_t);
    if (!MakeRoom(size))
        return false;
    if (!WriteAt(m_file, m_sound.data(), size, int64_t{m_wave.dataOffset} + m_wave.dataSize)) {
        EngineLog(LOG_IIPP, 3, "mix write error! %d,%m\n", size);
        return false;
    }
    return SetDataSize(m_wave.dataSize + size);
}

// Updates the header after each frame, so that the file stays valid however the engine ends.
bool CRecorder::SetDataSize(int size)
{
    m_wave.dataSize = size;
    if (WriteNumberAt(m_file, m_wave.dataOffset + size - 8, 4) &&
        WriteNumberAt(m_file, size, m_wave.dataOffset - 4))
        return true;
    EngineLog(LOG_IIPP, 3, "update write error!,%m\n");
    return false;
}

bool CRecorder::MakeRoom(int size)
{
    const int64_t needed = int64_t{m_wave.dataSize} + size;
    if (m_limit && needed > m_limit) {
        if (m_config.mode & RECORD_DROP) {
            EngineLog(LOG_IIPP, 4, "record output file OVERFLOW DROP!\n");
            return false;
        }
        if (m_config.mode & RECORD_OVERWRITE) {
            EngineLog(LOG_IIPP, 4, "record output file OVERFLOW OVERWRITE!\n");
            return SetDataSize(0) && ftruncate(m_file, m_wave.dataOffset) == 0;
        }
    }
    return needed <= kFileMax;                  // the largest size that a header can hold
}
