#include "VoiceConfig.h"
#include <gtest/gtest.h>
#include <filesystem>
#include <fstream>
#include "Streams/Codecs.h"
#include "etlIni.h"
#include "standin.h"

TEST(VoiceConfig, The_hardware_version_determines_the_configuration_files)
{
    const struct {
        const char* text;
        int version, model;
        const char* profile;
    } kVersions[] = {
        {"28.1.0.7", 28, 1, "/config/user/vpm.cfg"},
        {"5.0.0.71", 5, 7, "/vantoro/config/vpm.cfg"},
        {"21.18.0.0", 21, 2, "/phone/config/system.ini"},
        {"99.9.9.9", 99, 0, "/vantoro/config/vpm.cfg"},
    };
    for (const auto& row : kVersions) {
        standin_set("device", "hwversion", row.text);
        const HardwareVersion hardware = ReadHardwareVersion();
        EXPECT_EQ(hardware.version, row.version);
        EXPECT_EQ(hardware.model, row.model);
        EXPECT_STREQ(FilesOfModel(hardware.version).profile, row.profile);
    }
    standin_set("device", "hwversion", "28.0.0.0");
}

TEST(VoiceConfig, Reads_the_profile_and_the_tones_of_the_country)
{
    std::filesystem::create_directories("/config/user");
    std::filesystem::create_directories("/config/tone");
    std::ofstream("/config/user/vpm.cfg") << "[Profile]\nhandset_send=-6\nVAD=1\n[vpm_tone_Country]\nCountry=Elbonia\n";
    std::ofstream("/config/tone/CptToneCountry.cfg") << "[Elbonia]\nBusy=400/200,0/200\n";
    VoiceConfig config;
    config.files = FilesOfModel(28);
    ASSERT_TRUE(vpm_load_profile(config));
    EXPECT_EQ(config.vad, 1);
    EXPECT_EQ(config.dtmfDuration, 150);
    EXPECT_EQ(config.SendGain(2), -6);
    EXPECT_EQ(config.SendGain(3), kNotConfigured);
    EXPECT_EQ(config.tones[3], "400/200,0/200");
    EXPECT_EQ(config.tones[0], "");
    std::filesystem::remove("/config/user/vpm.cfg");
    EXPECT_FALSE(vpm_load_profile(config));
    EXPECT_EQ(config.vad, 1);
}

TEST(VoiceConfig, Uses_custom_tones_if_no_country_is_set)
{
    std::filesystem::create_directories("/config/user");
    etlSetProfileString("/config/user/vpm.cfg", "Tone Param", "Dial", "425");
    VoiceConfig config;
    config.files = FilesOfModel(28);
    ASSERT_TRUE(vpm_load_profile(config));
    EXPECT_EQ(config.tones[0], "425");
    std::filesystem::remove("/config/user/vpm.cfg");
}

TEST(Codecs, A_codec_determines_payload_type_and_packet_time)
{
    const struct {
        const char* name;
        int payload, packetTime;
        int codec, usedPayload, usedTime;
    } kCodecs[] = {
        {"pcmu", 96, 20, 0, 0, 20},
        {"G722_56", 9, 30, 42, 9, 30},
        {"G729", 18, 90, 6, 18, 20},
        {"G726-32", 127, 20, 4, 127, 20},
        {"G726-32", 130, 20, 4, -1, 20},
        {"unheard", 8, 0, 1, 8, 20},
    };
    for (const auto& row : kCodecs) {
        const Codec* codec = FindCodec(row.name, row.payload);
        ASSERT_TRUE(codec) << row.name;
        EXPECT_EQ(codec->id, row.codec);
        EXPECT_EQ(PayloadOf(*codec, row.payload), row.usedPayload);
        EXPECT_EQ(PacketTimeOf(*codec, row.packetTime), row.usedTime);
    }
    EXPECT_EQ(FindCodec("unheard", 100), nullptr);
}
