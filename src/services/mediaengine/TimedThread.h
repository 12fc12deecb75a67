// A thread that runs the tasks of other threads one at a time, and its own tick function when that is due.
// Data that only these functions use needs no lock.
#pragma once
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

class CTimedThread {
public:
    using Clock = std::chrono::steady_clock;
    static constexpr Clock::time_point kNever = Clock::time_point::max();

    explicit CTimedThread(std::function<void()> tick);          // std::system_error when there is no thread left
    ~CTimedThread();                            // ends and joins it
    CTimedThread(const CTimedThread&) = delete;

    int Call(const std::function<int()>& task); // runs it on the thread; its result
    void SetDue(Clock::time_point due);         // on the thread only: when the next tick is
    pthread_t Handle() { return m_thread.native_handle(); }

private:
    void Run();

    const std::function<void()> m_tick;
    std::mutex m_callers;
    std::mutex m_mutex;
    std::condition_variable m_wake, m_done;
    const std::function<int()>* m_task = nullptr;
    int m_result = 0;
    bool m_ending = false;
    Clock::time_point m_due = kNever;
    std::thread m_thread;
};
