/*
 * Moves acoustic settings between a device_parm and the driver, led by a table that ties each mask
 * bit to a structure member, a driver parameter, a range and its error texts. Set and Query walk
 * this table and treat the rows whose bit is in the mask. Fields that depend on the type of echo
 * canceller are passed over on a device with another type. Values out of range come back as
 * -EINVAL, while a refused request goes to Require.
 */
#include "Acoustics.h"
#include <algorithm>
#include <cerrno>
#include <climits>

namespace {
constexpr const char* kSource = "ccu_acoustic.c";

enum CancellerType { EPT_ECAN_TYPE_ANY = -1, EPT_ECAN_TYPE_AEC = 1, EPT_ECAN_TYPE_SBAEC = 2 };

struct Field {
    int mask;
    // A pointer to member, so one loop can reach each field of the caller's structure.
    int32_t device_parm::*value;
    DeviceParameter parameter;
    int minimum, maximum;
    const char* rangeError;                     // null: the value is limited to its range
    const char* setError;
    const char* queryError;
    CancellerType type = EPT_ECAN_TYPE_ANY;     // the only type that has this field
    const char* typeError = nullptr;
};

// The enable row must stay first, because Set picks it by index 0. DEVICE_GAINS has two rows, so
// its single bit covers both the receive and the transmit gain.
constexpr Field kFields[] = {
    {DEVICE_EC_ENABLE, &device_parm::ecEnable, EPTPARM_EC_ENABLE, 0, 1,
     "invalid EPTPARM_EC_ENABLE param.\n", "set ec enable %d fail\n", "get ec enable fail\n"},
    {DEVICE_ADAPT, &device_parm::adapt, EPTPARM_EC_ADAPT, 0, 1,
     "invalid EPTPARM_EC_ADAPT param.\n", "set adapt fail\n", "query adapt fail\n"},
    {DEVICE_CNG, &device_parm::cng, EPTPARM_EC_CNG, 0, 2,
     "invalid EPTPARM_EC_CNG param.\n", "set cng %d fail\n", "get cng value fail\n"},
    {DEVICE_COMPLEXITY, &device_parm::complexity, EPTPARM_EC_COMPLEXITY, 0, 2,
     "invalid EPTPARM_EC_COMPLEXITY param.\n", "set complexity fail\n", "query complexity fail\n",
     EPT_ECAN_TYPE_AEC, "only EPT_ECAN_TYPE_AEC can set complexity\n"},
    {DEVICE_MUTE, &device_parm::mute, EPTPARM_EC_MUTE, 0, 1,
     "invalid EPTPARM_EC_MUTE param.\n", "device set mute fail\n", "query mute fail\n"},
    {DEVICE_NLP, &device_parm::nlp, EPTPARM_EC_NLP, 0, 1,
     "invalid EPTPARM_EC_NLP param.\n", "set nlp fail\n", "query nlp fail\n"},
    {DEVICE_VOLUME_TRACKING, &device_parm::volumeTracking, EPTPARM_VOLUME_TRACK, 0, 1,
     "invalid EPTPARM_EC_ADAPT param.\n", "set vol track fail\n", "query vol track fail\n",
     EPT_ECAN_TYPE_SBAEC, "only EPT_ECAN_TYPE_SBAEC can set VOLUME_TRACKING\n"},
    {DEVICE_GAINS, &device_parm::rxGain, EPTPARM_RX_GAIN, -120, 30,
     nullptr, "set device volume fail\n", "get device volume fail\n"},
    {DEVICE_GAINS, &device_parm::txGain, EPTPARM_TX_GAIN, -120, 30,
     nullptr, "set txgain fail\n", "query volume fail\n"},
    {DEVICE_HIGH_PASS, &device_parm::highPass, EPTPARM_HIGH_PASS, INT_MIN, INT_MAX,
     nullptr, "set high pass fail\n", "query high pass fail\n"},
    {DEVICE_IN_TALK, &device_parm::inTalk, EPTPARM_IN_TALK, INT_MIN, INT_MAX,
     nullptr, "set talk state fail\n", "query talk state fail\n"},
};

int CancellerOf(const CEndpoint& endpoint, int device)
{
    int32_t type = EPT_ECAN_TYPE_ANY;
    Require(endpoint.Request(EPT_QUERY_PARAMETER, device, EPTPARM_EC_FORMAT, &type), kSource);
    return type;
}

// Fields for either type are accepted without asking the driver.
bool HasField(const CEndpoint& endpoint, int device, const Field& field)
{
    return field.type == EPT_ECAN_TYPE_ANY || field.type == CancellerOf(endpoint, device);
}

// The range is checked before the type: complexity 5 is -EINVAL on any canceller, while complexity
// 1 on one that is not AEC is logged, skipped and returned as 0.
int SetField(const CEndpoint& endpoint, int device, const Field& field, int32_t value)
{
    if (field.mask == DEVICE_HIGH_PASS && device == DEVICE_HANDSFREE)
        return 0;
    if (field.rangeError && (value < field.minimum || value > field.maximum)) {
        EngineLog(LOG_ICCU, 3, "%s", field.rangeError);
        return -EINVAL;
    }
    if (!HasField(endpoint, device, field)) {
        EngineLog(LOG_ICCU, 4, "%s", field.typeError);
        return 0;
    }
    // Gains are limited rather than refused: 50 becomes 30 and -200 becomes -120. Silence, -1000,
    // lies below the range and has to pass unchanged.
    if (value != kGainMute)
        value = std::clamp(value, field.minimum, field.maximum);
    if (!endpoint.Request(EPT_SET_PARAMETER, device, field.parameter, &value)) {
        // Texts without %d ignore the value.
        EngineLog(LOG_ICCU, 3, field.setError, value);
        Require(false, kSource);
    }
    return 0;
}
}

// The microphone and speaker path is open, as mute is 1; the silence comes from the gains of -120.
device_parm DefaultDeviceParm()
{
    device_parm parm{};
    parm.rxGain = parm.txGain = -120;
    parm.mute = 1;
    return parm;
}

int CAcoustics::Query(int device, int fields, device_parm& parm) const
{
    for (const Field& field : kFields) {
        if (!(fields & field.mask))
            continue;
        // Cleared first, so a field that this canceller lacks reads as 0 instead of keeping the
        // caller's old value.
        parm.*field.value = 0;
        if (!HasField(m_endpoint, device, field))
            continue;
        if (!m_endpoint.Request(EPT_QUERY_PARAMETER, device, field.parameter, &(parm.*field.value))) {
            EngineLog(LOG_ICCU, 3, "%s", field.queryError);
            Require(false, kSource);
        }
    }
    // The seven bind words do not fit the table's single values. A failure here is only logged,
    // unlike those above.
    if ((fields & DEVICE_BIND) && !m_endpoint.Request(EPT_QUERY_PARAMETER, device, EPTPARM_BIND, parm.bind))
        EngineLog(LOG_ICCU, 3, "query fail\n");
    return 0;
}

// Stops at the first error. Rows written before it keep their new values, and the enable field is
// then not written: with cng 3 the call returns -EINVAL and leaves ecEnable alone.
int CAcoustics::Set(int device, int fields, const device_parm& parm) const
{
    const Field& enable = kFields[0];           // written last, when the device has its other settings
    for (const Field& field : kFields)
        if (&field != &enable && (fields & field.mask))
            if (const int error = SetField(m_endpoint, device, field, parm.*field.value))
                return error;
    return fields & enable.mask ? SetField(m_endpoint, device, enable, parm.*enable.value) : 0;
}
