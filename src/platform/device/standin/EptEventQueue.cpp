#include "EptEventQueue.h"

#include <algorithm>

static constexpr size_t kMostWaiting = 256;     // beyond it nobody reads them

void CEptEventQueue::SetCallback(EptCallback callback)
{
    std::lock_guard lock(m_vMutex);
    m_pCallback = callback;
}

void CEptEventQueue::Post(int event, int stream, int index)
{
    std::lock_guard lock(m_vMutex);
    if (m_vEvents.size() == kMostWaiting)
        m_vEvents.pop_front();
    m_vEvents.push_back({event, stream, index});
    m_vChanged.notify_one();
}

bool CEptEventQueue::Wait(uintptr_t* record)
{
    std::unique_lock lock(m_vMutex);
    m_vChanged.wait(lock, [this] { return m_bClosed || !m_vEvents.empty(); });
    if (m_bClosed)
        return false;
    const auto [event, stream, index] = m_vEvents.front();
    m_vEvents.pop_front();
    const uintptr_t words[] = {0, reinterpret_cast<uintptr_t>(m_pCallback), static_cast<uintptr_t>(event),
                               static_cast<uintptr_t>(stream), 0, static_cast<uintptr_t>(index)};
    std::copy(std::begin(words), std::end(words), record);
    return true;
}

void CEptEventQueue::Open()
{
    std::lock_guard lock(m_vMutex);
    m_bClosed = false;
}

void CEptEventQueue::Close()
{
    std::lock_guard lock(m_vMutex);
    m_bClosed = true;
    m_vEvents.clear();
    m_vChanged.notify_all();
}
