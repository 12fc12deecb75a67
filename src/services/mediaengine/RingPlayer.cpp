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

namespace {
using std::chrono::milliseconds;
constexpr int kFailure = -14;
constexpr size_t kHeader = 12;
constexpr uint32_t kFirstTimestamp = 0x00A00000;
constexpr int kPcm = 1, kALaw = 6, kMuLaw = 7;

struct PayloadOfFormat { int format, payload, packetTime; };
constexpr PayloadOfFormat kPayloads[] = {
    {kPcm, 111, 20},    // 112 at 8000 Hz
    {3, 97, 20}, {4, 4, 30}, {6, 8, 20}, {7, 0, 20}, {9, 9, 20}, {18, 18, 20},
    {102, 102, 20}, {103, 103, 20}, {104, 104, 20}, {105, 105, 20},
};

// The codecs play one channel at their own rate; linear samples have 16 bits.
bool isKnownSound(const WaveInfo& wave)
{
    const bool mayBeWide = wave.format != kALaw && wave.format != kMuLaw;
    return wave.channels == 1 && (wave.sampleRate == 8000 || (wave.sampleRate == 16000 && mayBeWide)) &&
           (wave.format != kPcm || wave.bits == 16);
}

void putBigEndian(uint8_t* out, uint32_t value, int bytes)
{
    while (bytes-- > 0)
        *out++ = value >> 8 * bytes;
}

int setPriority(pthread_t thread, int priority)
{
    if (priority <= sched_get_priority_min(SCHED_FIFO) || priority >= sched_get_priority_max(SCHED_FIFO))
        return 0;
    const sched_param parameter{priority};
    return pthread_setschedparam(thread, SCHED_FIFO, &parameter);
}
}

CRingPlayer::CRingPlayer(Callback callback, size_t packetMax)
    : m_vCallback(std::move(callback)), m_vPacketMax(packetMax), m_vThread([this] { OnDue(); })
{
    engineLog(LOG_IIPP, 6, "1.0.0.12 for rtpring\n");
}

CRingPlayer::~CRingPlayer()
{
    m_vThread.Call([this] { return CloseFile(); });
}

int CRingPlayer::Configure(int priority, int lead, int lateness)
{
    errno = setPriority(m_vThread.Handle(), priority);
    if (errno)    // plays all the same, only less evenly on a busy phone
        engineLog(LOG_IIPP, 4, "failed to set shced param,%m\n");
    return m_vThread.Call([&] {
        if (lead > 0)
            m_vLead = milliseconds(lead);
        if (lateness > 0)
            m_vLateness = milliseconds(lateness);
        return 0;
    });
}

int CRingPlayer::Open(const char* path, int payload, int packetTime, int payloadSize)
{
    return m_vThread.Call([&] {
        CloseFile();
        m_vPath = path;
        m_vGiven = {std::max(payload, 0), std::max(packetTime, 0), std::max(payloadSize, 0)};
        return 0;
    });
}

int CRingPlayer::Play(int loops) { return m_vThread.Call([&] { return Start(loops); }); }
int CRingPlayer::Pause() { return m_vThread.Call([this] { return Halt(RING_PAUSE); }); }
int CRingPlayer::Seek(int seconds) { return m_vThread.Call([&] { return SeekTo(seconds); }); }

int CRingPlayer::Stop()
{
    return m_vThread.Call([this] {
        m_vPosition = m_vWave.dataOffset;
        m_vIsRead = false;
        return Halt(RING_STOP);
    });
}

int CRingPlayer::Resume(bool again)
{
    return m_vThread.Call([&] {
        if (!again)
            return Continue();
        CloseFile();
        return Start(m_vLoops);
    });
}

int CRingPlayer::PayloadType() { return m_vThread.Call([this] { return m_vFormat.payload; }); }
int CRingPlayer::PacketTime() { return m_vThread.Call([this] { return m_vFormat.packetTime; }); }
int CRingPlayer::SampleRate() { return m_vThread.Call([this] { return m_vWave.sampleRate; }); }
bool CRingPlayer::IsPlaying() { return m_vThread.Call([this] { return m_vIsPlaying; }); }
bool CRingPlayer::IsOpen() { return m_vThread.Call([this] { return m_vFile >= 0; }); }

