// Tuning registers of the echo cancellers. The driver reads and writes them in groups; callers name any range.
#pragma once
#include <cstdint>
#include "Streams/Endpoint.h"

class CEchoRegisters {
public:
    explicit CEchoRegisters(const CEndpoint& endpoint) : m_endpoint(endpoint) {}

    // 0 or a negative errno value. A group that begins before `start` is skipped.
    int Set(int device, const int32_t* data, int count, int start) const;

    // ---- Not called in this phone

    int Query(int device, int32_t* data, int count, int start) const;

private:
    struct Block;
    template <class Visit>
    int ForEachGroup(int device, int count, int start, Visit visit) const;

    const CEndpoint& m_endpoint;
};
