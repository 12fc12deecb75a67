// The media engine's settings of one of the endpoint's devices. Only volume and microphone mute change the sound.
#pragma once
#include <array>
#include <cstdint>
#include <map>

class CEptParameters {
public:
    explicit CEptParameters(int echoCanceller);
    bool Set(int parameter, const int32_t* values);             // false for registers that do not exist
    bool Query(int parameter, int32_t* values) const;
    bool IsMicrophoneOpen() const;
    float Volume() const;                                       // factor for what the user hears

private:
    static constexpr int kRegisters = 932;                      // of the largest echo canceller

    int32_t ValueOf(int parameter) const;

    std::map<int, std::array<int32_t, 7>> m_values;
    std::array<int32_t, kRegisters> m_registers = {};
};
