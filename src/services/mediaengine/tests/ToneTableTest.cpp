#include "Sounds/ToneTable.h"
#include <gtest/gtest.h>

namespace {
std::string Describe(const Tone& tone)
{
    std::string text = std::to_string(tone.duration) + ":";
    for (int i = 0; i < tone.profile.frequencies; ++i)
        text += " " + std::to_string(tone.profile.frequency[i].hertz);
    for (int i = 0; i < tone.profile.elements; ++i) {
        const auto& element = tone.profile.element[i];
        text += " [" + std::to_string(element.on) + " " + std::to_string(element.mask) + " " +
                std::to_string(element.duration) + " >" + std::to_string(element.next) + "]";
    }
    return text;
}
}

TEST(ToneTable, Parses_tones)
{
    const struct {
        const char* text;
        const char* tone;
    } kTexts[] = {
        {"350+440", "-1: 350 440 [1 3 500 >0]"},
        {"350*440", "-1: 350 440 [1 3 500 >0]"},
        {"440+480/2000,0/4000", "-1: 440 480 [1 3 2000 >1] [0 0 4000 >0]"},
        {"!600/150,0/100,800/150", "400: 600 800 [1 1 150 >1] [0 0 100 >2] [1 2 150 >0]"},
        {"1,1,1,1,1,1,1,1,9999", "-1: 1 [1 1 500 >1] [1 1 500 >2] [1 1 500 >3] [1 1 500 >4] [1 1 500 >5] [1 1 500 >6] "
                                 "[1 1 500 >7] [1 1 500 >0]"},
        {"7000/30000", "-1: 7000 [1 1 30000 >0]"},
    };
    for (const auto& row : kTexts) {
        Tone tone;
        ASSERT_TRUE(ParseTone(row.text, tone)) << row.text;
        EXPECT_EQ(Describe(tone), row.tone);
    }
}

TEST(ToneTable, Keeps_the_default_tone_if_the_text_is_invalid)
{
    for (const char* text : {"", "7001", "400/30001", "400/", "400/0", "/500", "!!400", "400,", "400-500", "4 00",
                             "1+2+3+4,5", "99999999999999999999", "400/100/100", "+"}) {
        ToneTexts texts;
        texts[3] = text;
        EXPECT_EQ(Describe(ParseTones(texts)[3]), "-1: 480 620 [1 3 500 >1] [0 0 500 >0]") << text;
    }
}
