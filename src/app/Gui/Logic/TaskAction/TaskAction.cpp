#include "TaskAction.h"
#include <algorithm>
#include <mutex>
#include "TaskActionThreadManager.h"
#include "etlBase.h"
#include "messages.h"
#include "trace.h"

namespace NS_TA {

constexpr int kLogModule = 58;

// Guards which receiver an action names, so that a worker never sends to one that is being destroyed.
static std::recursive_mutex& ReceiversLock()
{
    static auto* lock = new std::recursive_mutex;       // receivers may be static objects
    return *lock;
}

chObject::~chObject() { ETL_TraceHelper::etlErrorMessage(m_nReferCount == 0, __FILE__, __LINE__, "m_nReferCount == 0"); }

int chObject::AddRef() { return ++m_nReferCount; }

int chObject::Release()
{
    const bool created = m_bCreated;
    const int count = --m_nReferCount;          // from here on the object may be gone
    if (count != 0 || !created) {
        app_log(kLogModule, 7, "chObject, try to release 0x%p, refer count is %d\n", static_cast<void*>(this), count);
        return count;
    }
    app_log(kLogModule, 7, "chObject, delete object 0x%p\n", static_cast<void*>(this));
    delete this;
    return 0;
}

CTaskAction::~CTaskAction() { SetCallback(nullptr); }

CTaskActionCallbackBase* CTaskAction::GetCallback() const
{
    std::lock_guard lock(ReceiversLock());
    return m_pCallback;
}

void CTaskAction::SetCallback(CTaskActionCallbackBase* callback)
{
    std::lock_guard lock(ReceiversLock());
    if (m_pCallback)
        m_pCallback->m_vActions.erase(this);
    m_pCallback = callback;
    if (m_pCallback)
        m_pCallback->m_vActions.insert(this);
}

bool CTaskAction::SendResult()
{
    std::lock_guard lock(ReceiversLock());
    if (!m_pCallback)
        return false;
    app_log(kLogModule, 6, "TaskAction: Send message to call back base.\n");
    m_pCallback->SendMessageToCallingThread(this);
    return true;
}

CTaskActionCallbackBase::CTaskActionCallbackBase()
{
    CTaskActionThreadManager::GetInstance();
    m_pThread = uCSystemShareHelpergetGlobalObject()->GetLocalThreadByTaskID(etlGetCurrentTaskId());
}

// The runtime withdraws the queued results; their references are released here.
CTaskActionCallbackBase::~CTaskActionCallbackBase()
{
    std::vector<CTaskAction*> queued;
    {
        std::lock_guard lock(ReceiversLock());
        for (CTaskAction* action : m_vActions)
            action->m_pCallback = nullptr;
        queued.swap(m_vQueued);
    }
    for (CTaskAction* action : queued)
        action->Release();
}

void CTaskActionCallbackBase::SendMessageToCallingThread(CTaskAction* action)
{
    std::lock_guard lock(ReceiversLock());
    if (!m_pThread)
        return;
    app_log(kLogModule, 6, "TaskAction: Send message to calling thread.\n");
    action->AddRef();
    m_vQueued.push_back(action);
    m_pThread->SendProxyMessage(TM_TASK_ACTION, 0, reinterpret_cast<intptr_t>(action), this);
}

// The receiver may be gone when its callback returns.
int CTaskActionCallbackBase::TryThreadMessage(msgObject& msg)
{
    auto* action = reinterpret_cast<CTaskAction*>(msg.lParam);
    if (msg.id != TM_TASK_ACTION || !action)
        return 0;
    {
        std::lock_guard lock(ReceiversLock());
        const auto queued = std::find(m_vQueued.begin(), m_vQueued.end(), action);
        if (queued == m_vQueued.end())
            return 0;
        m_vQueued.erase(queued);
    }
    app_log(kLogModule, 6, "TaskAction: Begin to Call back!\n");
    OnTaskActionCallback(action);
    action->Release();
    return 1;
}

}
