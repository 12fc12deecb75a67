/*
 * Traps unless ReadArpFrame accepts exactly the inputs of at least 28 bytes, and unless a claimed
 * address stands at byte 14.
 */
#include <cstring>
#include "Addresses/ArpLink.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const uint8_t mac[6] = {2, 0, 0, 0, 0, 5};
    const auto frame = ReadArpFrame(data, size);
    if (frame.has_value() != (size >= 28))
        __builtin_trap();
    if (frame && frame->IsClaimOf(0x0500090a, mac) && memcmp(data + 14, "\x0a\x09\x00\x05", 4) != 0)
        __builtin_trap();
    return 0;
}
