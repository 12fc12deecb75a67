/*
 * Keeps the numbers that Set receives and gives them back through Query. Registers go to a fixed
 * array, other parameters to a map that grows as they are set. Volume and IsMicrophoneOpen derive
 * from these values at each call, so a change counts at once. Unset parameters read as 0, which
 * means full volume but a closed microphone.
 */
#include "EptParameters.h"

#include <algorithm>
#include <cmath>

namespace {

enum Parameter { VOLUME = 1, SEND_GAIN = 2, MICROPHONE_OPEN = 7, ECHO_CANCELLER = 11, REGISTERS = 12 };
// A mark for silence, not a level in dB.
constexpr int32_t kMuted = -1000;

// Number of values a parameter has. It must not exceed 7, the size of the arrays in m_values.
int SizeOf(int parameter)
{
    switch (parameter) {
        case 5: return 4;
        case 24: return 7;
        default: return 1;
    }
}

}

CEptParameters::CEptParameters(int echoCanceller) { m_values[ECHO_CANCELLER] = {echoCanceller}; }

// Registers are passed as the first and the last number, then the values.
bool CEptParameters::Set(int parameter, const int32_t* values)
{
    if (parameter != REGISTERS) {
        std::copy_n(values, SizeOf(parameter), m_values[parameter].begin());
        return true;
    }
    // With first 10 and last 12, values[2] to values[4] go to registers 10 to 12. The highest
    // valid number is kRegisters - 1 = 931.
    const int32_t first = values[0], last = values[1];
    if (first < 0 || last < first || last >= kRegisters)
        return false;
    std::copy_n(values + 2, last - first + 1, &m_registers[first]);
    return true;
}

bool CEptParameters::Query(int parameter, int32_t* values) const
{
    if (parameter != REGISTERS) {
        const auto found = m_values.find(parameter);
        const std::array<int32_t, 7> unset = {};
        std::copy_n((found == m_values.end() ? unset : found->second).begin(), SizeOf(parameter), values);
        return true;
    }
    const int32_t first = values[0], last = values[1];
    if (first < 0 || last < first || last >= kRegisters)
        return false;
    std::copy_n(&m_registers[first], last - first + 1, values + 2);
    return true;
}

// Only for parameters with a single value: Query would write past the local variable for 5, 24 or
// REGISTERS.
int32_t CEptParameters::ValueOf(int parameter) const
{
    int32_t value;
    Query(parameter, &value);
    return value;
}

float CEptParameters::Volume() const
{
    const int32_t gain = ValueOf(VOLUME);       // dB
    // 0 dB gives 1, -20 dB gives 0.1, and 20 dB gives 10.
    return gain == kMuted ? 0 : std::pow(10.0f, static_cast<float>(gain) / 20);
}

bool CEptParameters::IsMicrophoneOpen() const { return ValueOf(MICROPHONE_OPEN) != 0 && ValueOf(SEND_GAIN) != kMuted; }
