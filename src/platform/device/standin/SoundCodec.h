// A codec for the sound in RTP payloads.
#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

struct SoundCodec {
    int32_t id;             // the endpoint's number of the codec
    int clock;              // Hz, of the samples and of the RTP timestamp
    void (*encode)(const std::vector<int16_t>& sound, std::vector<uint8_t>& payload);      // both append
    void (*decode)(const uint8_t* payload, size_t size, std::vector<int16_t>& sound);
};

const SoundCodec* FindSoundCodec(int32_t id);       // null for a codec that carries no sound here

// These convert between the endpoint's 8000 Hz and the 16000 Hz of wideband sound.
void HalveRate(std::vector<int16_t>& sound);
void DoubleRate(std::vector<int16_t>& sound);
