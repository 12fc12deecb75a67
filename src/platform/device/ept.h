#pragma once
#include <cstddef>
#include <cstdint>

typedef void (*EptCallback)(int event, int stream, int slot, int index);

struct EptDirection { int32_t dtmfMode, codec, payload, dtmfKind, dtmfPayload, reserved[148]; };
struct EptSdes      { int32_t length, second; char text[256]; };
struct EptSrtp      { int32_t enable; char key[128]; };
struct EptAddress   { int32_t family, length; uint8_t source[28], destination[28]; };   // sockaddr_in or sockaddr_in6

struct stream_parm {
    int32_t      codec;                 //    0
    int32_t      packetTime;            //    4 ms
    int32_t      vadMode, vadLevel;     //    8
    int32_t      plc;                   //   16
    int32_t      cng;                   //   20
    int32_t      jitter[4];             //   24 mode, minimum, maximum, nominal
    int32_t      ajc;                   //   40
    int32_t      agc[12];               //   44
    int32_t      egress;                //   92
    int32_t      reserved96;
    int32_t      toneRelay;             //  100
    int32_t      reserved104[142];
    int32_t      cnxMode;               //  672 0 both ways, 1 send only, 2 receive only, 3 inactive
    int32_t      rtcpInterval;          //  676
    int32_t      rtcpXr[8];             //  680
    uint32_t     ssrc[2];               //  712
    uint32_t     sequence[2];           //  720
    EptDirection direction[2];          //  728 sending, 1340 receiving
    int32_t      reserved1952[2];
    int32_t      redundancy;            // 1960
    int32_t      redundancyWords[4];    // 1964
    int32_t      redundancyOn;          // 1980
    EptSdes      sdes[8];               // 1984
    EptSrtp      srtp[2];               // 4096 sending, 4228 receiving
    int32_t      rtpSocket, rtcpSocket; // 4360
    EptAddress   rtpAddress;            // 4368
    EptAddress   rtcpAddress;           // 4432
};
static_assert(sizeof(stream_parm) == 4496 && offsetof(stream_parm, cnxMode) == 672 && offsetof(stream_parm, direction) == 728
              && offsetof(stream_parm, sdes) == 1984 && offsetof(stream_parm, rtpSocket) == 4360);

struct EptTone {                        // request 0b
    int32_t stop;                       // 1 with tone id 0, else 0
    int32_t level[2];                   // -10, -13
    int32_t direction;                  // 0 toward the user, 1 toward the network
    int32_t duration;                   // ms; -1 until stopped
};
struct EptToneProfile {                 // request 12
    int32_t frequencies;                // 0 to 4
    struct { int32_t hertz, level; } frequency[4];
    int32_t elements;                   // 1 to 8
    struct { int32_t on, next, mask, duration; } element[8];
};
struct DeviceName   { char name[32]; int32_t* id; };                      // codec and port look-up
struct BoardRequest { char name[28]; void* data; int32_t length; };       // "/dev/bsc"
struct BoardRecord  { char port[32]; char codec[32]; uint32_t inputBits, outputBits; uint8_t reserved[2152]; };
static_assert(sizeof(BoardRecord) == 2224);
