#include "TaskActionThread.h"
#include "messages.h"
#include "trace.h"

namespace NS_TA {

bool CTaskActionThread::PostAction(CTaskAction* action)
{
    if (!action || action->IsSync())
        return false;
    std::lock_guard lock(m_posting);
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
    std::lock_guard lock(m_posting);
    m_stopped = true;
}

int CTaskActionThread::TryThreadMessage(msgObject& msg)
{
    if (msg.id == TM_IDLE)
        return msg.ReplyMessage(50);
    auto* action = reinterpret_cast<CTaskAction*>(msg.lParam);
    if (msg.id != TM_TASK_ACTION || !action)
        return 0;
    app_log(MODULE_TASKS, 6, "TaskAction: TryThreadMessage taskaction is %p\n", static_cast<void*>(action));
    if (m_stopped || action->IsCancelled()) {
        action->SetTaskActionErrorType(TA_NOT_RUN);
    } else {
        app_log(MODULE_TASKS, 6, "TaskAction: Exec.\n");
        action->Exec();
    }
    action->SendResult();
    action->Release();
    --m_actions;
    return 1;
}

}
