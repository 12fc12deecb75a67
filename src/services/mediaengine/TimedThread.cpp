#include "TimedThread.h"

CTimedThread::CTimedThread(std::function<void()> tick) : m_vTick(std::move(tick)), m_vThread(&CTimedThread::Run, this)
{
}

CTimedThread::~CTimedThread()
{
    {
        std::lock_guard<std::mutex> guard(m_vMutex);
        m_vEnding = true;
    }
    m_vWake.notify_one();
    m_vThread.join();
}

int CTimedThread::Call(const std::function<int()>& task)
{
    if (std::this_thread::get_id() == m_vThread.get_id())
        return task();
    std::lock_guard<std::mutex> oneCaller(m_vCallers);
    std::unique_lock<std::mutex> lock(m_vMutex);
    m_vTask = &task;
    m_vWake.notify_one();
    m_vDone.wait(lock, [&] { return !m_vTask; });
    return m_vResult;
}

void CTimedThread::SetDue(Clock::time_point due) { m_vDue = due; }

void CTimedThread::Run()
{
    std::unique_lock<std::mutex> lock(m_vMutex);
    while (!m_vEnding) {
        if (m_vTask) {
            lock.unlock();
            const int result = (*m_vTask)();
            lock.lock();
            m_vResult = result;
            m_vTask = nullptr;
            m_vDone.notify_one();
        } else if (m_vDue == kNever) {
            m_vWake.wait(lock);
        } else if (Clock::now() < m_vDue) {
            m_vWake.wait_until(lock, m_vDue);
        } else {
            lock.unlock();
            m_vTick();
            lock.lock();
        }
    }
}
