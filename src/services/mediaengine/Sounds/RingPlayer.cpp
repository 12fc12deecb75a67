#include "RingPlayer.h"
#include <fcntl.h>
#include <pthread.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <iterator>
#include <random>
#include <utility>
#include "EngineLog.h"
#include "FindRow.h"
#include "Streams/Codecs.h"

namespace {
using std::chrono::milliseconds;
constexpr size_t kHeader = 12;
constexpr uint32_t kFirstTimestamp = 0x00A00000;
constexpr int kPcm = 1, kALaw = 6, kMuLaw = 7;
constexpr int kDefaultPacketTime = 20;          // ms

constexpr struct { int id; const char* codec; } kCodecs[] = {
    {kPcm, "L16PCM"},                           // "L8" at 8000 Hz
    {3, "AMR-WB"}, {4, "G723"}, {kALaw, "PCMA"}, {kMuLaw, "PCMU"}, {9, "G722"}, {18, "G729"},
    {102, "G726-32"}, {103, "G726-16"}, {104, "G726-24"}, {105, "G726-40"},
};

// The codecs play one channel at their own rate; linear samples have 16 bits.
bool IsKnownSound(const WaveInfo& wave)
{
    const bool mayBeWide = wave.format != kALaw && wave.format != kMuLaw;
    return wave.channels == 1 && (wave.sampleRate == 8000 || (wave.sampleRate == 16000 && mayBeWide)) &&
           (wave.format != kPcm || wave.bits == 16);
}

void PutBigEndian(uint8_t* out, uint32_t value, int bytes)
{
    while (bytes-- > 0)
        *out++ = value >> 8 * bytes;
}

int SetPriority(pthread_t thread, int priority)
{
    if (priority <= sched_get_priority_min(SCHED_FIFO) || priority >= sched_get_priority_max(SCHED_FIFO))
        return 0;
    const sched_param parameter{priority};
    return pthread_setschedparam(thread, SCHED_FIFO, &parameter);
}
}

CRingPlayer::CRingPlayer(Callback callback, size_t packetMax)
    : m_callback(std::move(callback)), m_packetMax(packetMax), m_thread([this] { OnDue(); })
{
    EngineLog(LOG_IIPP, 6, "1.0.0.12 for rtpring\n");
}

CRingPlayer::~CRingPlayer()
{
    m_thread.Call([this] { return CloseFile(); });
}

int CRingPlayer::Configure(int priority, int lead, int lateness)
{
    errno = SetPriority(m_thread.Handle(), priority);
    if (errno)                                  // the ring still plays, but less evenly on a busy phone
        EngineLog(LOG_IIPP, 4, "failed to set shced param,%m\n");
    return m_thread.Call([&] {
        if (lead > 0)
            m_lead = milliseconds(lead);
        if (lateness > 0)
            m_lateness = milliseconds(lateness);
        return 0;
    });
}

int CRingPlayer::Open(const char* path, int payload, int packetTime, int payloadSize)
{
    return m_thread.Call([&] {
        CloseFile();
        m_path = path;
        m_given = {std::max(payload, 0), std::max(packetTime, 0), std::max(payloadSize, 0)};
        return 0;
    });
}

int CRingPlayer::Play(int loops) { return m_thread.Call([&] { return Start(loops); }); }
int CRingPlayer::Pause() { return m_thread.Call([this] { return Halt(RING_PAUSE); }); }
int CRingPlayer::Seek(int seconds) { return m_thread.Call([&] { return SeekTo(seconds); }); }

int CRingPlayer::Stop()
{
    return m_thread.Call([this] {
        m_position = m_wave.dataOffset;
        m_isRead = false;
        return Halt(RING_STOP);
    });
}

int CRingPlayer::Resume(bool again)
{
    return m_thread.Call([&] {
        if (!again)
            return Continue();
        CloseFile();
        return Start(m_loops);
    });
}

int CRingPlayer::PayloadType() { return m_thread.Call([this] { return m_format.payload; }); }
int CRingPlayer::PacketTime() { return m_thread.Call([this] { return m_format.packetTime; }); }
int CRingPlayer::SampleRate() { return m_thread.Call([this] { return m_wave.sampleRate; }); }
bool CRingPlayer::IsOpen() { return m_thread.Call([this] { return m_file >= 0; }); }

int CRingPlayer::CloseFile()
{
    if (m_file < 0)
        return 0;
    m_thread.SetDue(CTimedThread::kNever);
    close(m_file);
    m_file = -1;
    m_callback(RING_CLOSED, nullptr, 0);
    return 0;
}

int CRingPlayer::Start(int loops)
{
    if (access(m_path.c_str(), F_OK) != 0)
        return -EINVAL;
    if (m_file < 0 && !Prepare()) {
        EngineLog(LOG_IIPP, 3, "failed to open file %s\n", m_path.c_str());
        return -EFAULT;
    }
    m_loops = m_loopsLeft = loops;
    m_position = m_wave.dataOffset;
    m_seek = -1;
    if (!ReadPacket())
        return Halt(RING_STOP);
    if (m_callback(RING_START, nullptr, 0) < 0)
        return -EFAULT;
    Arm(FirstPacketTime());
    return 0;
}

bool CRingPlayer::Prepare()
{
    m_file = open(m_path.c_str(), O_RDONLY | O_CLOEXEC);
    if (m_file < 0) {
        EngineLog(LOG_IIPP, 3, "failed to open file,%s,%m\n", m_path.c_str());
        return false;
    }
    if (ReadWaveHeader(m_file, m_wave) != 0)
        EngineLog(LOG_IIPP, 3, "failed to read wave info\n");
    else if (ChooseFormat())
        return true;
    close(m_file);
    m_file = -1;
    return false;
}

