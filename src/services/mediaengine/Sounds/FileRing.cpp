#include "FileRing.h"
#include <cerrno>
#include "EngineLog.h"
#include "Streams/Codecs.h"
#include "Tones.h"

namespace {
constexpr int kPacketMax = 1024;
constexpr int kPriority = 10;
constexpr int kLateness = 60;                   // ms
constexpr int kForever = 0x7FFF;

int LoopCount(int loop) { return loop == -1 ? kForever : loop == 1; }
}

CFileRing::CFileRing(CCallControl& ccu, CTalkChannels& talks)
    : m_ccu(ccu),
      m_talks(talks),
      m_player([this](int event, const void* data, int size) { return OnPlayerEvent(event, data, size); }, kPacketMax)
{
    if (m_player.Configure(kPriority, 0, kLateness) != 0)
        EngineLog(LOG_IIPP, 4, "fail to config ring handle\n");
}

CFileRing::~CFileRing()
{
    EngineLog(LOG_IIPP, 5, "ipp ring exit\n");
    if (IsActive())
        Release();
}

int CFileRing::Play(int directions, int loop, const std::string& path)
{
    EngineLog(LOG_IIPP, 5, "ipp play ring file %s\n", path.c_str());
    if ((directions & SOUND_BOTH) == SOUND_BOTH || path.empty()) {
        EngineLog(LOG_IIPP, 3, "ring param invalid\n");
        return -EINVAL;
    }
    if (m_talks.IsAnyUsed()) {
        EngineLog(LOG_IIPP, 3, "ring play err: talk busy\n");
        return -EINVAL;
    }
    if (IsActive()) {
        Release();
        return 0;
    }
    m_stream = m_talks.BorrowStream();
    if (!IsActive()) {
        EngineLog(LOG_IIPP, 3, "resource is busy\n");
        return -EBUSY;
    }
    if (const int error = m_player.Open(path.c_str())) {
        EngineLog(LOG_IIPP, 3, "fail to open %s, err %d \n", path.c_str(), error);
        Release();
        return error;
    }
    if (const int error = m_player.Play(LoopCount(loop))) {
        EngineLog(LOG_IIPP, 3, "fail to play rtp ring\n");
        Release();
        return error;
    }
    return 0;
}

int CFileRing::Stop(int directions)
{
    EngineLog(LOG_IIPP, 5, "ipp stop ring\n");
    if (!(directions & SOUND_BOTH)) {
        EngineLog(LOG_IIPP, 3, "err dir 0x%x\n", directions);
        return -EINVAL;
    }
    if (IsActive())
        Release();
    else
        EngineLog(LOG_IIPP, 5, "ring have not start yet\n");
    return 0;
}

int CFileRing::Pause()
{
    EngineLog(LOG_IIPP, 5, "ipp pause ring\n");
    if (IsActive())
        return m_player.Pause();
    EngineLog(LOG_IIPP, 5, "ring have not start yet\n");
    return 0;
}

int CFileRing::Resume()
{
    EngineLog(LOG_IIPP, 5, "ipp resume ring\n");
    if (IsActive())
        return m_player.Resume();
    EngineLog(LOG_IIPP, 5, "ring have not start yet\n");
    return 0;
}

int CFileRing::Seek(int seconds)
{
    EngineLog(LOG_IIPP, 5, "ipp seek ring\n");
    if (!IsActive()) {
        EngineLog(LOG_IIPP, 5, "ring have not start yet\n");
        return 0;
    }
    m_player.Pause();
    const int error = m_player.Seek(seconds);
    if (error)
        EngineLog(LOG_IIPP, 3, "fail to seek ring\n");
    m_player.Resume();
    return error;
}

// Runs on the player's thread.
int CFileRing::OnPlayerEvent(int event, const void* data, int size)
{
    if (event == RING_START)
        return StartStream();
    if (event == RING_PACKET && m_ccu.RingWrite(data, size, m_player.SampleRate()) < 0) {
        EngineLog(LOG_IIPP, 4, "fail to write ring pkt size %d\n", size);
        return -EFAULT;
    }
    return 0;
}

int CFileRing::StartStream()
{
    const int payload = m_player.PayloadType();
    const int error = m_ccu.RingCreate(m_stream, payload, CodecIdOfPayload(payload), m_player.PacketTime());
    if (error)
        EngineLog(LOG_IIPP, 3, "fail to start rtp ring\n");
    return error;
}

bool CFileRing::IsActive() const { return m_stream >= 0; }

void CFileRing::Release()
{
    m_player.Stop();
    m_ccu.RingUnset();
    m_talks.ReturnStream(m_stream);
    m_stream = -1;
}
