/*
 * Keeps stream numbers in the order they were pushed, the latest on top and at most six. On an
 * empty stack Peek, Pop and ReplaceTop log the failure and return -1, and ReplaceTop stores
 * nothing. Push accepts duplicates, and Remove takes out every copy.
 */
#include "StreamStack.h"
#include <algorithm>
#include "EngineLog.h"

namespace {
constexpr size_t kDepth = 6;

int refuse(size_t depth)
{
    engineLog(LOG_ICCU, 4, "bad stack_ptr %zu\n", depth);
    return -1;
}
}

bool CStreamStack::Contains(int id) const
{
    return std::find(m_vIds.begin(), m_vIds.end(), id) != m_vIds.end();
}

void CStreamStack::Remove(int id)
{
    m_vIds.erase(std::remove(m_vIds.begin(), m_vIds.end(), id), m_vIds.end());
}

bool CStreamStack::Push(int id)
{
    if (m_vIds.size() == kDepth) {
        refuse(kDepth);
        return false;
    }
    m_vIds.push_back(id);
    return true;
}

int CStreamStack::Peek() const
{
    return m_vIds.empty() ? refuse(0) : m_vIds.back();
}

int CStreamStack::Pop()
{
    const int top = Peek();
    if (!m_vIds.empty())
        m_vIds.pop_back();
    return top;
}

int CStreamStack::ReplaceTop(int id)
{
    const int top = Peek();
    if (!m_vIds.empty())
        m_vIds.back() = id;
    return top;
}
