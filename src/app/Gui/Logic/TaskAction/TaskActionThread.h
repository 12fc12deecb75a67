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

    // From now on it takes no action, and those that wait come back unrun.
    void Stop();

    void AbortIfRunning(const CTaskAction* action); // if it runs here: its transfers time out at once

    int TryThreadMessage(msgObject& msg) override;

    // ---- Not called in this phone, where a newer search ends the older one at once

    // Of the contact searches that wait only the newest stays, and is the result; the others come back unrun. For any
    // other message, or when none waits, the result is that message itself.
    virtual msgObject* FilterContactSearchMsg(msgObject& msg);

private:
    void Run(CTaskAction& action);
    void CompleteAction(CTaskAction* action);
    void SetRunning(const CTaskAction* action);
    void SpinForNextAction() const;             // for a moment, in which the next action may come

    std::atomic<int> m_actions{0};              // that run or wait
    std::atomic<bool> m_stopped{false};
    std::mutex m_postMutex;                     // no action comes behind the message that ends the thread
    std::mutex m_abortMutex;
    const CTaskAction* m_running = nullptr;     // under m_abortMutex, as the next
    bool m_isAborted = false;
    const int m_abortEvent;                     // eventfd: readable once the running action is broken off
};

}
