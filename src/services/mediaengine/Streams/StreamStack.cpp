/*
 * Keeps stream ids in a vector of at most six whose end is the top; Peek, Pop and ReplaceTop on an
 * empty stack log the depth and return -1.
 */
#include "StreamStack.h"
#include <algorithm>
#include "EngineLog.h"

namespace {
constexpr size_t kDepth = 6;

int Refuse(size_t depth)
{
    EngineLog(LOG_ICCU, 4, "bad stack_ptr %zu\n", depth);
    return -1;
}
}

bool CStreamStack::Contains(int id) const
{
    return std::find(m_ids.begin(), m_ids.end(), id) != m_ids.end();
}

void CStreamStack::Remove(int id)
{
    m_ids.erase(std::remove(m_ids.begin(), m_ids.end(), id), m_ids.end());
}

bool CStreamStack::Push(int id)
{
    if (m_ids.size() == kDepth) {
        Refuse(kDepth);
        return false;
    }
    // Duplicates are not checked, so a caller that wants an id once has to Remove it first.
    m_ids.push_back(id);
    return true;
}

int CStreamStack::Peek() const
{
    return m_ids.empty() ? Refuse(0) : m_ids.back();
}

int CStreamStack::Pop()
{
    const int top = Peek();
    if (!m_ids.empty())
        m_ids.pop_back();
    return top;
}

int CStreamStack::ReplaceTop(int id)
{
    const int top = Peek();
    if (!m_ids.empty())
        m_ids.back() = id;
    return top;
}
