// A worker: runs its actions one after the other, in the order in which they came.
#pragma once
#include <mutex>
#include "TaskAction.h"

namespace NS_TA {

class CTaskActionThread : public chThreadLocal {
public:
    explicit CTaskActionThread(const char* name) : chThreadLocal(name) {}

    bool PostAction(CTaskAction* action);       // false for a synchronous one and when the worker does not run
    bool IsIdle() const { return m_bIdle; }     // a hint for the choice of a worker

    // Those that wait come back unrun; no new ones are taken.
    void Stop();

    int TryThreadMessage(msgObject& msg) override;
    int BeforeThreadShutdown() override;

private:
    void Run(CTaskAction* action);

    std::atomic<bool> m_bIdle{true};
    std::atomic<bool> m_bStopping{false};
    std::mutex m_vPosting;
    bool m_bClosed = false;                     // under m_vPosting
};

}
