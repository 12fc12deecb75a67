/*
 * Turns tone texts such as "440+480/2000,0/4000" into the profiles that the DSP endpoint plays.
 * ParseTone splits a text at its commas, has ParseElement read each piece and MaskOf enter its
 * frequencies in a list that the whole tone shares, and then links the elements into a loop.
 * ParseTones does this for every tone, first with the built-in text and then with that of the
 * country. ParseTone changes its result only on success, so a bad country text leaves the built-in
 * tone in place.
 */
#include "ToneTable.h"
#include <algorithm>
#include <charconv>
#include <vector>
#include "EngineLog.h"
#include "messages.h"

// The place in this table is the tone's number, which also indexes ToneTexts and the parsed tones,
// so a row must not move on its own. Alert has no engine id, which leaves both of its ids at 0.
const std::array<ToneKind, kTones> kToneKinds = {{
    {"Dial",         "350+440",                                      {ENGINE_TONE_DIAL}},
    {"SecondDial",   "400+450",                                      {ENGINE_TONE_SECOND_DIAL}},
    {"Ring",         "440+480/2000,0/4000",                          {ENGINE_TONE_RING, ENGINE_TONE_RING_ALTERNATIVE}},
    {"Busy",         "480+620/500,0/500",                            {ENGINE_TONE_BUSY}},
    {"Congestion",   "480+620/250,0/250",                            {ENGINE_TONE_CONGESTION}},
    {"Autoanswer",   "!1000/200",                                    {ENGINE_TONE_AUTO_ANSWER}},
    {"Dialrecall",   "350+440/100,0/100",                            {ENGINE_TONE_DIAL_RECALL}},
    {"Record",       "1400/500,0/15000",                             {ENGINE_TONE_RECORD}},
    {"Info",         "950/330,1400/330,1800/330,0/1000",             {ENGINE_TONE_INFO}},
    {"Stutter",      "350+440/100,0/100",                            {ENGINE_TONE_STUTTER}},
    {"Message",      "!600/150,0/100,800/150",                       {ENGINE_TONE_MESSAGE}},
    {"Callwaiting",  "440/300,0/9700",                               {ENGINE_TONE_CALLWAITING}},
    {"Callwaiting2", "440/100,0/100,440/100,0/9700",                 {ENGINE_TONE_CALLWAITING2}},
    {"Callwaiting3", "440/300,0/100,440/100,0/100,440/300,0/9100",   {ENGINE_TONE_CALLWAITING3}},
    {"Callwaiting4", "440/100,0/100,440/300,0/100,440/100,0/9300",   {ENGINE_TONE_CALLWAITING4}},
    {"Alert",        "!800/300",                                     {}},
}};

