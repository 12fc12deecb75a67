// Waiting for a peer: timeout, cancellation, lowest rate.
#pragma once
#include <chrono>
#include <cstddef>

using PeerClock = std::chrono::steady_clock;

// Cancels this thread's transfers while this file is readable; -1: none.
void CancelWhenReadable(int file);

// Waits until the socket is ready for one of poll's events. Returns like poll; 0 also if cancelled.
int WaitForSocket(int socket, short events, PeerClock::time_point end);

// Detects a peer that sends just enough to avoid timeouts, but would take for ever: too few bytes for the time spent
// waiting. The time that the caller spends between his reads does not count.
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
