#include "TaskActionThread.h"
#include <chrono>
#include <sys/eventfd.h>
#include <thread>
#include <unistd.h>
#include <utility>
#include "PeerWait.h"
#include "messages.h"
#include "trace.h"

namespace NS_TA {

CTaskActionThread::CTaskActionThread(const char* name)
    : chThreadLocal(name), m_abortEvent(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK))
{
}

CTaskActionThread::~CTaskActionThread() { close(m_abortEvent); }

bool CTaskActionThread::PostAction(CTaskAction* action)
{
    if (!action || action->IsSync())
        return false;
    std::lock_guard lock(m_postMutex);
    if (m_stopped)
        return false;
    ++m_actions;
    action->AddRef();
    if (PostThreadMsg(TM_TASK_ACTION, 0, reinterpret_cast<intptr_t>(action)))
        return true;
    action->Release();
    --m_actions;
    return false;
}

void CTaskActionThread::Stop()
{
    std::lock_guard lock(m_postMutex);
    m_stopped = true;
}

void CTaskActionThread::AbortIfRunning(const CTaskAction* action)
{
    std::lock_guard lock(m_abortMutex);
    if (m_running == action && !std::exchange(m_isAborted, true))
        eventfd_write(m_abortEvent, 1);
}

void CTaskActionThread::SetRunning(const CTaskAction* action)
{
    std::lock_guard lock(m_abortMutex);
    m_running = action;
    eventfd_t count = 0;
    if (std::exchange(m_isAborted, false))
        eventfd_read(m_abortEvent, &count);
}

// Runs the action unless it was cancelled. From SetRunning on, cancelling it aborts its transfers.
void CTaskActionThread::Run(CTaskAction& action)
{
    SetRunning(&action);
    if (m_stopped || action.IsCancelled()) {
        action.SetTaskActionErrorType(TA_NOT_RUN);
    } else {
        app_log(MODULE_TASKS, 6, "TaskAction: Exec.\n");
        CancelWhenReadable(m_abortEvent);
        action.Exec();
    }
    SetRunning(nullptr);
}

int CTaskActionThread::TryThreadMessage(msgObject& msg)
{
    if (msg.id == TM_IDLE)
        return msg.ReplyMessage(50);
    auto* action = reinterpret_cast<CTaskAction*>(msg.lParam);
    if (msg.id != TM_TASK_ACTION || !action)
        return 0;
    app_log(MODULE_TASKS, 6, "TaskAction: TryThreadMessage taskaction is %p\n", static_cast<void*>(action));
    Run(*action);
    CompleteAction(action);
    SpinForNextAction();
    return 1;
}

void CTaskActionThread::CompleteAction(CTaskAction* action)
{
    action->SendResult();
    action->Release();
    --m_actions;
}

// Waits a moment for the next action, since small ones come in quick succession, and waking a sleeping worker takes
// longer than one of them.
void CTaskActionThread::SpinForNextAction() const
{
    using Clock = std::chrono::steady_clock;
    const auto until = Clock::now() + std::chrono::microseconds(20);
    while (IsIdle() && Clock::now() < until)
        std::this_thread::yield();
}

static CTaskAction* ContactSearchIn(const msgObject& msg)
{
    auto* action = msg.id == TM_TASK_ACTION ? reinterpret_cast<CTaskAction*>(msg.lParam) : nullptr;
    return action && action->GetRequestType() == TA_CONTACT_SEARCH ? action : nullptr;
}

msgObject* CTaskActionThread::FilterContactSearchMsg(msgObject& msg)
{
    msgObject* newest = &msg;
    if (!ContactSearchIn(msg))
        return newest;
    while (msgObject* waiting = getMsgQueue()->read_message()) {
        if (!ContactSearchIn(*waiting))
            continue;
        if (newest != &msg) {
            CTaskAction* old = ContactSearchIn(*newest);
            app_log(MODULE_TASKS, 6, "TaskAction, begin to remove message %p and taskaction is %p\n",
                    static_cast<void*>(newest), static_cast<void*>(old));
            old->SetTaskActionErrorType(TA_NOT_RUN);
            CompleteAction(old);
            FreeMessage(newest);
        }
        newest = waiting;
    }
    return newest;
}

}
