#include "standin/G711.h"

#include <cstdio>
#include <fstream>
#include <string>
#include <gtest/gtest.h>

TEST(G711, Agrees_with_sox)
{
    const struct {
        const char* format;
        uint8_t (*encode)(int16_t);
        int16_t (*decode)(uint8_t);
    } laws[] = {{"ul", EncodeMuLaw, DecodeMuLaw}, {"al", EncodeALaw, DecodeALaw}};
    for (const auto& law : laws) {
        std::ofstream codes("/tmp/codes");
        for (int code = 0; code < 256; ++code)
            codes.put(static_cast<char>(code));
        codes.close();
        const std::string command =
            std::string("sox -D -t ") + law.format + " -r 8000 -c 1 /tmp/codes -t raw -b 16 -e signed /tmp/samples";
        ASSERT_EQ(system(command.c_str()), 0);
        std::ifstream samples("/tmp/samples");
        for (int code = 0; code < 256; ++code) {
            int16_t sample = 0;
            samples.read(reinterpret_cast<char*>(&sample), sizeof sample);
            EXPECT_EQ(law.decode(static_cast<uint8_t>(code)), sample) << law.format << " " << code;
            EXPECT_EQ(law.decode(law.encode(sample)), sample) << law.format << " " << code;
        }
        // Samples between two codes are rounded to the nearer one, and the largest ones do not overflow.
        for (int sample = -32768; sample <= 32767; ++sample) {
            const int error = std::abs(law.decode(law.encode(static_cast<int16_t>(sample))) - sample);
            ASSERT_LE(error, std::max(16, (std::abs(sample) + 132) / 32)) << law.format << " " << sample;
        }
    }
}
