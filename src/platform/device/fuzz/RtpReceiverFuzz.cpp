#include "standin/RtpReceiver.h"

// The first byte chooses the codec, the rest is one packet from the network.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    if (size == 0)
        return 0;
    static CRtpReceiver receiver([](StreamEvent, int index) {
        if (index < 0 || index > 127)
            __builtin_trap();
    });
    static const int kCodecs[] = {0, 1, 13, 46};
    stream_parm parm = {};
    parm.direction[1].dtmfMode = 2;
    parm.direction[1].dtmfPayload = 101;
    parm.direction[1].payload = size > 2 ? data[2] & 0x7F : 0;
    receiver.Accept(data + 1, size - 1, parm, FindSoundCodec(kCodecs[data[0] % 4]));
    receiver.Sound().Take();
    return 0;
}
