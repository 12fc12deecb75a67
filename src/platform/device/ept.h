// Records of the DSP endpoint "/dev/ept0" and of the audio devices around it. Their layout is fixed by the drivers.
//
// The endpoint takes request 0xc0044500 + number with a record of words, each a uintptr_t:
//   00 start {0, 0, 0}                          0a join or split {a, b, 3, 0, 2 or 0}
//   01 set parameter {device, number, values}   0b play tone {stream, tone, EptTone*}
//   03 query parameter, likewise                0c set callback {10, EptCallback}
//   04 query stream {stream, element, values}   12 configure tone {tone, EptToneProfile*}
//   05 create {int32_t* id, stream_parm*, 0}    15 read an event: {0, callback and its four arguments}; waits
//   06 modify {stream, stream_parm*}            16 first and 17 next packet of a ring {stream, packet, size, wideband};
//   07 delete; the argument is the stream          waits while 100 ms are queued
//   08 attach, 09 detach {device, stream}       1b end; the reader of events gets -1
// Streams are 0 to 4, devices 0 handset, 1 headset, 2 hands-free.
#pragma once
#include <cstddef>
#include <cstdint>

// Event 2: a digit was received, index 0 to 9, 10 to 13 A to D, 14 "*", 15 "#". Event 28: packets of another payload
// type, which is the index. The slot is 0.
typedef void (*EptCallback)(int event, int stream, int slot, int index);

struct EptDirection { int32_t dtmfMode, codec, payload, dtmfKind, dtmfPayload, reserved[148]; };  // mode 2: as RFC 4733
struct EptSdes      { int32_t length, second; char text[256]; };
struct EptSrtp      { int32_t enable; char key[128]; };
struct EptAddress   { int32_t family, length; uint8_t source[28], destination[28]; };   // sockaddr_in or sockaddr_in6

struct stream_parm {                    // offset
    int32_t      codec;                 //    0  on a PC those in SoundCodec.cpp carry sound
    int32_t      packetTime;            //    4  ms
    int32_t      vadMode, vadLevel;     //    8
    int32_t      plc;                   //   16
    int32_t      cng;                   //   20
    int32_t      jitter[4];             //   24  mode, minimum, maximum, nominal
    int32_t      ajc;                   //   40
    int32_t      agc[12];               //   44
    int32_t      egress;                //   92
    int32_t      reserved96;
    int32_t      toneRelay;             //  100
    int32_t      reserved104[142];
    int32_t      cnxMode;               //  672  0 both ways, 1 send only, 2 receive only, 3 inactive
    int32_t      rtcpInterval;          //  676
    int32_t      rtcpXr[8];             //  680
    uint32_t     ssrc[2];               //  712  [0] is in force when the stream gets a socket; 0: a random one
    uint32_t     sequence[2];           //  720  [0] numbers the first packet after the stream gets a socket
    EptDirection direction[2];          //  728  sending, 1340 receiving
    int32_t      reserved1952[2];
    int32_t      redundancy;            // 1960
    int32_t      redundancyWords[4];    // 1964
    int32_t      redundancyOn;          // 1980
    EptSdes      sdes[8];               // 1984
    EptSrtp      srtp[2];               // 4096  sending, 4228 receiving
    int32_t      rtpSocket, rtcpSocket; // 4360  0: none. The endpoint keeps duplicates, so the caller may close them
    EptAddress   rtpAddress;            // 4368
    EptAddress   rtcpAddress;           // 4432
};
static_assert(sizeof(stream_parm) == 4496 && offsetof(stream_parm, cnxMode) == 672 &&
              offsetof(stream_parm, direction) == 728 && offsetof(stream_parm, sdes) == 1984 &&
              offsetof(stream_parm, rtpSocket) == 4360);

struct EptTone {                        // tones 2 to 11 are the digits, 12 "*", 13 "#", 14 to 17 A to D; 0 stops
    int32_t stop;                       // 1 with tone 0, else 0
    int32_t level[2];                   // of a digit's two frequencies, dBm0
    int32_t direction;                  // 0 toward the user, 1 toward the network
    int32_t duration;                   // ms; -1 until stopped
};
struct EptToneProfile {
    int32_t frequencies;                // 0 to 4
    struct { int32_t hertz, level; } frequency[4];                        // level 32767 is full scale
    int32_t elements;                   // 1 to 8
    struct { int32_t on, next, mask, duration; } element[8];              // bit n of the mask: frequency n; ms
};

struct DeviceName   { char name[32]; int32_t* id; };                      // looks up a codec or a port of the mixer
struct BoardRequest { char name[28]; void* data; int32_t length; };       // asks "/dev/bsc" for a BoardRecord
struct BoardRecord  { char port[32]; char codec[32]; uint32_t inputBits, outputBits; uint8_t reserved[2152]; };
static_assert(sizeof(BoardRecord) == 2224);