int CRingPlayer::CloseFile()
{
    if (m_vFile < 0)
        return 0;
    m_vIsPlaying = false;
    m_vThread.SetDue(CTimedThread::kNever);
    close(m_vFile);
    m_vFile = -1;
    m_vCallback(RING_CLOSED, nullptr, 0);
    return 0;
}

int CRingPlayer::Start(int loops)
{
    if (access(m_vPath.c_str(), F_OK) != 0)
        return -EINVAL;
    if (m_vFile < 0 && !Prepare()) {
        engineLog(LOG_IIPP, 3, "failed to open file %s\n", m_vPath.c_str());
        return kFailure;
    }
    m_vLoops = m_vLoopsLeft = loops;
    m_vPosition = m_vWave.dataOffset;
    m_vSeek = -1;
    if (!ReadPacket())
        return Halt(RING_STOP);
    if (m_vCallback(RING_START, nullptr, 0) < 0)
        return kFailure;
    Arm(FirstMoment());
    return 0;
}

bool CRingPlayer::Prepare()
{
    m_vFile = open(m_vPath.c_str(), O_RDONLY | O_CLOEXEC);
    if (m_vFile < 0) {
        engineLog(LOG_IIPP, 3, "failed to open file,%s,%m\n", m_vPath.c_str());
        return false;
    }
    if (readWaveHeader(m_vFile, m_vWave) != 0)
        engineLog(LOG_IIPP, 3, "failed to read wave info\n");
    else if (ChooseFormat())
        return true;
    close(m_vFile);
    m_vFile = -1;
    return false;
}

bool CRingPlayer::ChooseFormat()
{
    if (!isKnownSound(m_vWave)) {
        engineLog(LOG_IIPP, 3, "unsupport wave: %d channels, %d Hz, %d bits\n", m_vWave.channels, m_vWave.sampleRate,
                  m_vWave.bits);
        return false;
    }
    const auto known = std::find_if(std::begin(kPayloads), std::end(kPayloads),
                                    [&](const PayloadOfFormat& row) { return row.format == m_vWave.format; });
    if (known == std::end(kPayloads)) {
        engineLog(LOG_IIPP, 3, "unsupport codec %d for wave to ptype\n", m_vWave.format);
        return false;
    }
    const int payload = known->format == kPcm && m_vWave.sampleRate == 8000 ? 112 : known->payload;
    m_vFormat.payload = m_vGiven.payload ? m_vGiven.payload : payload;
    m_vFormat.packetTime = m_vGiven.packetTime ? m_vGiven.packetTime : known->packetTime;
    const int64_t bits = int64_t{m_vWave.byteRate} * 8 * m_vFormat.packetTime / 1000;
    const int64_t size = m_vGiven.payloadSize ? m_vGiven.payloadSize : (bits + 7) / 8;
    if (size == 0) {
        engineLog(LOG_IIPP, 3, "wave file info invalid\n");
        return false;
    }
    if (size + kHeader > m_vPacketMax) {
        engineLog(LOG_IIPP, 3, "packet size too long ,rtp_packet_size=%lld,rtp_packet_max=%zu\n",
                  static_cast<long long>(size + kHeader), m_vPacketMax);
        return false;
    }
    if (size > m_vWave.dataSize) {
        engineLog(LOG_IIPP, 3, "file too short,total=%d,hdr=%d,psize=%lld\n", m_vWave.dataOffset + m_vWave.dataSize,
                  m_vWave.dataOffset, static_cast<long long>(size));
        return false;
    }
    m_vFormat.payloadSize = size;
    m_vPacket.assign(kHeader + size, 0);
    m_vSequence = 0;
    m_vTimestamp = kFirstTimestamp;
    m_vSsrc = std::random_device{}() << 16;
    return true;
}

