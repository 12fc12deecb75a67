#pragma once
#include <array>
#include <cstdint>
#include <map>

// What the engine has set on one of the endpoint's devices. Only the microphone's mute has an effect on sound.
class CEptParameters {
public:
    explicit CEptParameters(int echoCanceller);
    bool Set(int parameter, const int32_t* values);             // false for registers that do not exist
    bool Query(int parameter, int32_t* values) const;
    bool IsMicrophoneOpen() const;

private:
    static constexpr int kRegisters = 932;                      // of the largest echo canceller

    int32_t ValueOf(int parameter) const;

    std::map<int, std::array<int32_t, 7>> m_values;
    std::array<int32_t, kRegisters> m_registers = {};
};
