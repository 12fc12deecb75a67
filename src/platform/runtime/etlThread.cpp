#include <cerrno>
#include <condition_variable>
#include <mutex>
#include <pthread.h>
#include <random>
#include <unistd.h>
#include "Mailbox.h"
#include "ThreadLifecycle.h"
#include "ThreadTable.h"
#include "Wire.h"
#include "messages.h"

namespace ETL_MsgQueueHelper {
namespace {

constexpr int kReplyMs = 10000;
constexpr size_t kShownName = 15;               // the kernel's limit for thread names, which top, gdb and /proc show

unsigned NewTaskId()
{
    static std::mutex mutex;
    static std::random_device random;
    std::lock_guard lock(mutex);
    return std::uniform_int_distribution<unsigned>(1, 0x7FFFFFFF)(random);
}

// The sender's side of a message to a thread of its own process.
class LocalReply : public Reply {
public:
    void Answer(int value) override
    {
        std::lock_guard lock(m_mutex);
        m_value = value;
        m_isDone = true;
        m_done.notify_all();
    }
    int Wait(int milliseconds)
    {
        std::unique_lock lock(m_mutex);
        m_done.wait_for(lock, std::chrono::milliseconds(milliseconds), [this] { return m_isDone; });
        return m_value;
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_done;
    int m_value = 0;
    bool m_isDone = false;
};

}

int chMsgProcesser::TryThreadMessage(msgObject&) { return 0; }

chMsgProcesser::~chMsgProcesser()
{
    if (m_addressed)
        ThreadTable::Get().Forget(this);
}

bool chThreadBase::PostThreadMsg(uint32_t id, uintptr_t wParam, intptr_t lParam)
{
    return PostThreadMsgEx(id, wParam, lParam, 0, nullptr);
}

bool chThreadBase::PostThreadMsgEx(uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data)
{
    if (m_mailbox)
        return m_mailbox->Post(msgObject(id, wParam, lParam, size, data));
    return msgPostMsgToThreadEx(m_taskId, id, wParam, lParam, size, data) != 0;
}

chMsgQueue* chThreadBase::getMsgQueue() { return m_mailbox.get(); }
unsigned chThreadBase::GetTaskId() const { return m_taskId; }

void FreeMessage(msgObject* msg)
{
    if (OwnThread() && msg)
        static_cast<Mailbox*>(OwnThread()->getMsgQueue())->Remove(msg);
}

chThreadLocal::chThreadLocal(const char* name, int (*callback)(msgObject&))
    : m_name(name ? name : ""), m_callback(callback)
{
    m_mailbox = std::make_shared<Mailbox>();
    ThreadTable::Get().TrackMailbox(m_mailbox);
}
chThreadLocal::~chThreadLocal() = default;

int chThreadLocal::TryThreadMessage(msgObject& msg)
{
    if (m_callback)
        return m_callback(msg);
    return msg.id == TM_QUIT ? 1 : 0;
}
int chThreadLocal::AfterThreadLaunched() { return 0; }
int chThreadLocal::BeforeThreadShutdown() { return 0; }
int chThreadLocal::DefaultProcessMessage(msgObject&) { return 0; }

// Sleeps while there is no message.
int chThreadLocal::Run()
{
    m_mailbox->TakeQuit();
    for (;;) {
        m_mailbox->HandleNext(*this, Clock::time_point::max());
        if (const auto quit = m_mailbox->TakeQuit()) {
            m_mailbox->DropWaiting();
            return static_cast<int>(*quit);
        }
    }
}

bool chThreadLocal::ProcessOne(int waitMs)
{
    return m_mailbox->HandleNext(*this, Clock::now() + std::chrono::milliseconds(waitMs));
}

int chThreadLocal::GetQueueFd() { return m_mailbox->GetFd(); }
bool chThreadLocal::IsCalledByThisThread() { return OwnThread() == this; }

bool chThreadLocal::SendProxyMessage(uint32_t id, uintptr_t wParam, intptr_t lParam, chMsgProcesser* receiver,
                                     int (chMsgProcesser::*handler)(msgObject&))
{
    m_mailbox->PostProxy(msgObject(id, wParam, lParam), receiver, handler);
    return true;
}

bool chThreadRemote::CreateRemoteThread(const char* name)
{
    m_taskId = msgGetThreadByName(name);
    return m_taskId != 0;
}
void chThreadRemote::DestroyRemoteThread() { m_taskId = 0; }

bool chProcessLocal::CreateLocalThread(chThreadLocal* thread)
{
    if (!thread || OwnThread() || thread->m_taskId)
        return false;
    const unsigned taskId = NewTaskId();
    thread->m_mailbox->Open();
    ThreadTable::Get().Add(taskId, thread, thread->m_mailbox);
    if (!Wire::Announce(taskId, thread->m_name, thread->m_mailbox)) {
        Wire::Withdraw(taskId, thread->m_name);
        ThreadTable::Get().Remove(taskId);
        return false;
    }
    thread->m_taskId = taskId;
    OwnThread() = thread;
    if (gettid() != getpid())                   // the first thread's name is that of the process
        pthread_setname_np(pthread_self(), thread->m_name.substr(0, kShownName).c_str());
    return true;
}

void chProcessLocal::DestroyLocalThread(chThreadLocal* thread)
{
    if (!thread || OwnThread() != thread)
        return;
    const unsigned taskId = thread->m_taskId.exchange(0);
    OwnThread() = nullptr;
    Wire::Withdraw(taskId, thread->m_name);
    thread->m_mailbox->Close();
    ThreadTable::Get().Remove(taskId);
}

bool chProcessLocal::LaunchLocalThread(chThreadLocal* thread)
{
    return thread && !thread->m_taskId && StartThread(thread, false);
}

bool chProcessLocal::ShutdownLocalThread(chThreadLocal* thread) { return EndThread(thread); }
chThreadLocal* chProcessLocal::GetLocalThreadByTaskID(unsigned taskId) { return ThreadTable::Get().Find(taskId); }

chThreadTimer::chThreadTimer(int, int) {}
chThreadTimer::~chThreadTimer() { KillTimer(); }

bool chThreadTimer::Arm(long long ms, void* data, chMsgProcesser* target, std::function<int(msgObject&)> call)
{
    KillTimer();
    if (ms < 1 || !OwnThread())
        return false;
    m_mailbox = static_cast<Mailbox*>(OwnThread()->getMsgQueue())->shared_from_this();
    m_mailbox->SetTimer(reinterpret_cast<uintptr_t>(this), ms, reinterpret_cast<intptr_t>(data), target,
                        std::move(call));
    return true;
}

void chThreadTimer::KillTimer()
{
    if (m_mailbox)
        m_mailbox->KillTimer(reinterpret_cast<uintptr_t>(this), false);
    m_mailbox.reset();
}

bool chThreadTimer::IsTimerRuning() { return m_mailbox && m_mailbox->HasTimer(reinterpret_cast<uintptr_t>(this)); }

}

using namespace ETL_MsgQueueHelper;

chProcessLocal* uCSystemShareHelpergetGlobalObject()
{
    static chProcessLocal process;
    return &process;
}

unsigned etlGetCurrentTaskId() { return OwnThread() ? OwnThread()->GetTaskId() : 0; }

unsigned msgGetThreadByName(const char* name)
{
    for (const unsigned taskId : Wire::Find(name))
        if (ThreadTable::Get().Find(taskId) || Wire::IsAlive(taskId))
            return taskId;
    return 0;
}

int msgPostMsgToThread(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam)
{
    return msgPostMsgToThreadEx(thread, id, wParam, lParam, 0, nullptr);
}

int msgPostMsgToThreadEx(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data)
{
    if (!thread)
        return 0;
    if (const auto mailbox = ThreadTable::Get().FindMailbox(thread))
        return mailbox->Post(msgObject(id, wParam, lParam, size, data));
    return Wire::Post(thread, id, wParam, lParam, size, data);
}

int msgSendMsgToThread(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam)
{
    return msgSendMsgToThreadTimeoutEx(thread, id, wParam, lParam, 0, nullptr, kReplyMs);
}

int msgSendMsgToThreadTimeoutEx(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam, int size,
                                const void* data, int milliseconds)
{
    if (!thread)
        return 0;
    if (milliseconds < 0)
        milliseconds = kReplyMs;
    if (thread == etlGetCurrentTaskId()) {
        msgObject msg(id, wParam, lParam, size, data);
        return Mailbox::Dispatch(*OwnThread(), msg);
    }
    if (const auto mailbox = ThreadTable::Get().FindMailbox(thread)) {
        const auto reply = std::make_shared<LocalReply>();
        return mailbox->Post(msgObject(id, wParam, lParam, size, data), reply) ? reply->Wait(milliseconds) : 0;
    }
    return Wire::Send(thread, id, wParam, lParam, size, data, milliseconds);
}

int msgBroadpostThreadMsg(uint32_t id, uintptr_t wParam, intptr_t lParam)
{
    return msgBroadpostThreadMsgEx(id, wParam, lParam, 0, nullptr);
}

int msgBroadpostThreadMsgEx(uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data)
{
    const std::vector<unsigned> own = ThreadTable::Get().Ids();
    const auto until = Wire::SendDeadline();    // one deadline for all threads together
    int posted = 0;
    for (const unsigned thread : own)
        posted |= msgPostMsgToThreadEx(thread, id, wParam, lParam, size, data);
    for (const unsigned thread : Wire::FindOtherThreads(own))
        posted |= Wire::Post(thread, id, wParam, lParam, size, data, until);
    return posted;
}

int msgRegistWorkThread(const char* name, int (*callback)(msgObject&))
{
    auto thread = std::make_unique<chThreadLocal>(name, callback);
    if (!uCSystemShareHelpergetGlobalObject()->CreateLocalThread(thread.get()))
        return 0;
    thread.release();                           // msgUnregistWorkThread deletes it
    return 1;
}

void msgUnregistWorkThread()
{
    chThreadLocal* thread = OwnThread();
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(thread);
    delete thread;
}

int msgDefaultThreadRun() { return OwnThread() ? OwnThread()->Run() : 0; }

chThreadLocal* msgLaunchCallbackWorkThread(const char* name, int (*callback)(msgObject&), int)
{
    auto thread = std::make_unique<chThreadLocal>(name, callback);
    return StartThread(thread.get(), true) ? thread.release() : nullptr;
}

int chCreateThread(void* (*body)(void*), void* argument)
{
    pthread_t handle;
    if (pthread_create(&handle, nullptr, body, argument) != 0)
        return 0;
    pthread_detach(handle);
    return 1;
}

int timerSetThreadTimer(uintptr_t id, int ms)
{
    if (!OwnThread())
        return 0;
    static_cast<Mailbox*>(OwnThread()->getMsgQueue())->SetTimer(id, ms);
    return 1;
}

int timerKillThreadTimer(uintptr_t id)
{
    return OwnThread() && static_cast<Mailbox*>(OwnThread()->getMsgQueue())->KillTimer(id, true);
}
