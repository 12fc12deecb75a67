// Makes the sound of tones and digits.
#pragma once
#include "SoundStep.h"
#include "ept.h"

// Digits are numbered as the events of RFC 4733: 0 to 9, 10 "*", 11 "#", 12 to 15 A to D.
inline bool IsDigit(int digit) { return digit >= 0 && digit < 16; }
EptToneProfile DigitProfile(int digit, const int32_t (&level)[2]);      // levels in dBm0

bool IsPlayable(const EptToneProfile& profile);

// Plays one tone: up to eight elements of up to four frequencies each.
class CToneGenerator {
public:
    void Start(const EptToneProfile& profile, int milliseconds);        // below 0: until stopped
    void Stop() { m_left = 0; }
    bool IsOn() const { return m_left > 0; }
    void AddTo(SoundStep& sound);

private:
    int NextSample();
    void Enter(int element);

    EptToneProfile m_profile = {};
    int64_t m_left = 0;             // samples, of the tone and of its element
    int m_elementLeft = 0;
    int m_element = 0;
    int m_phase = 0;                // samples, modulo one second, when each whole frequency repeats
};
