#include <algorithm>
#include "EngineLog.h"
#include "VoiceApi.h"
#include "VoiceConfig.h"

// Applies the voice profile to the layers below.

namespace {
constexpr const char* kSource = "ipp_config.c";
constexpr int kJitterMin = 60, kJitterMax = 300;                // ms
constexpr int kGainMin = -120, kGainMax = 30;   // dB
constexpr int kSideToneMin = -50, kSideToneOff = -1000;         // dB
constexpr int kVadLevel = 3;
constexpr int kComfortNoiseType = 2;

// Groups that callers may name although they have no settings.
constexpr struct {
    uint32_t mask;
    const char* name;
} kMissingGroups[] = {{APPLY_CODEC, "IPP_CFG_CODEC"}, {APPLY_CALLBACK, "IPP_CFG_CB"}, {APPLY_RESET, "IPP_CFG_RESET"}};

// How RTCP reports name the phone.
constexpr const char* kCname = "M52";
constexpr const char* kEmail = "";
constexpr const char* kPhone = "";
}

void CVoiceApi::Configure(const VoiceConfig& config)
{
    static const struct {
        uint32_t mask;
        void (CVoiceApi::*apply)(const VoiceConfig&);
    } kGroups[] = {
        {APPLY_DTMF,          &CVoiceApi::ApplyDtmf},
        {APPLY_TONES,         &CVoiceApi::ApplyTones},
        {APPLY_SEND_GAINS,    &CVoiceApi::ApplySendGains},
        {APPLY_SIDE_TONE,     &CVoiceApi::ApplySideTone},
        {APPLY_COMFORT_NOISE, &CVoiceApi::ApplyComfortNoise},
        {APPLY_VAD,           &CVoiceApi::ApplyVad},
        {APPLY_ECHO,          &CVoiceApi::ApplyEcho},
        {APPLY_JITTER,        &CVoiceApi::ApplyJitter},
        {APPLY_RTCP,          &CVoiceApi::ApplyRtcp},
    };
    EngineLog(LOG_IIPP, 5, "ipp config,0x%08x\n", config.applyMask);
    Guard guard(m_mutex);
    for (const auto& group : kGroups) {
        if (config.applyMask & group.mask)
            (this->*group.apply)(config);
    }
    for (const auto& group : kMissingGroups) {
        if (config.applyMask & group.mask)
            EngineLog(LOG_IIPP, 6, "Unsupport %s\n", group.name);
    }
    m_ccu.ConfigAgc(m_parameters.agc);
    Require(m_ccu.ConfigSdes(kCname, kEmail, kPhone) == 0, kSource);
}

void CVoiceApi::ApplyDtmf(const VoiceConfig& config)
{
    if (config.dtmfMode < 1 || config.dtmfMode > 3) {
        EngineLog(LOG_IIPP, 4, "ipp config dtmf rep %d invalid\n", config.dtmfMode - 1);
        return;
    }
    m_playsReceivedDigits = config.dtmfRelay != 0;
    m_talks.SetDtmfRelay(m_playsReceivedDigits);
    m_ccu.ConfigDtmf(config.dtmfMode - 1, config.dtmfDuration);
}

void CVoiceApi::ApplyTones(const VoiceConfig& config) { m_tones.Load(config.tones); }

void CVoiceApi::ApplySendGains(const VoiceConfig& config)
{
    static constexpr const char* kBands[] = {"narrowband", "wideband"};
    for (int mode = 0; mode < kIppModes; ++mode) {
        const int gain = config.SendGain(mode);
        if (gain == kNotConfigured)
            continue;
        for (int band = 0; band < 2; ++band) {
            if (gain >= kGainMin && gain <= kGainMax)
                m_parameters.SetSendGain(mode, band, gain);
            else
                EngineLog(LOG_IIPP, 4, "conf err txgain %d mode %d %s\n", gain, mode, kBands[band]);
        }
    }
}

void CVoiceApi::ApplySideTone(const VoiceConfig& config)
{
    const int gain = config.sideTone;
    if (gain == kSideToneOff || (gain >= kSideToneMin && gain <= 0))
        m_parameters.SetSideTone(gain);
    else if (gain != kNotConfigured)
        EngineLog(LOG_IIPP, 4, "config err sidetone %d\n", gain);
}

void CVoiceApi::ApplyComfortNoise(const VoiceConfig& config)
{
    Require(m_ccu.ConfigCng(config.comfortNoise ? kComfortNoiseType : 0) == 0, kSource);
}

void CVoiceApi::ApplyVad(const VoiceConfig& config)
{
    m_ccu.ConfigVad(config.vad != 0, kVadLevel);
}

void CVoiceApi::ApplyEcho(const VoiceConfig& config)
{
    if (!config.echoCanceller) {
        m_ccu.ConfigHec(false);
        m_ccu.ConfigSbaec(false);
        return;
    }
    Require(m_ccu.SetSbaec(m_parameters.handsfreeTuning.data(), m_parameters.handsfreeTuning.size(), 0) == 0, kSource);
    m_ccu.SetAecEnable(true, 0, true, true, true);
    m_ccu.ConfigSbaec(true);
    Require(m_ccu.SetHaec(m_parameters.handsetTuning.data(), m_parameters.handsetTuning.size(), 0) == 0, kSource);
}

// Limits each delay to its range and keeps min <= nominal <= max. With a fixed delay all three are the same.
void CVoiceApi::ApplyJitter(const VoiceConfig& config)
{
    const auto inRange = [](int delay) { return std::clamp(delay, kJitterMin, kJitterMax); };
    const int nominal = inRange(config.jitterNominal);
    const int min = config.jitterAdaptive ? std::min(inRange(config.jitterMin), nominal) : nominal;
    const int max = config.jitterAdaptive ? std::max(inRange(config.jitterMax), nominal) : nominal;
    m_ccu.ConfigJitter(0, min, max, nominal);
}

void CVoiceApi::ApplyRtcp(const VoiceConfig& config)
{
    m_ccu.ConfigRtcp(config.rtcp != 0, config.rtcp ? config.rtcpInterval : 0);
}
