// A worker: runs its actions one after the other, in the order in which they came.
#pragma once
#include <mutex>
#include "TaskAction.h"

namespace NS_TA {

class CTaskActionThread : public chThreadLocal {
public:
    explicit CTaskActionThread(const char* name) : chThreadLocal(name) {}

    bool PostAction(CTaskAction* action);       // false for a synchronous one and when the worker does not run
    bool IsIdle() const { return m_actions == 0; }      // a hint for the choice of a worker

    // From now on it takes no action, and those that wait come back unrun.
    void Stop();

    int TryThreadMessage(msgObject& msg) override;

private:
    std::atomic<int> m_actions{0};              // that run or wait
    std::atomic<bool> m_stopped{false};
    std::mutex m_posting;                       // no action comes behind the message that ends the thread
};

}
