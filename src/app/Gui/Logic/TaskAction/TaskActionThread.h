// A worker: runs its actions one after the other, in the order in which they came.
#pragma once
#include <mutex>
#include "TaskAction.h"

namespace NS_TA {

class CTaskActionThread : public chThreadLocal {
public:
    explicit CTaskActionThread(const char* name);
    ~CTaskActionThread() override;

    bool PostAction(CTaskAction* action);       // false for a synchronous one and when the worker does not run
    bool IsIdle() const { return m_actions == 0; }      // a hint for the choice of a worker

    // From now on it takes no more actions, and queued ones come back without having run.
    void Stop();

    void AbortIfRunning(const CTaskAction* action); // if it runs here: its transfers time out at once

    int TryThreadMessage(msgObject& msg) override;

    // ---- Not called in this phone, where a newer search ends the older one at once

    // Returns the newest of the queued contact searches; the others come back without having run. For any other
    // message, or if none is queued, the result is that message itself.
    virtual msgObject* FilterContactSearchMsg(msgObject& msg);

private:
    void Run(CTaskAction& action);
    void CompleteAction(CTaskAction* action);
    void SetRunning(const CTaskAction* action);
    void SpinForNextAction() const;             // waits a moment for the next action

    std::atomic<int> m_actions{0};              // that run or wait
    std::atomic<bool> m_stopped{false};
    std::mutex m_postMutex;                     // no action comes behind the message that ends the thread
    std::mutex m_abortMutex;
    const CTaskAction* m_running = nullptr;     // under m_abortMutex, as the next
    bool m_isAborted = false;
    const int m_abortEvent;                     // eventfd: readable once the running action is aborted
};

}
