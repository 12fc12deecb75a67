// The call control unit: the streams of the DSP endpoint, its devices, tones and tuning.
// Results are 0 or a negative errno value; a request that the driver refuses ends the process.
// Callers hold the voice API's lock; only RingWrite comes from another thread.
#pragma once
#include <array>
#include <atomic>
#include <functional>
#include <initializer_list>
#include "Devices/Acoustics.h"
#include "Devices/EchoRegisters.h"
#include "Endpoint.h"
#include "StreamStack.h"
#include "ept.h"

struct VolumeGains { int32_t rx, tx; };         // dB
struct CallControlCallbacks {
    std::function<int()> band;                  // 0 narrowband, 1 wideband
    std::function<bool(int ippMode, int level, VolumeGains&)> volume;
    EptCallback event;                          // runs on the endpoint's event thread
};

class CCallControl {
public:
    static constexpr int kStreams = 5;

    explicit CCallControl(CallControlCallbacks callbacks);
    ~CCallControl();                            // no callback comes after it
    CCallControl(const CCallControl&) = delete;

    int StreamCreate(int& id, const stream_parm& parm);
    int StreamStart(int id, const stream_parm& parm);
    int StreamModify(int id, const stream_parm& parm);
    int StreamStop(int id);
    int StreamDelete(int id);
    int Conference(int a, int b);
    void Split(int a, int b);
    int GetStreamParm(int id, stream_parm& parm);
    int GetRtpContext(int id, uint32_t& sequence, uint32_t& ssrc);

    // Parts of a stream's parameters; start from FillDefault.
    void FillDefault(stream_parm& parm);
    int FillCodec(stream_parm& parm, int codec, int payload);
    void FillPacketTime(stream_parm& parm, int milliseconds);
    int FillDtmfPayload(stream_parm& parm, int payload, bool first, bool second);
    void FillSrtp(stream_parm& parm, const EptSrtp (&srtp)[2]); // sending, receiving
    int FillRtp(stream_parm& parm, const EptAddress& address);  // opens the socket, too
    int FillRtcp(stream_parm& parm, const EptAddress& address); // the same, unless RTCP is off
    void FillRtpAddress(stream_parm& parm, const EptAddress& address);
    void FillRtcpAddress(stream_parm& parm, const EptAddress& address);
    void ClearRtcpAddress(stream_parm& parm);
    void FillSsrc(stream_parm& parm, uint32_t ssrc, uint32_t sequence);
    int FillRtpContext(stream_parm& parm, uint32_t sequence, uint32_t ssrc);
    void FillConnectionMode(stream_parm& parm, int mode);
    static void CloseSocket(int32_t& socket);

    // Toward the user (local), or toward the far end of the current stream.
    int PlayTone(int tone, bool local, int duration);           // 18 to 81; milliseconds, -1 until stopped
    int PlayDigit(int digit, bool local);       // 16 to 31
    void StopTone(bool local);
    int DtmfDuration() const { return m_dtmfDuration; }

    // The device of the current mode.
    int SetMode(int ippMode);
    int GetMode() const;                        // IPP mode
    void AecMute(bool mute);
    int SetVolume(int level);

    void SetAecEnable(bool enable, int complexity, bool adapt, bool volumeTracking, bool nlp);
    int SetDeviceParm(int device, int fields, const device_parm& parm);

    // Defaults of every stream that is started later.
    int ConfigSdes(const char* cname, const char* email, const char* phone);
    void ConfigAgc(const int32_t (&agc)[12]);
    void ConfigRtcp(bool enable, int interval);
    void ConfigJitter(int mode, int minimum, int maximum, int nominal);
    void ConfigVad(int mode, int level);
    int ConfigCng(int type);
    void ConfigDtmf(int redundancy, int duration);
    void ConfigSbaec(bool enable);
    void ConfigHec(bool enable);
    int ConfigTone(int tone, const EptToneProfile& profile);    // 2 to 80

    int SetAgc(int stream, const int32_t (&agc)[12]);
    int SetTuning(const int32_t* data, int count, int start, int ippMode);
    int SetSbaec(const int32_t* data, int count, int start);    // hands-free canceller, 932 registers
    int SetHaec(const int32_t* data, int count, int start);     // handset and headset canceller, 17 registers

    // The stream that plays ring files.
    int RingCreate(int stream, int payload, int codec, int packetTime);
    int RingWrite(const void* packet, int size, int rate);
    void RingUnset();

    // ---- Not called in this phone

    int GetElement(int id, int element, int32_t* value) const;  // by StreamElement
    void ClearRtpAddress(stream_parm& parm);
    void FillDefault(device_parm& parm);
    void SetGain(int tx, int rx);
    void GetSoftwareGain(int& tx, int& rx);
    int TxGainMute(bool mute);
    void SetHighPass(bool enable);
    void SetDpr(int a, int b, int c, int d);
    int GetDeviceParm(int device, device_parm& parm);
    void ConfigRtcpXr(bool enable);
    void TuneAgc(const int32_t (&agc)[12]);     // of the current stream, and of those that are started later
    int QueryTuning(int32_t* data, int count, int start, int ippMode);

private:
    enum StreamState { STREAM_NONE, STREAM_CREATED, STREAM_STOPPED, STREAM_INACTIVE, STREAM_ACTIVE };
    struct Stream {
        StreamState state = STREAM_NONE;
        bool inConference = false;
        int device = -1;                        // to which the stream was last attached
        std::atomic<bool> isAttached{false};    // the ring player's thread reads it, too
    };

    bool IsCreated(int id) const;
    bool IsActive(int id) const { return m_streams[id].state == STREAM_ACTIVE; }
    void Send(int id, const stream_parm& parm);

    void Attach(int id);
    void Detach(int id);
    void AssignDevices(int id);
    void ReassignDevices(int from);

    void EnableCanceller(std::initializer_list<int> devices, bool enable);
    int Device() const;
    void Bind();
    void WriteMute(bool mute);
    void WriteGain(int parameter, int gain);
    void SendTone(int stream, int tone, int direction, int duration);
    int PlayOnCurrent(int tone, bool local, int duration);
    int ToneDirection(bool local) const;

    CallControlCallbacks m_callbacks;
    CEndpoint m_endpoint;
    CAcoustics m_acoustics{m_endpoint};
    CEchoRegisters m_registers{m_endpoint};

    std::array<Stream, kStreams> m_streams;
    CStreamStack m_stack;
    stream_parm m_default;
    int m_current = 0;                          // stream that owns the devices
    int m_mode = 1;                             // in the unit's own numbering
    bool m_aecMuted = false;
    bool m_txMuted = false;
    std::array<int, DEVICES> m_volume{};
    int m_dtmfDuration = 100;
    int m_toneStream[2] = {};                   // last tone toward the user, toward the network

    std::atomic<int> m_ring{-1};                // stream that plays a ring file, -1 for none
    std::atomic<bool> m_ringStarted{false};
};
