// How the handset, the headset and the hands-free device sound.
#pragma once
#include <cstddef>
#include <cstdint>
#include "Streams/Endpoint.h"

// Acoustic parameters of one endpoint device: 0 handset, 1 headset, 2 hands-free.
struct device_parm {
    int32_t highPass;
    int32_t inTalk;
    int32_t rxGain, txGain;                     // dB, -120 to 30; -1000 is silence
    int32_t reserved4;
    int32_t bind[7];
    int32_t ecEnable, cng, complexity, adapt, nlp;
    int32_t mute;                               // 0 muted, 1 open
    int32_t volumeTracking;
    int32_t reserved19[9];
};
static_assert(sizeof(device_parm) == 112 && offsetof(device_parm, ecEnable) == 48);

enum DeviceField {                              // which fields a call reads or writes
    DEVICE_EC_ENABLE       = 0x001,
    DEVICE_ADAPT           = 0x002,
    DEVICE_CNG             = 0x004,
    DEVICE_COMPLEXITY      = 0x008,
    DEVICE_MUTE            = 0x010,
    DEVICE_BIND            = 0x020,             // read only
    DEVICE_NLP             = 0x040,
    DEVICE_VOLUME_TRACKING = 0x080,
    DEVICE_GAINS           = 0x100,
    DEVICE_HIGH_PASS       = 0x200,
    DEVICE_IN_TALK         = 0x400,
    DEVICE_ALL             = 0x7ff,
};

enum DeviceNumber { DEVICE_HANDSET, DEVICE_HEADSET, DEVICE_HANDSFREE, DEVICES };
constexpr int kGainMute = -1000;

enum DeviceParameter {                          // numbers of the driver
    EPTPARM_RX_GAIN       = 1,
    EPTPARM_TX_GAIN       = 2,
    EPTPARM_HIGH_PASS     = 3,
    EPTPARM_DPR           = 5,
    EPTPARM_EC_ENABLE     = 6,
    EPTPARM_EC_MUTE       = 7,
    EPTPARM_EC_CNG        = 8,
    EPTPARM_EC_ADAPT      = 9,
    EPTPARM_EC_NLP        = 10,
    EPTPARM_EC_FORMAT     = 11,
    EPTPARM_EC_REGISTERS  = 12,
    EPTPARM_EC_RESET      = 13,
    EPTPARM_EC_COMPLEXITY = 16,
    EPTPARM_VOLUME_TRACK  = 21,
    EPTPARM_IN_TALK       = 23,
    EPTPARM_BIND          = 24,
};

device_parm DefaultDeviceParm();                // silent until the first volume is set

// Reads and writes the fields of a device that the mask names. 0, or -EINVAL for a value out of range; a request that
// the driver refuses ends the process.
class CAcoustics {
public:
    explicit CAcoustics(const CEndpoint& endpoint) : m_endpoint(endpoint) {}

    int Set(int device, int fields, const device_parm& parm) const;

    // ---- Not called in this phone

    int Query(int device, int fields, device_parm& parm) const;

private:
    const CEndpoint& m_endpoint;
};
