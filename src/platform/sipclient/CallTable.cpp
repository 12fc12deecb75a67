#include "CallTable.h"

#include <algorithm>

Call CCallTable::Enter(int id, int line, const Party& farEnd, CallState state)
{
    std::lock_guard lock(m_mutex);
    return m_calls[id] = {id, line, farEnd, state, ++m_count};
}

// Skips ids that the phone has chosen for its own calls.
Call CCallTable::EnterNew(int line, const Party& farEnd, CallState state)
{
    std::unique_lock lock(m_mutex);
    while (m_calls.count(m_nextId))
        ++m_nextId;
    const int id = m_nextId++;
    return m_calls[id] = {id, line, farEnd, state, ++m_count};
}

std::optional<Call> CCallTable::Find(int id) const
{
    std::lock_guard lock(m_mutex);
    const auto call = m_calls.find(id);
    return call == m_calls.end() ? std::nullopt : std::optional(call->second);
}

std::optional<Call> CCallTable::Newest() const
{
    std::lock_guard lock(m_mutex);
    const auto newest = std::max_element(m_calls.begin(), m_calls.end(), [](const auto& a, const auto& b) {
        return a.second.count < b.second.count;
    });
    return newest == m_calls.end() ? std::nullopt : std::optional(newest->second);
}

bool CCallTable::Talk(int id)
{
    std::lock_guard lock(m_mutex);
    const auto call = m_calls.find(id);
    if (call == m_calls.end() || call->second.state == CallState::TALKING)
        return false;
    call->second.state = CallState::TALKING;
    return true;
}

bool CCallTable::Drop(int id)
{
    std::lock_guard lock(m_mutex);
    return m_calls.erase(id) > 0;
}
