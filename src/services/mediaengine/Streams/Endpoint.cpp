/*
 * Opens the DSP endpoint and runs a thread that reads its events and calls the callback an event
 * carries. Open starts the thread after EPT_INIT has succeeded, and Close joins it before m_device
 * is reset, as the thread reads that member without a lock. Callbacks run on this thread, so Close
 * must not be called from one: it would wait for itself.
 */
#include "Endpoint.h"
#include <fcntl.h>
#include <sys/prctl.h>
#include <cstdio>
#include <system_error>
#include <vector>
#include "ept.h"
#include "kdev.h"

namespace {
constexpr size_t kEventBytes = 100040;
// As an unsigned value this is far above 4, so RunCallback drops a buffer that the read left
// unfilled.
constexpr uintptr_t kNoEvent = -1;

template <class Function>
Function* CallbackAt(uintptr_t address)
{
    return reinterpret_cast<Function*>(address);
}

// An event consists of its kind, the callback and the callback's arguments. Data of the event follows in the same
// buffer; the driver leaves the pointer to it empty.
void RunCallback(uintptr_t* event)
{
    // The addresses handed out point into the buffer that the next read overwrites, so a callback
    // has to copy what it wants to keep.
    uintptr_t* const payload = event + 1;
    if (event[0] > 4 || !payload[0])
        return;
    if (event[0] == 0)
        return CallbackAt<void(int, int, int, int)>(payload[0])(payload[1], payload[2], payload[3], payload[4]);
    if (event[0] == 1) {
        if (payload[7] > 0)
            payload[6] = DeviceWord(payload + 8);
        return CallbackAt<void(void*)>(payload[0])(payload + 1);
    }
    payload[2] = DeviceWord(payload + 5);
    CallbackAt<void(uintptr_t, void*, uintptr_t)>(payload[0])(payload[3], payload + 1, payload[4]);
}
}

bool CEndpoint::Open()
{
    if (m_events.joinable())
        return true;
    m_device = g_kdev.open("/dev/ept0", O_RDWR);
    if (m_device < 0 || !Request(EPT_INIT, 0, 0, 0))
        return false;
    try {
        m_events = std::thread(&CEndpoint::ept_event_thread, this);
    } catch (const std::system_error&) {
        return false;
    }
    return true;
}

bool CEndpoint::Close()
{
    if (m_device < 0)
        return true;
    const bool ended = Request(EPT_CLOSE, 0);   // ends the event thread: its read fails
    if (!ended)
        perror("Failed to synchronize with msg thread exit");
    // After a successful EPT_CLOSE the thread is joined while the device is still open, so it does
    // not read from a closed descriptor.
    if (ended && m_events.joinable())
        m_events.join();
    g_kdev.close(m_device);
    if (m_events.joinable())
        m_events.join();
    m_device = -1;
    return ended;
}

void CEndpoint::ept_event_thread() const
{
    prctl(PR_SET_NAME, "eptMsg");
    std::vector<uintptr_t> event(kEventBytes / sizeof(uintptr_t));
    for (;;) {
        event[0] = kNoEvent;
        if (DeviceRequest(m_device, EPT_READ_EVENT, DeviceWord(event.data())) < 0)
            return;
        RunCallback(event.data());
    }
}
