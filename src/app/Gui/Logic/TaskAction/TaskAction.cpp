#include "TaskAction.h"
#include <algorithm>
#include <deque>
#include "TaskActionThreadManager.h"
#include "etlBase.h"
#include "messages.h"
#include "trace.h"

namespace NS_TA {

// The queue of results for one receiver, shared by all its actions. It also tells them when the receiver is destroyed.
class Delivery {
public:
    explicit Delivery(CTaskActionCallbackBase* receiver) : m_receiver(receiver) {}
    CTaskActionCallbackBase* Receiver();
    void Queue(CTaskAction* action);
    bool Unqueue(CTaskAction* action);          // the caller takes over its reference
    void End();

private:
    std::mutex m_mutex;
    CTaskActionCallbackBase* m_receiver;
    std::deque<CTaskAction*> m_queued;          // each with a reference
};

chObject::~chObject()
{
    ETL_TraceHelper::etlErrorMessage(m_nReferCount == 0, __FILE__, __LINE__, "m_nReferCount == 0");
}

int chObject::AddRef() { return ++m_nReferCount; }

int chObject::Release()
{
    const bool created = m_created;
    const int count = --m_nReferCount;          // from here on another thread may delete the object
    if (count != 0 || !created) {
        app_log(MODULE_TASKS, 6, "chObject, try to release %p, refer count is %d\n", static_cast<void*>(this), count);
        return count;
    }
    app_log(MODULE_TASKS, 6, "chObject, delete object %p\n", static_cast<void*>(this));
    delete this;
    return 0;
}

CTaskActionCallbackBase* Delivery::Receiver()
{
    std::lock_guard lock(m_mutex);
    return m_receiver;
}

// Posts the message under the lock, so that a receiver that is being destroyed can withdraw it.
void Delivery::Queue(CTaskAction* action)
{
    std::lock_guard lock(m_mutex);
    chThreadLocal* thread = m_receiver ? m_receiver->m_thread.load() : nullptr;
    if (!thread || !thread->GetTaskId())        // the thread has ended
        return;
    app_log(MODULE_TASKS, 6, "TaskAction: Send message to calling thread.\n");
    action->AddRef();
    m_queued.push_back(action);
    thread->SendProxyMessage(TM_TASK_ACTION, 0, reinterpret_cast<intptr_t>(action), m_receiver);
}

bool Delivery::Unqueue(CTaskAction* action)
{
    std::lock_guard lock(m_mutex);
    const auto queued = std::find(m_queued.begin(), m_queued.end(), action);
    if (queued == m_queued.end())
        return false;
    m_queued.erase(queued);
    return true;
}

// Releases the references after the unlock, since an action's destructor may do anything.
void Delivery::End()
{
    std::deque<CTaskAction*> queued;
    {
        std::lock_guard lock(m_mutex);
        m_receiver = nullptr;
        queued.swap(m_queued);
    }
    for (CTaskAction* action : queued)
        action->Release();
}

CTaskActionCallbackBase* CTaskAction::GetCallback() const
{
    std::lock_guard lock(m_deliveryMutex);
    return m_delivery ? m_delivery->Receiver() : nullptr;
}

void CTaskAction::SetCallback(CTaskActionCallbackBase* callback)
{
    int cancelled = 0;
    {
        std::lock_guard lock(m_deliveryMutex);
        while (!callback && m_delivery && m_delivery->Unqueue(this))
            ++cancelled;
        m_delivery = callback ? callback->m_delivery : nullptr;
    }
    while (cancelled-- > 0)
        Release();
}

void CTaskAction::Cancel()
{
    m_cancelled = true;
    SetCallback(nullptr);
    if (IsRead())                               // uploads are not aborted
        CTaskActionThreadManager::AbortIfRunning(this);
}

void CTaskAction::SendResult()
{
    std::lock_guard lock(m_deliveryMutex);
    if (!m_delivery)
        return;
    app_log(MODULE_TASKS, 6, "TaskAction: Send message to call back base.\n");
    m_delivery->Queue(this);
}

CTaskActionCallbackBase::CTaskActionCallbackBase() : m_delivery(std::make_shared<Delivery>(this))
{
    CTaskActionThreadManager::GetInstance();
    m_thread = uCSystemShareHelpergetGlobalObject()->GetLocalThreadByTaskID(etlGetCurrentTaskId());
}

// The runtime withdraws the queued messages; their references are released here.
CTaskActionCallbackBase::~CTaskActionCallbackBase() { m_delivery->End(); }

void CTaskActionCallbackBase::SendMessageToCallingThread(CTaskAction* action) { m_delivery->Queue(action); }

// The callback may delete the receiver, so nothing here uses it afterwards.
int CTaskActionCallbackBase::TryThreadMessage(msgObject& msg)
{
    auto* action = reinterpret_cast<CTaskAction*>(msg.lParam);
    if (msg.id != TM_TASK_ACTION || !action)
        return 0;
    if (!m_delivery->Unqueue(action))
        return 1;                               // cancelled
    app_log(MODULE_TASKS, 6, "TaskAction: Begin to Call back!\n");
    OnTaskActionCallback(action);
    action->Release();
    return 1;
}

}
