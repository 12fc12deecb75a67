/*
 * Traps if ParseSCAStatus turns arbitrary bytes into an index below 1 or an overlong name or URI.
 */
#include <cstddef>
#include <cstdint>
#include "SCAStatusManager.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    for (const SCA_Info& info : ParseSCAStatus(std::string(reinterpret_cast<const char*>(data), size)))
        if (info.index < 1 || info.displayName.size() > 99 || info.uri.size() > 199)
            __builtin_trap();
    return 0;
}
