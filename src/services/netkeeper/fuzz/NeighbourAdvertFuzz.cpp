/*
 * Traps if fewer than 24 bytes pass as an advertisement of the loopback address.
 */
#include "Addresses/Icmpv6.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    if (IsAdvertisementOf(in6addr_loopback, data, size) && size < 24)
        __builtin_trap();
    return 0;
}
