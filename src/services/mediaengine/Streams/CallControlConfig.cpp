/*
 * Keeps the defaults that later streams start from, and sends tuning to streams and devices that
 * exist already. Stream settings go into m_default, which reaches a stream when FillDefault or the
 * ring methods copy it, so changing a default leaves a running stream as it is. Canceller
 * switches, tone profiles and register blocks bypass m_default and go to the endpoint or its
 * devices at once. AGC can take either path, or both. Register blocks are checked against the size
 * of their canceller first and then written through SetTuning, which finds the device by its IPP
 * mode.
 */
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <iterator>
#include "CallControl.h"
#include "Devices/AudioModes.h"
#include "StreamElements.h"

namespace {
constexpr const char* kSource = "ccu_tune.c";
constexpr int kSbaecRegisters = 932, kHaecRegisters = 17;
enum SdesItem { SDES_CNAME = 0, SDES_EMAIL = 2, SDES_PHONE = 3 };

// No count is passed on to SetElement, so the list must hold as many words as the element takes.
// Every nonzero result becomes -EINVAL.
int SetWords(stream_parm& parm, int element, std::initializer_list<int32_t> value)
{
    return SetElement(parm, element, value.begin()) == 0 ? 0 : -EINVAL;
}

// Subtracts instead of adding start and count, which could overflow. With 932 registers and start
// 930 a count of 2 passes and 3 fails; a start beyond the end makes the difference negative, which
// no count satisfies.
bool IsRange(int start, int count, int registers)
{
    return start >= 0 && count >= 0 && count <= registers - start;
}
}

int CCallControl::ConfigSdes(const char* cname, const char* email, const char* phone)
{
    const struct { const char* name; const char* text; int item; } texts[] = {
        {"cname", cname, SDES_CNAME}, {"email", email, SDES_EMAIL}, {"phone", phone, SDES_PHONE}};
    // All three texts are checked before the first is stored, so a null one leaves the old
    // defaults complete.
    for (const auto& [name, text, item] : texts) {
        if (text)
            continue;
        EngineLog(LOG_ICCU, 3, "%s NULL\n", name);
        return -EINVAL;
    }
    EngineLog(LOG_ICCU, 6, "ccu config rtp sdes cname=%s, email=%s, phone=%s.\n", cname, email, phone);
    for (const auto& [name, text, item] : texts) {
        EptSdes& sdes = m_default.sdes[item];
        // Clearing the item removes the rest of a longer earlier text and supplies the terminating
        // zero, as at most sizeof(text) - 1 bytes are copied.
        sdes = {};
        sdes.length = strnlen(text, sizeof(sdes.text) - 1);
        memcpy(sdes.text, text, sdes.length);
    }
    return 0;
}

void CCallControl::ConfigAgc(const int32_t (&agc)[12])
{
    EngineLog(LOG_ICCU, 6, "ccu config agc\n");
    std::copy(std::begin(agc), std::end(agc), m_default.agc);
}

void CCallControl::ConfigRtcp(bool enable, int interval)
{
    EngineLog(LOG_ICCU, 6, "ccu config rtcp enable %d\n", enable);
    // Disabling is stored as interval 0, whatever interval the caller passes.
    SetWords(m_default, ELEMENT_RTCP, {enable ? interval : 0});
}

void CCallControl::ConfigRtcpXr(bool enable)
{
    EngineLog(LOG_ICCU, 6, "ccu config rtcpxr enable %d\n", enable);
    SetWords(m_default, ELEMENT_RTCP_XR, {enable});
}

void CCallControl::ConfigJitter(int mode, int minimum, int maximum, int nominal)
{
    EngineLog(LOG_ICCU, 6, "ccu config jib\n");
    SetWords(m_default, ELEMENT_JITTER, {mode, minimum, maximum, nominal});
}

void CCallControl::ConfigVad(int mode, int level)
{
    EngineLog(LOG_ICCU, 6, "ccu config vad mode %d, level %d\n", mode, level);
    SetWords(m_default, ELEMENT_VAD, {mode, level});
}