namespace {
constexpr size_t kTextMax = 128;
constexpr size_t kElementsMax = 8;
constexpr size_t kFrequenciesMax = 4;
constexpr int kHertzMax = 7000;
constexpr int kDurationMax = 30000;
constexpr int kDurationDefault = 500;
constexpr int kLevel = 8000;

struct Element {
    std::vector<int> frequencies;
    int duration = kDurationDefault;
};

// Returns at most `most` pieces and drops the rest of the text without an error. An empty text
// gives one empty piece, and so does a separator at the end while there is room; the element and
// number checks then refuse it.
std::vector<std::string> Split(const std::string& text, char separator, size_t most)
{
    std::vector<std::string> pieces;
    for (size_t begin = 0; begin != std::string::npos && pieces.size() < most;) {
        const size_t end = text.find(separator, begin);
        pieces.push_back(text.substr(begin, end == std::string::npos ? end : end - begin));
        begin = end == std::string::npos ? end : end + 1;
    }
    return pieces;
}

// -1 unless the text is a number from 0 to the maximum.
int NumberOf(const std::string& text, int maximum)
{
    int number = -1;
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && rest == end && number <= maximum ? number : -1;
}

bool ParseElement(std::string text, Element& element, bool& isOnce)
{
    // A "!" counts wherever it stands in the element, and one is enough for the whole tone,
    // because its elements share isOnce.
    if (const auto marks = std::count(text.begin(), text.end(), '!')) {
        isOnce = true;
        if (marks > 1) {
            EngineLog(LOG_IIPP, 4, "profile multi mark not forever\n");
            return false;
        }
        text.erase(text.find('!'), 1);
    }
    const size_t slash = text.find('/');
    if (slash != std::string::npos) {
        // The number must fill everything after the first slash, so "350/" and "350/100/200" are
        // refused. Without a slash the default of 500 ms stays.
        element.duration = NumberOf(text.substr(slash + 1), kDurationMax);
        if (element.duration < 0) {
            EngineLog(LOG_IIPP, 4, "profile dur [%s] over range\n", text.c_str() + slash + 1);
            return false;
        }
        text.resize(slash);
    }
    if (text.empty()) {
        EngineLog(LOG_IIPP, 4, "element has no freq\n");
        return false;
    }
    for (const std::string& frequency : Split(text, '+', kFrequenciesMax)) {
        element.frequencies.push_back(NumberOf(frequency, kHertzMax));
        if (element.frequencies.back() < 0) {
            EngineLog(LOG_IIPP, 4, "tone freq [%s] over range\n", frequency.c_str());
            return false;
        }
    }
    return true;
}

// Adds the element's frequencies to the tone's list and returns their places in it as bits; -1 if the list is full.
int MaskOf(const Element& element, EptToneProfile& profile)
{
    int mask = 0;
    for (const int hertz : element.frequencies) {
        // 0 Hz is silence: it takes no place in the list and leaves the mask at 0.
        if (hertz == 0)
            continue;
        int place = 0;
        while (place < profile.frequencies && profile.frequency[place].hertz != hertz)
            ++place;
        // Reached only if the list is full and the frequency is not in it, that is, with a fifth
        // distinct one. The Info tone needs three places, and its elements get the masks 1, 2, 4
        // and 0.
        if (place == static_cast<int>(kFrequenciesMax))
            return -1;
        if (place == profile.frequencies)
            profile.frequency[profile.frequencies++] = {hertz, kLevel};
        mask |= 1 << place;
    }
    return mask;
}
}

bool ParseTone(const std::string& source, Tone& tone)
{
    // What lies beyond the limit is dropped before the characters are checked.
    std::string text = source.substr(0, kTextMax);
    std::replace(text.begin(), text.end(), '*', '+');
    const size_t wrong = text.find_first_not_of("0123456789+,/!");
    if (wrong != std::string::npos) {
        EngineLog(LOG_IIPP, 4, "profile str EINVAL char [%c]\n", text[wrong]);
        return false;
    }

    Tone parsed{};
    EptToneProfile& profile = parsed.profile;
    bool isOnce = false;
    for (const std::string& piece : Split(text, ',', kElementsMax)) {
        Element element;
        if (!ParseElement(piece, element, isOnce)) {
            EngineLog(LOG_IIPP, 4, "parse tone element error\n");
            return false;
        }
        const int mask = MaskOf(element, profile);
        if (mask < 0) {
            EngineLog(LOG_IIPP, 4, "Unsupport element freq number > %zu\n", kFrequenciesMax);
            return false;
        }
        const int place = profile.elements++;
        profile.element[place] = {mask != 0, place + 1, mask, element.duration};
        parsed.duration += element.duration;
    }
    // Single elements of 0 ms are accepted as long as another one has a length.
    if (parsed.duration == 0) {
        EngineLog(LOG_IIPP, 4, "no one elem useful\n");
        return false;
    }
    // The last element leads back to the first even in a tone that plays once; there the duration
    // sets the end. "!600/150,0/100,800/150" gets 400 ms.
    profile.element[profile.elements - 1].next = 0;
    if (!isOnce)
        parsed.duration = -1;
    tone = parsed;
    return true;
}

std::array<Tone, kTones> ParseTones(const ToneTexts& texts)
{
    std::array<Tone, kTones> tones{};
    for (int id = 0; id < kTones; ++id) {
        ParseTone(kToneKinds[id].builtIn, tones[id]);
        if (!texts[id].empty() && !ParseTone(texts[id], tones[id]))
            EngineLog(LOG_IIPP, 4, "err toneid %d str %s\n", id, texts[id].c_str());
    }
    return tones;
}