// Reads ahead, so that the file's delays do not reach the listener. False at the end of the last loop.
bool CRingPlayer::ReadPacket()
{
    m_vIsRead = false;
    const int size = m_vFormat.payloadSize;
    if (m_vWave.dataOffset + m_vWave.dataSize - m_vPosition < size) {
        if (--m_vLoopsLeft <= 0)
            return false;
        m_vPosition = m_vWave.dataOffset;
    }
    uint8_t* sound = m_vPacket.data() + kHeader;
    const ssize_t got = pread(m_vFile, sound, size, m_vPosition);
    if (got != size) {
        engineLog(LOG_IIPP, 3, "no enough data for next %zd < %d,%m\n", got, size);
        return false;
    }
    m_vPosition += size;
    if (m_vWave.format == kPcm)
        for (int i = 0; i + 1 < size; i += 2)
            std::swap(sound[i], sound[i + 1]);
    m_vIsRead = true;
    return true;
}

void CRingPlayer::SendPacket()
{
    ++m_vSequence;
    m_vTimestamp += int64_t{m_vFormat.packetTime} * m_vWave.sampleRate / 1000;
    m_vPacket[0] = 0x80;
    m_vPacket[1] = m_vFormat.payload & 0x7f;
    putBigEndian(&m_vPacket[2], m_vSequence, 2);
    putBigEndian(&m_vPacket[4], m_vTimestamp, 4);
    putBigEndian(&m_vPacket[8], m_vSsrc, 4);
    m_vCallback(RING_PACKET, m_vPacket.data(), m_vPacket.size());
}

void CRingPlayer::OnDue()
{
    SendPacket();
    if (!ReadPacket()) {
        Halt(RING_STOP);
        return;
    }
    // Each packet has its moment, however long the last one took. Who is too far behind starts a new count: the
    // listener has run dry, and a burst would only overflow it.
    const auto now = CTimedThread::Clock::now();
    const auto next = m_vNext + milliseconds(m_vFormat.packetTime);
    Arm(now - next > m_vLateness ? now : next);
}

// The listener gets each packet a little before it needs it.
CTimedThread::Clock::time_point CRingPlayer::FirstMoment() const
{
    return CTimedThread::Clock::now() + std::max(milliseconds(m_vFormat.packetTime) - m_vLead, milliseconds(0));
}

void CRingPlayer::Arm(CTimedThread::Clock::time_point next)
{
    m_vNext = next;
    m_vIsPlaying = true;
    m_vThread.SetDue(next);
}

int CRingPlayer::Halt(int event)
{
    if (m_vFile < 0)
        return -EINVAL;
    m_vIsPlaying = false;
    m_vThread.SetDue(CTimedThread::kNever);
    m_vCallback(event, nullptr, 0);
    return 0;
}

int CRingPlayer::Continue()
{
    if (m_vFile < 0) {
        engineLog(LOG_IIPP, 3, "resume on file NOT opened\n");
        return kFailure;
    }
    if (m_vSeek >= 0) {
        m_vPosition = std::exchange(m_vSeek, -1);
        m_vIsRead = false;
    }
    if (!m_vIsRead && !ReadPacket())
        return Halt(RING_STOP);
    if (m_vCallback(RING_RESUME, nullptr, 0) < 0)
        return kFailure;
    Arm(FirstMoment());
    return 0;
}

int CRingPlayer::SeekTo(int seconds)
{
    if (m_vFile < 0) {
        engineLog(LOG_IIPP, 3, "to seek, must open file first\n");
        return -EINVAL;
    }
    const int end = m_vWave.dataOffset + m_vWave.dataSize;
    if (seconds < 0 || seconds > end / m_vWave.byteRate) {
        engineLog(LOG_IIPP, 3, "second_offset error\n");
        return kFailure;
    }
    m_vSeek = std::min(seconds * m_vWave.byteRate, m_vWave.dataSize) + m_vWave.dataOffset;
    return 0;
}