bool CRingPlayer::ChooseFormat()
{
    if (!IsKnownSound(m_wave)) {
        EngineLog(LOG_IIPP, 3, "unsupport wave: %d channels, %d Hz, %d bits\n", m_wave.channels, m_wave.sampleRate,
                  m_wave.bits);
        return false;
    }
    const auto* known = FindRow(kCodecs, m_wave.format);
    if (!known) {
        EngineLog(LOG_IIPP, 3, "unsupport codec %d for wave to ptype\n", m_wave.format);
        return false;
    }
    const Codec& codec = *FindCodec(known->id == kPcm && m_wave.sampleRate == 8000 ? "L8" : known->codec, 0);
    m_format.payload = m_given.payload ? m_given.payload : codec.payload;
    m_format.packetTime = m_given.packetTime ? m_given.packetTime : std::max(kDefaultPacketTime, codec.minPacketTime);
    const int64_t bits = int64_t{m_wave.byteRate} * 8 * m_format.packetTime / 1000;
    const int64_t size = m_given.payloadSize ? m_given.payloadSize : (bits + 7) / 8;
    if (size == 0) {
        EngineLog(LOG_IIPP, 3, "wave file info invalid\n");
        return false;
    }
    if (size + kHeader > m_packetMax) {
        EngineLog(LOG_IIPP, 3, "packet size too long ,rtp_packet_size=%lld,rtp_packet_max=%zu\n",
                  static_cast<long long>(size + kHeader), m_packetMax);
        return false;
    }
    if (size > m_wave.dataSize) {
        EngineLog(LOG_IIPP, 3, "file too short,total=%d,hdr=%d,psize=%lld\n", m_wave.dataOffset + m_wave.dataSize,
                  m_wave.dataOffset, static_cast<long long>(size));
        return false;
    }
    m_format.payloadSize = size;
    m_packet.assign(kHeader + size, 0);
    m_sequence = 0;
    m_timestamp = kFirstTimestamp;
    m_ssrc = std::random_device{}() << 16;
    return true;
}

// Reads the next packet in advance, so that a slow file does not delay it. False at the end of the last loop.
bool CRingPlayer::ReadPacket()
{
    m_isRead = false;
    const int size = m_format.payloadSize;
    if (m_wave.dataOffset + m_wave.dataSize - m_position < size) {
        if (--m_loopsLeft <= 0)
            return false;
        m_position = m_wave.dataOffset;
    }
    uint8_t* sound = m_packet.data() + kHeader;
    const ssize_t got = pread(m_file, sound, size, m_position);
    if (got != size) {
        EngineLog(LOG_IIPP, 3, "no enough data for next %zd < %d,%m\n", got, size);
        return false;
    }
    m_position += size;
    if (m_wave.format == kPcm)
        for (int i = 0; i + 1 < size; i += 2)
            std::swap(sound[i], sound[i + 1]);
    m_isRead = true;
    return true;
}

void CRingPlayer::SendPacket()
{
    ++m_sequence;
    m_timestamp += int64_t{m_format.packetTime} * m_wave.sampleRate / 1000;
    m_packet[0] = 0x80;
    m_packet[1] = m_format.payload & 0x7f;
    PutBigEndian(&m_packet[2], m_sequence, 2);
    PutBigEndian(&m_packet[4], m_timestamp, 4);
    PutBigEndian(&m_packet[8], m_ssrc, 4);
    m_callback(RING_PACKET, m_packet.data(), m_packet.size());
}

void CRingPlayer::OnDue()
{
    SendPacket();
    if (!ReadPacket()) {
        Halt(RING_STOP);
        return;
    }
    // Packets follow a fixed schedule, however long the last one took. If the player is too far behind, the
    // schedule restarts: the receiver has run out of sound, and a burst would only overflow it.
    const auto now = CTimedThread::Clock::now();
    const auto next = m_next + milliseconds(m_format.packetTime);
    Arm(now - next > m_lateness ? now : next);
}

// When to send the first packet, so that the receiver gets each one a little before it needs it.
CTimedThread::Clock::time_point CRingPlayer::FirstPacketTime() const
{
    return CTimedThread::Clock::now() + std::max(milliseconds(m_format.packetTime) - m_lead, milliseconds(0));
}

void CRingPlayer::Arm(CTimedThread::Clock::time_point next)
{
    m_next = next;
    m_thread.SetDue(next);
}

int CRingPlayer::Halt(int event)
{
    if (m_file < 0)
        return -EINVAL;
    m_thread.SetDue(CTimedThread::kNever);
    m_callback(event, nullptr, 0);
    return 0;
}

int CRingPlayer::Continue()
{
    if (m_file < 0) {
        EngineLog(LOG_IIPP, 3, "resume on file NOT opened\n");
        return -EFAULT;
    }
    if (m_seek >= 0) {
        m_position = std::exchange(m_seek, -1);
        m_isRead = false;
    }
    if (!m_isRead && !ReadPacket())
        return Halt(RING_STOP);
    if (m_callback(RING_RESUME, nullptr, 0) < 0)
        return -EFAULT;
    Arm(FirstPacketTime());
    return 0;
}

int CRingPlayer::SeekTo(int seconds)
{
    if (m_file < 0) {
        EngineLog(LOG_IIPP, 3, "to seek, must open file first\n");
        return -EINVAL;
    }
    const int end = m_wave.dataOffset + m_wave.dataSize;
    if (seconds < 0 || seconds > end / m_wave.byteRate) {
        EngineLog(LOG_IIPP, 3, "second_offset error\n");
        return -EFAULT;
    }
    m_seek = std::min(seconds * m_wave.byteRate, m_wave.dataSize) + m_wave.dataOffset;
    return 0;
}
