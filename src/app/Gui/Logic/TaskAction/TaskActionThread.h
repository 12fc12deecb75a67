// A worker: runs its actions one after the other, in the order in which they came.
#pragma once
#include <mutex>
#include "TaskAction.h"

namespace NS_TA {

class CTaskActionThread : public chThreadLocal {
public:
    explicit CTaskActionThread(const char* name);
    ~CTaskActionThread() override;

    bool PostAction(CTaskAction* action);       // false: synchronous action, or the worker does not run
    bool IsIdle() const { return m_actions == 0; }      // a hint for the choice of a worker

    // From now on the worker accepts no more actions, and returns queued ones without running them.
    void Stop();

    void AbortIfRunning(const CTaskAction* action); // if running here: its transfers time out at once

    int TryThreadMessage(msgObject& msg) override;

    // ---- Not called in this phone, where a newer search ends the older one at once

    // Returns the newest of the queued contact searches; the others end without running. If the message is no search,
    // or no other is queued, returns the message itself.
    virtual msgObject* FilterContactSearchMsg(msgObject& msg);

private:
    void Run(CTaskAction& action);
    void CompleteAction(CTaskAction* action);
    void SetRunning(const CTaskAction* action);
    void SpinForNextAction() const;             // waits a moment for the next action

    std::atomic<int> m_actions{0};              // running and queued ones
    std::atomic<bool> m_stopped{false};
    std::mutex m_postMutex;                     // no action may be queued after the thread's end message
    std::mutex m_abortMutex;
    const CTaskAction* m_running = nullptr;     // m_abortMutex protects this and the next
    bool m_isAborted = false;
    const int m_abortEvent;                     // eventfd: readable once the running action is aborted
};

}
