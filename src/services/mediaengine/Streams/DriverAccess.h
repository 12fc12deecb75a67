// Requests to the drivers of the voice devices.
#pragma once
#include <cstdint>
#include <type_traits>
#include "EngineLog.h"

// Requests to the voice devices carry a record of words, each a number or an address.
template <class Value>
uintptr_t DeviceWord(Value value)
{
    if constexpr (std::is_pointer_v<Value>)
        return reinterpret_cast<uintptr_t>(value);
    else
        return static_cast<uintptr_t>(static_cast<intptr_t>(value));
}

template <class... Value>
int RequestWords(int fd, unsigned long request, Value... values)
{
    uintptr_t words[] = {DeviceWord(values)...};
    return DeviceRequest(fd, request, DeviceWord(&words[0]));
}

// Asks a device for the id of its port or codec of this name.
bool FindByName(int fd, unsigned long request, const char* name, int32_t& id);

// "/dev/ept0", the DSP endpoint
enum EndpointRequest : unsigned long {
    EPT_INIT            = 0xc0044500,
    EPT_SET_PARAMETER   = 0xc0044501,
    EPT_QUERY_PARAMETER = 0xc0044503,
    EPT_QUERY_STREAM    = 0xc0044504,
    EPT_CREATE_STREAM   = 0xc0044505,
    EPT_MODIFY_STREAM   = 0xc0044506,
    EPT_DELETE_STREAM   = 0xc0044507,           // the stream id itself
    EPT_ATTACH          = 0xc0044508,
    EPT_DETACH          = 0xc0044509,
    EPT_CONFERENCE      = 0xc004450a,
    EPT_PLAY_TONE       = 0xc004450b,
    EPT_SET_CALLBACK    = 0xc004450c,
    EPT_CONFIG_TONE     = 0xc0044512,
    EPT_READ_EVENT      = 0xc0044515,
    EPT_WRITE_FIRST_RTP = 0xc0044516,
    EPT_WRITE_NEXT_RTP  = 0xc0044517,
    EPT_CLOSE           = 0xc004451b,
};

// "/dev/amxr", the audio mixer
enum MixerRequest : unsigned long {
    AMXR_PORT_ID    = 0x80244d30,               // DeviceName
    AMXR_CONNECT    = 0x800c4d35,
    AMXR_DISCONNECT = 0x80084d36,
};

// "/dev/halaudio", the codecs
enum HalRequest : unsigned long {
    HAL_CODEC_ID         = 0x80244143,          // DeviceName
    HAL_MODE             = 0x4135,              // the value itself
    HAL_SET_REGISTER     = 0x80084133,
    HAL_SET_RATE         = 0x8008413a,
    HAL_READ_EQUALISER   = 0x800c413c,
    HAL_WRITE_EQUALISER  = 0x800c413d,
    HAL_SELECT_FOR_WRITE = 0x80084138,          // the samples follow with write
};

// "/dev/pcm_hook", the sound path of the Bluetooth headset
enum PcmRequest : unsigned long {
    PCM_MODE       = 0x40044800,
    PCM_SOCKET     = 0x40084801,
    PCM_PARAMETERS = 0x40084802,
};

// "/dev/bsc", the board configuration: 0 or a negative errno value
int bsc_query(const char* name, void* data, int length);

// ---- Not called in this phone

int bsc_register(const char* name, void* data, int length);
int bsc_unregister(const char* name);
