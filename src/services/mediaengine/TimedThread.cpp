#include "TimedThread.h"

CTimedThread::CTimedThread(std::function<void()> tick) : m_tick(std::move(tick)), m_thread(&CTimedThread::Run, this)
{
}

CTimedThread::~CTimedThread()
{
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        m_ending = true;
    }
    m_wake.notify_one();
    m_thread.join();
}

int CTimedThread::Call(const std::function<int()>& task)
{
    if (std::this_thread::get_id() == m_thread.get_id())
        return task();
    std::lock_guard<std::mutex> oneCaller(m_callers);
    std::unique_lock<std::mutex> lock(m_mutex);
    m_task = &task;
    m_wake.notify_one();
    m_done.wait(lock, [&] { return !m_task; });
    return m_result;
}

void CTimedThread::SetDue(Clock::time_point due) { m_due = due; }

void CTimedThread::Run()
{
    std::unique_lock<std::mutex> lock(m_mutex);
    while (!m_ending) {
        if (m_task) {
            lock.unlock();
            const int result = (*m_task)();
            lock.lock();
            m_result = result;
            m_task = nullptr;
            m_done.notify_one();
        } else if (m_due == kNever) {
            m_wake.wait(lock);
        } else if (Clock::now() < m_due) {
            m_wake.wait_until(lock, m_due);
        } else {
            lock.unlock();
            m_tick();
            lock.lock();
        }
    }
}
