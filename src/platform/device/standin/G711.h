// ITU-T G.711: 16-bit samples in 8 bits, as a sign, an exponent and four bits of mantissa.
#pragma once
#include <algorithm>
#include <cstdint>
#include <cstdlib>

inline int HighestBit(int value) { return 31 - __builtin_clz(static_cast<unsigned>(value)); }

inline uint8_t EncodeMuLaw(int16_t sample)
{
    const int magnitude = std::min(std::abs(static_cast<int>(sample)) + 132, 0x7FFF);
    const int exponent = HighestBit(magnitude) - 7;
    const int code = exponent << 4 | (magnitude >> (exponent + 3) & 0x0F);
    return static_cast<uint8_t>(~(sample < 0 ? code | 0x80 : code));
}

inline int16_t DecodeMuLaw(uint8_t code)
{
    const int bits = ~code;
    const int magnitude = (((bits & 0x0F) << 3 | 0x84) << (bits >> 4 & 7)) - 132;
    return static_cast<int16_t>(bits & 0x80 ? -magnitude : magnitude);
}

// The lowest two exponents share one step size, and every second bit is inverted on the line.
inline uint8_t EncodeALaw(int16_t sample)
{
    const int magnitude = sample < 0 ? ~sample : sample;
    const int exponent = std::max(HighestBit(magnitude | 1) - 7, 0);
    const int code = exponent << 4 | (magnitude >> (std::max(exponent, 1) + 3) & 0x0F);
    return static_cast<uint8_t>((sample < 0 ? code : code | 0x80) ^ 0x55);
}

inline int16_t DecodeALaw(uint8_t code)
{
    const int bits = code ^ 0x55, exponent = bits >> 4 & 7;
    const int mantissa = (bits & 0x0F) << 4 | 0x08;
    const int magnitude = exponent == 0 ? mantissa : (mantissa | 0x100) << (exponent - 1);
    return static_cast<int16_t>(bits & 0x80 ? magnitude : -magnitude);
}
