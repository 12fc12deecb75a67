// How long one waits for a peer.
#pragma once
#include <chrono>
#include <cstddef>

using PeerClock = std::chrono::steady_clock;

// This thread's transfers are broken off while this file is readable; -1: none.
void CancelWhenReadable(int file);

// Waits until the socket is ready for one of poll's events. As poll; 0 also when transfers are broken off.
int WaitForSocket(int socket, short events, PeerClock::time_point end);

// A peer that is never silent for long can still keep one for ever. Tells when too little has come for the time that
// was spent waiting; what the caller does between his reads does not count.
class CRateCheck {
public:
    explicit CRateCheck(int timeoutSeconds = 1) : m_period(std::chrono::seconds(3 * timeoutSeconds)) {}

    void Restart()
    {
        m_bytes = 0;
        m_waited = {};
    }
    void Count(size_t bytes) { m_bytes += bytes; }
    bool IsTooSlow(PeerClock::duration waited);

private:
    PeerClock::duration m_period, m_waited{};
    size_t m_bytes = 0;
};
