/*
 * Plays call-progress tones and digits through the call control, on the local side, the remote
 * side or both. Load must come before the first Play, since it gives the endpoint the profiles and
 * keeps the durations that Play passes on. m_active holds the directions in which a tone counts as
 * playing. Play refuses a new tone until Stop has cleared them all, while digits neither check nor
 * change them.
 */
#include "Tones.h"
#include <cerrno>
#include "EngineLog.h"

namespace {
constexpr int kFirstToneCode = 18;              // of the DSP endpoint

// Digits may belong to a PIN, so they are never logged.
bool IsDigit(int digit)
{
    if (digit >= 16 && digit <= 31)
        return true;
    EngineLog(LOG_IIPP, 3, "INVAL digit\n");
    return false;
}
}

void CTones::Load(const ToneTexts& texts)
{
    m_tones = ParseTones(texts);
    for (int tone = 0; tone < kTones; ++tone)
        Require(m_ccu.ConfigTone(kFirstToneCode + tone, m_tones[tone].profile) == 0, "ipp_tone.c");
}

int CTones::Play(int tone, int directions, bool isTalking)
{
    EngineLog(LOG_IIPP, 5, "ipp play tone %d\n", tone);
    // Nothing clears m_active when a tone's duration runs out, so even a tone that plays once
    // needs a Stop before the next Play.
    if (m_active) {
        EngineLog(LOG_IIPP, 4, "tone busy, stop first\n");
        return -EBUSY;
    }
    if (tone < 0 || tone >= kTones) {
        EngineLog(LOG_IIPP, 3, "INALID TONE ID %d\n", tone);
        return -EINVAL;
    }
    if (!(directions & SOUND_BOTH)) {
        EngineLog(LOG_IIPP, 3, "invalid mode %d\n", directions);
        return -EINVAL;
    }
    const int code = kFirstToneCode + tone;
    if (directions & SOUND_LOCAL)
        Require(m_ccu.PlayTone(code, true, m_tones[tone].duration) == 0, "ipp_tone.c");
    if ((directions & SOUND_REMOTE) && isTalking)
        Require(m_ccu.PlayTone(code, false, m_tones[tone].duration) == 0, "ipp_tone.c");
    // The remote direction is recorded even if there is no talk and nothing was played there, so
    // it has to be stopped as well.
    m_active |= directions & SOUND_BOTH;
    return 0;
}

int CTones::Stop(int directions, bool isTalking)
{
    EngineLog(LOG_IIPP, 5, "ipp tone stop\n");
    if (!m_active)
        return 0;
    if (!(directions & SOUND_BOTH)) {
        EngineLog(LOG_IIPP, 3, "invalid direction\n");
        return -EINVAL;
    }
    // Only directions that are both asked for and active are stopped. After a tone in both
    // directions, stopping SOUND_LOCAL leaves m_active at 2, and Play is still busy.
    const int ending = m_active & directions;
    if (ending & SOUND_LOCAL)
        m_ccu.StopTone(true);
    if ((ending & SOUND_REMOTE) && isTalking)
        m_ccu.StopTone(false);
    m_active &= ~directions;
    return 0;
}

int CTones::PlayDigit(int digit)
{
    EngineLog(LOG_IIPP, 5, "ipp play digit\n");
    if (!IsDigit(digit))
        return -EINVAL;
    Require(m_ccu.PlayDigit(digit, true) == 0, "ipp_dtmf.c");
    return 0;
}

int CTones::SendDigit(int digit, int directions, bool isTalking)
{
    EngineLog(LOG_IIPP, 5, "ipp send digit dir %d\n", directions);
    if (!IsDigit(digit))
        return -EINVAL;
    // A talk is needed here even for a digit that is played only locally; PlayDigit has no such
    // condition.
    if (!isTalking) {
        EngineLog(LOG_IIPP, 4, "dtmf send err: talk idle\n");
        return -EINVAL;
    }
    if (directions < SOUND_LOCAL || directions > SOUND_BOTH) {
        EngineLog(LOG_IIPP, 3, "INVAL dir %d\n", directions);
        return -EINVAL;
    }
    if (directions & SOUND_LOCAL)
        Require(m_ccu.PlayDigit(digit, true) == 0, "ipp_dtmf.c");
    if (directions & SOUND_REMOTE)
        Require(m_ccu.PlayDigit(digit, false) == 0, "ipp_dtmf.c");
    return 0;
}
