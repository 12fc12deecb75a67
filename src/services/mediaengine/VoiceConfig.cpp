#include "VoiceConfig.h"
#include <fcntl.h>
#include <strings.h>
#include <algorithm>
#include <cstdio>
#include "Devices/AudioModes.h"
#include "EngineLog.h"
#include "FindRow.h"
#include "etlIni.h"
#include "kdev.h"

namespace {
constexpr unsigned long kVersionRequest = 22;
constexpr size_t kVersionMax = 64;

const struct {
    const char* section;
    const char* key;
    int fallback;
    int VoiceConfig::*field;
} kProfileKeys[] = {
    {"DTMF",    "duration",        150,            &VoiceConfig::dtmfDuration},
    {"Profile", "dtmf_rep",        3,              &VoiceConfig::dtmfMode},
    {"Profile", "play_2833",       1,              &VoiceConfig::dtmfRelay},
    {"Profile", "handfree_send",   kNotConfigured, &VoiceConfig::sendGainHandsfree},
    {"Profile", "handset_send",    kNotConfigured, &VoiceConfig::sendGainHandset},
    {"Profile", "headset_send",    kNotConfigured, &VoiceConfig::sendGainHeadset},
    {"Profile", "SIDE_TONE",       kNotConfigured, &VoiceConfig::sideTone},
    {"Profile", "CNG",             1,              &VoiceConfig::comfortNoise},
    {"Profile", "VAD",             0,              &VoiceConfig::vad},
    {"Profile", "ECHO",            1,              &VoiceConfig::echoCanceller},
    {"Jitter",  "Enable",          1,              &VoiceConfig::jitterOn},
    {"Jitter",  "Adaptive",        1,              &VoiceConfig::jitterAdaptive},
    {"Jitter",  "Min",             0,              &VoiceConfig::jitterMin},
    {"Jitter",  "Max",             300,            &VoiceConfig::jitterMax},
    {"Jitter",  "Nominal",         120,            &VoiceConfig::jitterNominal},
    {"G726",    "CODING_TYPE",     0,              &VoiceConfig::g726Packing},
    {"Profile", "rtp_adaptation",  0,              &VoiceConfig::adaptToRtp},
    {"Profile", "RTCP",            1,              &VoiceConfig::rtcp},
    {"Profile", "rtcp_interval",   5000,           &VoiceConfig::rtcpInterval},
    {"DTMF",    "flash",           0,              &VoiceConfig::flash},
    {"Profile", "rx_cng_level_hf", -89,            &VoiceConfig::noiseReceiveHandsfree},
    {"Profile", "tx_cng_level_hf", -70,            &VoiceConfig::noiseSendHandsfree},
    {"Profile", "tone_volume",     3,              &VoiceConfig::toneVolume},
    {"Profile", "tone_volume_hf",  -1,             &VoiceConfig::toneVolumeHandsfree},
    {"Profile", "tone_volume_hs",  -1,             &VoiceConfig::toneVolumeHandset},
    {"Profile", "tone_volume_es",  -1,             &VoiceConfig::toneVolumeHeadset},
    {"Profile", "rtp_keep_alive",  0,              &VoiceConfig::rtpKeepAlive},
    {"Profile", "rtp_symmetrical", 0,              &VoiceConfig::rtpSymmetrical},
};

constexpr ModelFiles kOldFiles = {"/phone/config/system.ini", "/phone/config/user.ini", "/phone/config/system.ini",
                                  "/phone/bin/CptToneCountry.cfg", "/phone/bin/Silent.wav", "vpm_tone_Country"};
constexpr ModelFiles kMiddleFiles = {"/phone/config/system.ini", "/phone/config/user.ini", "/phone/config/system.ini",
                                     "/phone/config/CptToneCountry.cfg", nullptr, "vpm_tone_Country"};
constexpr ModelFiles kNewFiles = {"/config/user/vpm.cfg", "/config/user/vpm.cfg", "/config/user/vpm.cfg",
                                  "/config/tone/CptToneCountry.cfg", nullptr, "vpm_tone_Country"};
constexpr ModelFiles kOtherFiles = {"/vantoro/config/vpm.cfg", "/vantoro/config/voip/tone.ini",
                                    "/vantoro/config/vpm/dtmf.cfg", "/vantoro/bin/CptToneCountry.cfg",
                                    "/vantoro/bin/Silent2.wav", "Country"};
const struct {
    int id;                                     // the version
    const ModelFiles& files;
} kFilesOfVersions[] = {
    {10, kOldFiles}, {11, kOldFiles}, {21, kMiddleFiles}, {22, kMiddleFiles}, {27, kMiddleFiles}, {28, kNewFiles},
    {29, kNewFiles}, {31, kNewFiles}, {34, kNewFiles},    {35, kNewFiles},    {36, kNewFiles},
};

std::string AskVersion(int device)
{
    char text[kVersionMax + 1] = "";
    const int result = DeviceRequest(device, kVersionRequest, reinterpret_cast<uintptr_t>(text));
    g_kdev.close(device);
    return result < 0 ? "" : text;
}

std::string ReadVersionFile()
{
    const int file = g_kdev.open("/proc/hwversion", O_RDONLY);
    if (file < 0) {
        EngineLog(LOG_ANY, 3, "can't open %s & %s!\n", "/dev/lcd0", "/proc/hwversion");
        return "";
    }
    char text[kVersionMax];
    const ssize_t size = g_kdev.read(file, text, sizeof(text));
    if (size < 0)
        EngineLog(LOG_ANY, 3, "can't read %s,%m\n", "/proc/hwversion");
    g_kdev.close(file);
    return std::string(text, std::max<ssize_t>(size, 0));
}

std::string VersionText()
{
    const int display = g_kdev.open("/dev/lcd0", O_WRONLY);
    if (display < 0)
        return ReadVersionFile();
    const std::string text = AskVersion(display);
    if (!text.empty())
        return text;
    const int keypad = g_kdev.open("/dev/keypad0", O_WRONLY);
    if (keypad >= 0)
        return AskVersion(keypad);
    EngineLog(LOG_ANY, 3, "can't open %s\n", "/dev/keypad0");
    return "";
}

std::string TextOf(const ETL_StringHelper::chReferenceStringT<char>& text) { return static_cast<const char*>(text); }

// The tones of the chosen country, or the user's own.
ToneTexts LoadTones(const ModelFiles& files)
{
    const std::string country = TextOf(etlGetProfileString(files.tones, files.countryKey, "Country", "Custom"));
    EngineLog(LOG_IMSC, 5, "CPT Tone Country:%s\n", country.c_str());
    const bool isCustom = strcasecmp(country.c_str(), "Custom") == 0;
    const char* file = isCustom ? files.tones : files.countryTones;
    const char* section = isCustom ? "Tone Param" : country.c_str();
    ToneTexts tones;
    for (int tone = 0; tone < kTones; ++tone)
        tones[tone] = TextOf(etlGetProfileString(file, section, kToneKinds[tone].key, ""));
    return tones;
}
}

