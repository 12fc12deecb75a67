/*
 * Passes stream events from the threads that post them to the one that waits, with all state under
 * one mutex. Post never waits for a reader; Wait sleeps until there is an event or the queue is
 * closed. Close discards what is queued and makes Wait return false until Open is called. Open
 * clears nothing, so events posted in between are still delivered.
 */
#include "EptEventQueue.h"

#include <algorithm>

static constexpr size_t kMaxQueuedEvents = 256; // if there are more, nobody reads them

void CEptEventQueue::SetCallback(EptCallback callback)
{
    std::lock_guard lock(m_mutex);
    m_callback = callback;
}

void CEptEventQueue::Post(int event, int stream, int index)
{
    std::lock_guard lock(m_mutex);
    // Drops the oldest event, so the newest ones survive.
    if (m_events.size() == kMaxQueuedEvents)
        m_events.pop_front();
    m_events.push_back({event, stream, index});
    m_changed.notify_one();
}

bool CEptEventQueue::Wait(uintptr_t* record)
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return m_closed || !m_events.empty(); });
    if (m_closed)
        return false;
    const auto [event, stream, index] = m_events.front();
    m_events.pop_front();
    // The callback is the one set at the time of reading, not of posting. The record must have
    // room for six words.
    const uintptr_t words[] = {0, reinterpret_cast<uintptr_t>(m_callback), static_cast<uintptr_t>(event),
                               static_cast<uintptr_t>(stream), 0, static_cast<uintptr_t>(index)};
    std::copy(std::begin(words), std::end(words), record);
    return true;
}

void CEptEventQueue::Open()
{
    std::lock_guard lock(m_mutex);
    m_closed = false;
}

void CEptEventQueue::Close()
{
    std::lock_guard lock(m_mutex);
    m_closed = true;
    m_events.clear();
    // Wakes every waiting thread, as each has to see m_closed and return.
    m_changed.notify_all();
}
