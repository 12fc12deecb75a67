#pragma once
#include <sys/socket.h>

#include "ept.h"

// Call control unit: the five streams of the DSP endpoint, its three devices, tones and tuning.
// Results are 0 or a negative errno value; a request that the driver refuses ends the process. No lock of its own: the
// voice API calls it under its lock, but for the ring packets, which come from the player's thread.

constexpr int CCU_STREAMS = 5;
constexpr int CCU_DEVICES = 3;  // 0 handset, 1 headset, 2 hands-free
constexpr int GAIN_MUTE = -1000;

struct CcuVolume {
    int32_t txGain;
    int32_t sideTone;
    int32_t rxGain[2];  // first and second device of the mode
};

struct CcuCallbacks {
    int (*band)(int zero);  // 0 narrowband, 1 wideband; may be missing
    int (*volume)(int ippMode, int level, CcuVolume* out);
    EptCallback event;  // on the endpoint's event thread
};

struct CcuRtpContext { uint32_t sequence, ssrc; };

struct device_parm {
    int32_t highPass;
    int32_t inTalk;
    int32_t rxGain, txGain;  // dB, -120 to 30, or GAIN_MUTE
    int32_t reserved4;
    int32_t bind[7];
    int32_t ecEnable, cng, complexity, adapt, nlp;
    int32_t mute;  // 0 muted, 1 open
    int32_t volumeTracking;
    int32_t reserved19[9];
};
static_assert(sizeof(device_parm) == 28 * 4 && offsetof(device_parm, ecEnable) == 12 * 4);

// The fields of device_parm that a call reads or writes.
enum DeviceFields {
    DEVICE_EC_ENABLE       = 0x001,
    DEVICE_ADAPT           = 0x002,
    DEVICE_CNG             = 0x004,
    DEVICE_COMPLEXITY      = 0x008,
    DEVICE_MUTE            = 0x010,
    DEVICE_BIND            = 0x020,
    DEVICE_NLP             = 0x040,
    DEVICE_VOLUME_TRACKING = 0x080,
    DEVICE_GAINS           = 0x100,
    DEVICE_HIGH_PASS       = 0x200,
    DEVICE_IN_TALK         = 0x400,
    DEVICE_ALL             = 0x7ff,
};

int ccu_init(const CcuCallbacks* callbacks);
int ccu_exit();

// Streams
int ccu_stream_create(int* id, const stream_parm* parm);
int ccu_stream_start(int id, const stream_parm* parm);
int ccu_stream_modify(int id, const stream_parm* parm);
int ccu_stream_stop(int id);
int ccu_stream_del(int id);
int ccu_stream_conf(int a, int b);
int ccu_stream_split(int a, int b);
int ccu_get_stream_parm(int id, stream_parm* parm);
int ccu_get_rtp_ctx(int id, CcuRtpContext* context);

// Parts of a stream's parameters. Start from ccu_fill_default_parm.
int ccu_fill_default_parm(stream_parm* parm, device_parm* device);
int ccu_fill_codec(stream_parm* parm, int codec, int payload);
int ccu_fill_ptime(stream_parm* parm, int milliseconds);
int ccu_fill_dtmf_payload(stream_parm* parm, int payload, bool relay, bool inBand);
int ccu_fill_srtp(stream_parm* parm, const EptSrtp* srtp);  // two records: sending, receiving
int ccu_fill_rtp(stream_parm* parm, const sockaddr* source, const sockaddr* destination, bool ipv6);   // opens the socket
int ccu_fill_rtcp(stream_parm* parm, const sockaddr* source, const sockaddr* destination, bool ipv6);  // opens the socket
int ccu_fill_rtp_addr(stream_parm* parm, const sockaddr* source, const sockaddr* destination, bool ipv6);
int ccu_fill_rtcp_addr(stream_parm* parm, const sockaddr* source, const sockaddr* destination, bool ipv6);
int ccu_clear_rtp_addr(stream_parm* parm);
int ccu_clear_rtcp_addr(stream_parm* parm);
int ccu_fill_ssrc(stream_parm* parm, uint32_t ssrc, uint32_t sequence);
int ccu_fill_rtp_ctx(stream_parm* parm, uint32_t sequence, uint32_t ssrc);
int ccu_fill_cnx_mode(stream_parm* parm, int mode);
void ccu_close_socket(int32_t* socket);

// One element of a stream's parameters, by number; the value has the element's own size.
int ccu_set_element(stream_parm* parm, int element, const void* value);
int ccu_get_element(int stream, int element, void* value);

// Tones and digits: local toward the user, else toward the far end of the current stream.
int ccu_play_tone(int tone, bool local, int duration);
int ccu_play_digit(int digit, bool local);  // 16 to 31
int ccu_stop_tone(bool local);

// Devices of the current mode
int ccu_set_ipp_mode(int ippMode);
int ccu_get_mode();  // IPP mode
int ccu_set_gain(int txGain, int rxGain);
int ccu_get_sw_gain(int* txGain, int* rxGain);
int ccu_aec_mute(bool mute);
int ccu_tx_gain_mute(bool mute);
int ccu_set_volume(int level);
int ccu_set_hp(bool enable);
int ccu_set_dpr(int a, int b, int c, int d);
int ccu_set_aec(bool enable, int complexity, bool adapt, bool volumeTracking, bool nlp);

// One device, whatever the mode
int ccu_get_device_parm(int device, device_parm* parm);
int ccu_query_device(int device, int fields, device_parm* parm);
int ccu_set_device(int device, int fields, const device_parm* parm);

// Defaults of every stream created later
int ccu_config_rtp_sdes(const char* cname, const char* email, const char* phone);
int ccu_config_agc(const int32_t* agc);  // twelve words
int ccu_config_rtcp(bool enable, int interval);
int ccu_config_rtcpxr(bool enable);
int ccu_config_jib(int mode, int minimum, int maximum, int nominal);
int ccu_config_vad(int mode, int level);
int ccu_config_cng(int type);
int ccu_config_dtmf(int redundancy, int duration);
int ccu_config_sbaec(bool enable);
int ccu_config_hec(bool enable);
int ccu_config_tone(int tone, const EptToneProfile* profile);

int ccu_set_agc(int stream, const int32_t* agc);
int ccu_tune_agc(const int32_t* agc);

// Tuning registers of the echo cancellers
int ccu_access_aec(int32_t* data, int count, int start, int ippMode, bool query);
int ccu_set_sbaec(const int32_t* data, int count, int start);  // hands-free, 932 registers
int ccu_set_haec(const int32_t* data, int count, int start);   // handset and headset, 17 registers

// The stream that plays ring files
struct CcuRingPlay { int payload, codec, packetTime, reserved; };
int ccu_ring_init();
int ccu_ring_create(int stream, const CcuRingPlay* play);
int ccu_ring_write_rtp(const void* packet, int size, int sampleRate);
int ccu_ring_unset();
int ccu_ring_destroy();
