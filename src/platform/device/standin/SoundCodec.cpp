#include "SoundCodec.h"

#include <algorithm>
#include "FindRow.h"
#include "G711.h"

namespace {

template <uint8_t (*Code)(int16_t)>
void EncodeBytes(const std::vector<int16_t>& sound, std::vector<uint8_t>& payload)
{
    std::transform(sound.begin(), sound.end(), std::back_inserter(payload), Code);
}

template <int16_t (*Decode)(uint8_t)>
void DecodeBytes(const uint8_t* payload, size_t size, std::vector<int16_t>& sound)
{
    std::transform(payload, payload + size, std::back_inserter(sound), Decode);
}

void EncodeLinear(const std::vector<int16_t>& sound, std::vector<uint8_t>& payload)
{
    for (const int16_t sample : sound) {
        payload.push_back(static_cast<uint8_t>(sample >> 8));
        payload.push_back(static_cast<uint8_t>(sample));
    }
}

void DecodeLinear(const uint8_t* payload, size_t size, std::vector<int16_t>& sound)
{
    for (size_t i = 0; i + 1 < size; i += 2)
        sound.push_back(static_cast<int16_t>(payload[i] << 8 | payload[i + 1]));
}

const SoundCodec kCodecs[] = {
    {0,   8000, EncodeBytes<EncodeMuLaw>, DecodeBytes<DecodeMuLaw>},
    {1,   8000, EncodeBytes<EncodeALaw>,  DecodeBytes<DecodeALaw>},
    {13,  8000, EncodeLinear,             DecodeLinear},
    {46, 16000, EncodeLinear,             DecodeLinear},
};

}

const SoundCodec* FindSoundCodec(int32_t id)
{
    return FindRow(kCodecs, id);
}

void HalveRate(std::vector<int16_t>& sound)
{
    const size_t size = sound.size() / 2;
    for (size_t i = 0; i < size; ++i)
        sound[i] = static_cast<int16_t>((sound[2 * i] + sound[2 * i + 1]) / 2);
    sound.resize(size);
}

void DoubleRate(std::vector<int16_t>& sound)
{
    const size_t size = sound.size();
    sound.resize(2 * size);
    for (size_t i = size; i-- > 0;) {
        const int next = i + 1 < size ? sound[2 * (i + 1)] : sound[i];
        sound[2 * i + 1] = static_cast<int16_t>((sound[i] + next) / 2);
        sound[2 * i] = sound[i];
    }
}