int CCallControl::ConfigCng(int type)
{
    EngineLog(LOG_ICCU, 6, "ccu config cng type %d\n", type);
    const int error = SetWords(m_default, ELEMENT_CNG, {type});
    if (error)
        EngineLog(LOG_ICCU, 4, "cng_type %d err\n", type);
    return error;
}

void CCallControl::ConfigDtmf(int redundancy, int duration)
{
    EngineLog(LOG_ICCU, 6, "ccu config dtmf rep %d, duration %d\n", redundancy, duration);
    // A duration of 0 or less keeps the earlier one, which is 100 until it is first set; the
    // redundancy is stored in either case.
    if (duration > 0)
        m_dtmfDuration = duration;
    SetWords(m_default, ELEMENT_REDUNDANCY, {redundancy});
}

void CCallControl::ConfigSbaec(bool enable)
{
    EngineLog(LOG_ICCU, 6, "ccu config sbaec enable %d\n", enable);
    EnableCanceller({DEVICE_HANDSFREE}, enable);
}

void CCallControl::ConfigHec(bool enable)
{
    EngineLog(LOG_ICCU, 6, "ccu config hec enable %d\n", enable);
    EnableCanceller({DEVICE_HANDSET, DEVICE_HEADSET}, enable);
}

void CCallControl::EnableCanceller(std::initializer_list<int> devices, bool enable)
{
    device_parm parm{};
    // The other fields stay zero, and the mask DEVICE_EC_ENABLE names this one alone as the field
    // to set.
    parm.ecEnable = enable;
    for (int device : devices)
        m_acoustics.Set(device, DEVICE_EC_ENABLE, parm);
}

int CCallControl::ConfigTone(int tone, const EptToneProfile& profile)
{
    EngineLog(LOG_ICCU, 6, "ccu config tone id %d\n", tone);
    if (tone < 2 || tone > 80) {
        EngineLog(LOG_ICCU, 4, "config tone_id %d err.\n", tone);
        return -EINVAL;
    }
    if (m_endpoint.Request(EPT_CONFIG_TONE, tone, &profile))
        return 0;
    EngineLog(LOG_ICCU, 3, "config tone fail\n");
    return -EINVAL;
}

int CCallControl::SetAgc(int stream, const int32_t (&agc)[12])
{
    EngineLog(LOG_ICCU, 6, "ccu set agc\n");
    if (!IsCreated(stream)) {
        EngineLog(LOG_ICCU, 3, "stream is not created yet\n");
        return -EINVAL;
    }
    // The endpoint gets a complete parameter set, so the stream's present one is read, its AGC
    // words are replaced and the whole is sent back.
    stream_parm parm;
    GetStreamParm(stream, parm);
    SetElement(parm, ELEMENT_AGC, agc);
    Send(stream, parm);
    return 0;
}

void CCallControl::TuneAgc(const int32_t (&agc)[12])
{
    EngineLog(LOG_ICCU, 6, "ccu tune agc\n");
    // The current stream must have been created, since SetAgc returns -EINVAL otherwise. The
    // defaults change after the stream has taken the values.
    Require(SetAgc(m_current, agc) == 0, kSource);
    ConfigAgc(agc);
}

int CCallControl::SetSbaec(const int32_t* data, int count, int start)
{
    EngineLog(LOG_ICCU, 6, "ccu set sbaec\n");
    // A bad range is the caller's error and returns here, before the Require below could treat it
    // as fatal.
    if (!IsRange(start, count, kSbaecRegisters))
        return -EINVAL;
    Require(SetTuning(data, count, start, IPP_HANDSFREE) == 0, kSource);
    return 0;
}

int CCallControl::SetHaec(const int32_t* data, int count, int start)
{
    EngineLog(LOG_ICCU, 6, "ccu set haec\n");
    if (!IsRange(start, count, kHaecRegisters))
        return -EINVAL;
    // Handset and headset get the same block, so their cancellers can't be tuned apart through
    // this method.
    for (int mode : {IPP_HANDSET, IPP_HEADSET})
        Require(SetTuning(data, count, start, mode) == 0, kSource);
    return 0;
}
