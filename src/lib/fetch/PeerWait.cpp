#include "PeerWait.h"
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include "fetch.h"

static const size_t kMinRate = 1000;   // bytes a second

// Readable while transfers are cancelled.
static const int g_cancelAll = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);

void dl_break_transfers(bool broken)
{
    eventfd_t count = 1;
    if (broken)
        eventfd_write(g_cancelAll, count);
    else
        eventfd_read(g_cancelAll, &count);
}

static thread_local int g_cancelThread = -1;

void CancelWhenReadable(int file) { g_cancelThread = file; }

int WaitForSocket(int socket, short events, PeerClock::time_point end)
{
    pollfd waiting[] = {{socket, events, 0}, {g_cancelAll, POLLIN, 0}, {g_cancelThread, POLLIN, 0}};
    for (;;) {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - PeerClock::now()).count();
        const int ready = poll(waiting, 3, int(std::max<long>(left, 0)));
        if (ready > 0)
            return waiting[1].revents || waiting[2].revents ? 0 : ready;
        if (ready == 0 || errno != EINTR)
            return ready;
    }
}

bool CRateCheck::IsTooSlow(PeerClock::duration waited)
{
    m_waited += waited;
    if (m_waited < m_period)
        return false;
    const bool tooSlow =
        m_bytes < kMinRate * size_t(std::chrono::duration_cast<std::chrono::seconds>(m_waited).count());
    Restart();
    return tooSlow;
}
