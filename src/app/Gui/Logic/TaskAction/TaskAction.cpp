#include "TaskAction.h"
#include <algorithm>
#include <mutex>
#include "TaskActionThreadManager.h"
#include "etlBase.h"
#include "messages.h"
#include "trace.h"

namespace NS_TA {

// Guards which receiver an action names and which results are on their way to it. No reference is released under it,
// since an action's end takes it too.
static std::mutex& ReceiversLock()
{
    static auto* lock = new std::mutex;         // receivers may be static objects
    return *lock;
}

chObject::~chObject()
{
    ETL_TraceHelper::etlErrorMessage(m_nReferCount == 0, __FILE__, __LINE__, "m_nReferCount == 0");
}

int chObject::AddRef() { return ++m_nReferCount; }

int chObject::Release()
{
    const bool created = m_created;
    const int count = --m_nReferCount;          // from here on the object may be gone
    if (count != 0 || !created) {
        app_log(MODULE_TASKS, 6, "chObject, try to release %p, refer count is %d\n", static_cast<void*>(this), count);
        return count;
    }
    app_log(MODULE_TASKS, 6, "chObject, delete object %p\n", static_cast<void*>(this));
    delete this;
    return 0;
}

CTaskAction::~CTaskAction()
{
    std::lock_guard lock(ReceiversLock());
    if (m_callback)
        m_callback->m_actions.erase(this);
}

CTaskActionCallbackBase* CTaskAction::GetCallback() const
{
    std::lock_guard lock(ReceiversLock());
    return m_callback;
}

void CTaskAction::SetCallback(CTaskActionCallbackBase* callback)
{
    int cancelled = 0;
    {
        std::lock_guard lock(ReceiversLock());
        if (m_callback == callback)
            return;
        if (m_callback)
            m_callback->m_actions.erase(this);
        while (!callback && m_callback->Unqueue(this))
            ++cancelled;
        m_callback = callback;
        if (callback)
            callback->m_actions.insert(this);
    }
    while (cancelled-- > 0)
        Release();
}

void CTaskAction::Cancel()
{
    m_cancelled = true;
    SetCallback(nullptr);
    if (IsRead())                               // what is being sent is sent
        CTaskActionThreadManager::BreakOff(this);
}

void CTaskAction::SendResult()
{
    std::lock_guard lock(ReceiversLock());
    if (!m_callback)
        return;
    app_log(MODULE_TASKS, 6, "TaskAction: Send message to call back base.\n");
    m_callback->Queue(this);
}

CTaskActionCallbackBase::CTaskActionCallbackBase()
{
    CTaskActionThreadManager::GetInstance();
    m_thread = uCSystemShareHelpergetGlobalObject()->GetLocalThreadByTaskID(etlGetCurrentTaskId());
}

// The runtime withdraws the queued messages; their references are released here.
CTaskActionCallbackBase::~CTaskActionCallbackBase()
{
    std::deque<CTaskAction*> queued;
    {
        std::lock_guard lock(ReceiversLock());
        for (CTaskAction* action : m_actions)
            action->m_callback = nullptr;
        queued.swap(m_queued);
    }
    for (CTaskAction* action : queued)
        action->Release();
}

void CTaskActionCallbackBase::SendMessageToCallingThread(CTaskAction* action)
{
    std::lock_guard lock(ReceiversLock());
    Queue(action);
}

void CTaskActionCallbackBase::Queue(CTaskAction* action)
{
    chThreadLocal* thread = m_thread;
    if (!thread || !thread->GetTaskId())        // has ended
        return;
    app_log(MODULE_TASKS, 6, "TaskAction: Send message to calling thread.\n");
    action->AddRef();
    m_queued.push_back(action);
    thread->SendProxyMessage(TM_TASK_ACTION, 0, reinterpret_cast<intptr_t>(action), this);
}

bool CTaskActionCallbackBase::Unqueue(CTaskAction* action)
{
    const auto queued = std::find(m_queued.begin(), m_queued.end(), action);
    if (queued == m_queued.end())
        return false;
    m_queued.erase(queued);
    return true;
}

// The receiver may be gone when its callback returns.
int CTaskActionCallbackBase::TryThreadMessage(msgObject& msg)
{
    auto* action = reinterpret_cast<CTaskAction*>(msg.lParam);
    if (msg.id != TM_TASK_ACTION || !action)
        return 0;
    {
        std::lock_guard lock(ReceiversLock());
        if (!Unqueue(action))
            return 1;                           // cancelled
    }
    app_log(MODULE_TASKS, 6, "TaskAction: Begin to Call back!\n");
    OnTaskActionCallback(action);
    action->Release();
    return 1;
}

}
