/*
 * Traps if an accepted reply has microseconds outside 0 to 999999; the fixed request lets an input
 * match its timestamp.
 */
#include "Time/NtpPacket.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static const NtpPacket request = MakeNtpRequest({1700000000, 5});
    const auto answer = ReadNtpReply(request, data, size);
    if (answer && (answer->tv_usec < 0 || answer->tv_usec > 999999))
        __builtin_trap();
    return 0;
}
