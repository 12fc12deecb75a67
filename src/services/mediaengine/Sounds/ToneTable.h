// The tones of a country, as its file describes them.
#pragma once
#include <array>
#include <string>
#include "ept.h"

constexpr int kTones = 16;

struct Tone {
    EptToneProfile profile;
    int duration;                               // ms; -1 until stopped
};
using ToneTexts = std::array<std::string, kTones>;              // empty: the built-in tone

struct ToneKind {
    const char* key;                            // in the country files
    const char* builtIn;
    int ids[2];                                 // ENGINE_TONE
};
extern const std::array<ToneKind, kTones> kToneKinds;

// "350+440/500,0/500": frequencies and milliseconds of each element; a "!" in front plays the whole once.
bool ParseTone(const std::string& text, Tone& tone);
std::array<Tone, kTones> ParseTones(const ToneTexts& texts);
