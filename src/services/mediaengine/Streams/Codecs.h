// The codecs of the DSP, one row each in Codecs.cpp. Accounts offer those in their settings AccountAudio0Type ff.,
// paging those in MulticastPage.cpp. On a PC SoundCodec.cpp encodes the sound, and the far end uses the codec that
// PhoneRecords.cpp names.
#pragma once
#include <string>

enum VOICE_BAND { NARROWBAND, WIDEBAND };

struct Codec {
    const char* name;
    int id;                                     // of the DSP endpoint
    int payload;                                // up to 95 it is fixed
    int minPacketTime, maxPacketTime;           // ms
    int weight;                                 // share of the DSP in a conference
    VOICE_BAND band;
};
constexpr int kNoCodec = 76;

// The codec by its name, else by its fixed payload type; null when there is none.
const Codec* FindCodec(const std::string& name, int payload);
const Codec* FindStaticCodec(int payload);
int CodecIdOfPayload(int payload);              // kNoCodec when there is none

// The payload type of a stream with this codec: the codec's own if that is fixed, else `payload`; -1 if it is invalid.
int PayloadOf(const Codec& codec, int payload);
int PacketTimeOf(const Codec& codec, int packetTime);
