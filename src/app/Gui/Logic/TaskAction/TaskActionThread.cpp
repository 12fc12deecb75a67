#include "TaskActionThread.h"
#include "messages.h"
#include "trace.h"

namespace NS_TA {

constexpr int kLogModule = 58;

bool CTaskActionThread::PostAction(CTaskAction* action)
{
    if (!action || action->IsSync())
        return false;
    std::lock_guard lock(m_vPosting);
    const bool wasIdle = m_bIdle.exchange(false);
    action->AddRef();
    if (!m_bClosed && PostThreadMsg(TM_TASK_ACTION, 0, reinterpret_cast<intptr_t>(action)))
        return true;
    action->Release();
    m_bIdle = wasIdle;
    return false;
}

void CTaskActionThread::Stop() { m_bStopping = true; }

int CTaskActionThread::TryThreadMessage(msgObject& msg)
{
    if (msg.id == TM_IDLE)
        return msg.ReplyMessage(50);
    auto* action = reinterpret_cast<CTaskAction*>(msg.lParam);
    if (msg.id != TM_TASK_ACTION || !action)
        return 0;
    app_log(kLogModule, 6, "TaskAction: TryThreadMessage taskaction is 0x%p\n", static_cast<void*>(action));
    Run(action);
    m_bIdle = true;
    return 1;
}

void CTaskActionThread::Run(CTaskAction* action)
{
    if (!m_bStopping) {
        app_log(kLogModule, 6, "TaskAction: Exec.\n");
        action->Exec();
    }
    action->SendResult();
    action->Release();
}

// What came too late to be run still comes back.
int CTaskActionThread::BeforeThreadShutdown()
{
    std::lock_guard lock(m_vPosting);
    m_bClosed = true;
    Stop();
    while (msgObject* msg = getMsgQueue()->read_message()) {
        if (msg->id == TM_TASK_ACTION && msg->lParam)
            Run(reinterpret_cast<CTaskAction*>(msg->lParam));
        FreeMessage(msg);
    }
    return 0;
}

}