VoiceConfig::VoiceConfig()
{
    for (const auto& row : kProfileKeys)
        this->*row.field = row.fallback;
}

int VoiceConfig::SendGain(int ippMode) const
{
    switch (ippMode) {
        case IPP_NONE: return kNotConfigured;
        case IPP_HANDSFREE: return sendGainHandsfree;
        case IPP_HANDSET:
        case IPP_GROUP_HANDSET: return sendGainHandset;
        default: return sendGainHeadset;
    }
}

HardwareVersion ReadHardwareVersion()
{
    std::string text = VersionText();
    text.resize(std::min(text.find('\n'), text.size()));
    EngineLog(LOG_ANY, 5, "HW Ver  :%s\n", text.c_str());
    int numbers[4] = {};
    sscanf(text.c_str(), "%d.%d.%d.%d", &numbers[0], &numbers[1], &numbers[2], &numbers[3]);
    const int version = numbers[0];
    if (version >= 1 && version <= 17)
        return {version, numbers[3] & 0x3f};
    constexpr int kModelInSecond[] = {21, 22, 27, 28, 29, 31, 34, 35, 36};
    const bool isInSecond = std::find(std::begin(kModelInSecond), std::end(kModelInSecond), version) !=
                            std::end(kModelInSecond);
    return {version, isInSecond ? numbers[1] & 0xf : 0};
}

ModelFiles FilesOfModel(int hardwareVersion)
{
    const auto* row = FindRow(kFilesOfVersions, hardwareVersion);
    return row ? row->files : kOtherFiles;
}

bool vpm_load_profile(VoiceConfig& config)
{
    void* profile = profileOpen(config.files.profile);
    if (!profile) {
        EngineLog(LOG_IMSC, 3, "open profile %s err\n", config.files.profile);
        return false;
    }
    for (const auto& row : kProfileKeys)
        config.*row.field = profileGetInt(profile, row.section, row.key, row.fallback);
    profileClose(profile);
    config.tones = LoadTones(config.files);
    return true;
}
