#include "ToneGenerator.h"

#include <cmath>
#include <limits>

namespace {

const struct { int low, high; } kDigitTones[16] = {
    {941, 1336}, {697, 1209}, {697, 1336}, {697, 1477}, {770, 1209}, {770, 1336}, {770, 1477}, {852, 1209},
    {852, 1336}, {852, 1477}, {941, 1209}, {941, 1477}, {697, 1633}, {770, 1633}, {852, 1633}, {941, 1633},
};

// One second of a 1 Hz sine.
const std::array<float, kSampleRate>& Sine()
{
    static const auto sine = [] {
        std::array<float, kSampleRate> wave;
        for (int i = 0; i < kSampleRate; ++i)
            wave[i] = static_cast<float>(std::sin(2 * M_PI * i / kSampleRate));
        return wave;
    }();
    return sine;
}

// The loudest sine that fits into 16 bits has 3.14 dBm0.
int Amplitude(int32_t level) { return static_cast<int>(32767 * std::pow(10, (std::min(level, 3) - 3.14) / 20)); }

}

EptToneProfile DigitProfile(int digit, const int32_t (&level)[2])
{
    EptToneProfile profile = {};
    profile.frequencies = 2;
    profile.frequency[0] = {kDigitTones[digit].high, Amplitude(level[0])};
    profile.frequency[1] = {kDigitTones[digit].low, Amplitude(level[1])};
    profile.elements = 1;
    profile.element[0] = {1, 0, 3, 1000};
    return profile;
}

bool IsPlayable(const EptToneProfile& profile)
{
    if (profile.frequencies < 0 || profile.frequencies > 4 || profile.elements < 1 || profile.elements > 8)
        return false;
    return std::all_of(profile.element, profile.element + profile.elements,
                       [&](auto& element) { return element.next >= 0 && element.next < profile.elements; });
}

void CToneGenerator::Start(const EptToneProfile& profile, int milliseconds)
{
    m_profile = profile;
    m_left = milliseconds < 0 ? std::numeric_limits<int64_t>::max() : milliseconds * int64_t{kSampleRate / 1000};
    m_phase = 0;
    Enter(0);
}

void CToneGenerator::Enter(int element)
{
    m_element = element;
    m_elementLeft = std::clamp(m_profile.element[element].duration, 1, 3600 * 1000) * (kSampleRate / 1000);
}

void CToneGenerator::AddTo(SoundStep& sound)
{
    for (int16_t& sample : sound) {
        if (m_left == 0)
            return;
        --m_left;
        sample = ClipSample(sample + NextSample());
    }
}

int CToneGenerator::NextSample()
{
    if (m_elementLeft == 0)
        Enter(m_profile.element[m_element].next);
    --m_elementLeft;
    m_phase = (m_phase + 1) % kSampleRate;

    const auto& element = m_profile.element[m_element];
    float sum = 0;
    for (int i = 0; i < m_profile.frequencies && element.on; ++i) {
        const auto& [hertz, level] = m_profile.frequency[i];
        if (element.mask >> i & 1 && hertz > 0 && hertz < kSampleRate / 2)     // higher ones would alias
            sum += static_cast<float>(level) * Sine()[hertz * m_phase % kSampleRate];
    }
    return static_cast<int>(std::clamp(sum, -32768.0f, 32767.0f));
}
