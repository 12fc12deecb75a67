/*
 * Plays and stops tones on the streams, toward the user or toward the network. PlayTone, and
 * PlayDigit outside a conference, go through PlayOnCurrent, which picks the direction, assigns the
 * devices and records the stream in m_toneStream; StopTone later reads that record. Tones that
 * pass the checks end in SendTone, which makes the driver request.
 */
#include <cerrno>
#include <iterator>
#include "CallControl.h"

namespace {
enum { TOWARD_USER = 0, TOWARD_NETWORK = 1, NOWHERE = -1 };
constexpr int kFirstTone = 18, kLastTone = 81;
constexpr int kFirstDigit = 16;
// The endpoint's tone of digit codes 16 to 31: 0 to 9, A to D, "*", "#"
constexpr int kDigitTones[] = {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 14, 15, 16, 17, 12, 13};
constexpr int kNoTone = 0;
}

int CCallControl::ToneDirection(bool local) const
{
    if (local)
        return TOWARD_USER;
    if (IsActive(m_current))
        return TOWARD_NETWORK;
    EngineLog(LOG_ICCU, 4, "not active stream.\n");
    EngineLog(LOG_ICCU, 4, "ccu get tone dir fail\n");
    return NOWHERE;
}

void CCallControl::SendTone(int stream, int tone, int direction, int duration)
{
    const EptTone record{tone == kNoTone, {-10, -13}, direction, duration};
    Require(m_endpoint.Request(EPT_PLAY_TONE, stream, tone, &record), "ccu.c");
}

int CCallControl::PlayOnCurrent(int tone, bool local, int duration)
{
    const int direction = ToneDirection(local);
    // Without an active stream a tone for the network is dropped, and the caller still gets 0.
    if (direction == NOWHERE)
        return 0;
    AssignDevices(m_current);
    SendTone(m_current, tone, direction, duration);
    // StopTone has to reach this stream even if m_current has changed by then.
    m_toneStream[direction] = m_current;
    return 0;
}

int CCallControl::PlayTone(int tone, bool local, int duration)
{
    EngineLog(LOG_ICCU, 6, "ccu play tone %d local %d.\n", tone, local);
    if (tone >= kFirstTone && tone <= kLastTone)
        return PlayOnCurrent(tone, local, duration);
    EngineLog(LOG_ICCU, 3, "invalid tone id=%d.\n", tone);
    return -EINVAL;
}

void CCallControl::StopTone(bool local)
{
    EngineLog(LOG_ICCU, 6, "ccu stop tone local %d\n", local);
    const int direction = ToneDirection(local);
    if (direction != NOWHERE)
        SendTone(m_toneStream[direction], kNoTone, direction, -1);
}

int CCallControl::PlayDigit(int digit, bool local)
{
    EngineLog(LOG_ICCU, 6, "ccu play digit local %d\n", local); // without the digit, which may belong to a PIN
    const int index = digit - kFirstDigit;
    if (index < 0 || index >= static_cast<int>(std::size(kDigitTones))) {
        EngineLog(LOG_ICCU, 3, "dtmf digit %d err.\n", digit);
        EngineLog(LOG_ICCU, 3, "invalid dtmf id=%d.\n", digit);
        return -EINVAL;
    }
    // Code 16 gives index 0 and tone 2, while 30, the "*", gives index 14 and tone 12.
    const int tone = kDigitTones[index];
    if (local || !m_streams[m_current].inConference)
        return PlayOnCurrent(tone, local, m_dtmfDuration);
    // In a conference the digit goes to the network side of each joined stream, not just the
    // current one, and m_toneStream stays as it was.
    for (int id = 0; id < kStreams; ++id)
        if (m_streams[id].inConference)
            SendTone(id, tone, TOWARD_NETWORK, m_dtmfDuration);
    return 0;
}
