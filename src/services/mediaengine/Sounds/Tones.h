// Call-progress tones and DTMF digits. Results are 0 or a negative errno value.
#pragma once
#include <array>
#include "Streams/CallControl.h"
#include "ToneTable.h"

enum SoundDirection { SOUND_LOCAL = 1, SOUND_REMOTE = 2, SOUND_BOTH = 3 };

class CTones {
public:
    explicit CTones(CCallControl& ccu) : m_ccu(ccu) {}

    void Load(const ToneTexts& texts);
    int Play(int tone, int directions, bool isTalking);         // tones 0 to 15; one at a time
    int Stop(int directions, bool isTalking);

    int PlayDigit(int digit);                   // 16 to 31
    int SendDigit(int digit, int directions, bool isTalking);
    int DigitPause() const { return m_ccu.DtmfDuration() * 3 / 2; }     // ms until the next digit may follow

private:
    CCallControl& m_ccu;
    std::array<Tone, kTones> m_tones{};
    int m_active = 0;
};
