#include <algorithm>
#include <cerrno>
#include <condition_variable>
#include <ctime>
#include <mutex>
#include <pthread.h>
#include <random>
#include <unistd.h>
#include <unordered_map>
#include "Mailbox.h"
#include "Wire.h"
#include "etlMessage.h"
#include "messages.h"

namespace ETL_MsgQueueHelper {
namespace {

constexpr int kReplyMs = 10000;
constexpr int kIdleMs = 1000;
constexpr size_t kShownName = 15;               // what the kernel keeps of a thread's name for top, gdb and /proc

thread_local chThreadLocal* t_thread = nullptr;

// A started thread. Whoever ends it joins it; one that ends by itself is detached.
struct Launch {
    chThreadLocal* thread;
    bool owned;                                 // by the runtime, which deletes the object
    pthread_t handle{};
    std::mutex mutex;
    std::condition_variable changed;
    bool running = false, failed = false, joined = false, ended = false;
};

// The threads of this process that can be found by task id.
class Threads {
public:
    static Threads& Get()
    {
        static auto* threads = new Threads;     // never destroyed: static objects may still post
        return *threads;
    }

    void Add(unsigned taskId, chThreadLocal* thread, std::shared_ptr<Mailbox> mailbox)
    {
        std::lock_guard lock(m_mutex);
        m_threads[taskId] = {thread, std::move(mailbox)};
    }
    void Remove(unsigned taskId)
    {
        std::lock_guard lock(m_mutex);
        m_threads.erase(taskId);
    }
    chThreadLocal* Find(unsigned taskId)
    {
        std::lock_guard lock(m_mutex);
        const auto found = m_threads.find(taskId);
        return found == m_threads.end() ? nullptr : found->second.thread;
    }
    std::shared_ptr<Mailbox> FindMailbox(unsigned taskId)
    {
        std::lock_guard lock(m_mutex);
        const auto found = m_threads.find(taskId);
        return found == m_threads.end() ? nullptr : found->second.mailbox;
    }
    std::vector<unsigned> Ids()
    {
        std::lock_guard lock(m_mutex);
        std::vector<unsigned> ids;
        for (const auto& thread : m_threads)
            ids.push_back(thread.first);
        return ids;
    }

    // A queue may hold messages before its thread runs.
    void Knows(const std::shared_ptr<Mailbox>& mailbox)
    {
        std::lock_guard lock(m_mutex);
        m_mailboxes.erase(std::remove_if(m_mailboxes.begin(), m_mailboxes.end(),
                                         [](const auto& each) { return each.expired(); }),
                          m_mailboxes.end());
        m_mailboxes.push_back(mailbox);
    }
    void Forget(chMsgProcesser* receiver)
    {
        std::vector<std::weak_ptr<Mailbox>> mailboxes;
        {
            std::lock_guard lock(m_mutex);
            mailboxes = m_mailboxes;
        }
        for (const auto& each : mailboxes)
            if (const auto mailbox = each.lock())
                mailbox->Forget(receiver);
    }

    std::shared_ptr<Launch> FindLaunch(const chThreadLocal* thread)
    {
        std::lock_guard lock(m_mutex);
        for (const auto& launch : m_launches)
            if (launch->thread == thread)
                return launch;
        return nullptr;
    }
    void Launched(std::shared_ptr<Launch> launch)
    {
        std::lock_guard lock(m_mutex);
        m_launches.push_back(std::move(launch));
    }
    void Ended(const std::shared_ptr<Launch>& launch)
    {
        std::lock_guard lock(m_mutex);
        m_launches.erase(std::remove(m_launches.begin(), m_launches.end(), launch), m_launches.end());
    }

private:
    struct Entry {
        chThreadLocal* thread;
        std::shared_ptr<Mailbox> mailbox;
    };
    std::mutex m_mutex;
    std::unordered_map<unsigned, Entry> m_threads;
    std::vector<std::weak_ptr<Mailbox>> m_mailboxes;
    std::vector<std::shared_ptr<Launch>> m_launches;
};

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

// Posts TM_QUIT and waits for the end; false when the time was up.
bool EndThread(const std::shared_ptr<Launch>& launch, const timespec* until)
{
    pthread_t handle;
    {
        std::lock_guard lock(launch->mutex);
        if (launch->ended || launch->joined)
            return launch->ended;
        launch->joined = true;
        handle = launch->handle;
        launch->thread->PostThreadMsg(TM_QUIT, 0, 0);
    }
    if (!until)
        return pthread_join(handle, nullptr) == 0;
    if (pthread_timedjoin_np(handle, nullptr, until) == 0)
        return true;
    pthread_detach(handle);
    return false;
}

// One step of exit() for each launch, the latest first, so that a thread ends before the static objects that existed
// when it was started.
std::vector<std::weak_ptr<Launch>>& LaunchesToEnd()
{
    static auto* launches = new std::vector<std::weak_ptr<Launch>>;
    return *launches;
}
std::mutex g_launchesMutex;

void EndLatestLaunch()
{
    std::shared_ptr<Launch> launch;
    {
        std::lock_guard lock(g_launchesMutex);
        launch = LaunchesToEnd().back().lock();
        LaunchesToEnd().pop_back();
    }
    if (!launch || pthread_equal(launch->handle, pthread_self()))
        return;
    timespec until{};
    clock_gettime(CLOCK_REALTIME, &until);
    until.tv_sec += 2;
    EndThread(launch, &until);
}

// TM_INIT is the first message, so it is queued before anyone can find the thread.
void* Body(void* given)
{
    const std::unique_ptr<std::shared_ptr<Launch>> holder(static_cast<std::shared_ptr<Launch>*>(given));
    const std::shared_ptr<Launch>& launch = *holder;
    chThreadLocal* thread = launch->thread;
    static_cast<Mailbox*>(thread->getMsgQueue())->Open();
    thread->PostThreadMsg(TM_INIT, 0, 0);
    const bool running = uCSystemShareHelpergetGlobalObject()->CreateLocalThread(thread);
    if (running)
        Threads::Get().Launched(launch);
    {
        std::lock_guard lock(launch->mutex);
        (running ? launch->running : launch->failed) = true;
        launch->changed.notify_all();
    }
    if (!running)
        return nullptr;

    thread->AfterThreadLaunched();
    thread->Run();
    thread->BeforeThreadShutdown();
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(thread);
    Threads::Get().Ended(launch);

    std::lock_guard lock(launch->mutex);
    if (launch->owned)
        delete thread;
    launch->ended = true;
    if (!launch->joined)
        pthread_detach(pthread_self());
    return nullptr;
}

bool Start(chThreadLocal* thread, bool owned)
{
    std::shared_ptr<Launch> launch(new Launch);         // freed with its thread, though the step at exit knows of it
    launch->thread = thread;
    launch->owned = owned;
    std::unique_lock lock(launch->mutex);
    auto holder = std::make_unique<std::shared_ptr<Launch>>(launch);
    if (pthread_create(&launch->handle, nullptr, Body, holder.get()) != 0)
        return false;
    holder.release();                           // the thread's now
    launch->changed.wait(lock, [&] { return launch->running || launch->failed; });
    if (launch->failed) {
        launch->joined = true;
        lock.unlock();
        pthread_join(launch->handle, nullptr);
        return false;
    }
    std::lock_guard exitLock(g_launchesMutex);
    LaunchesToEnd().push_back(launch);
    atexit(EndLatestLaunch);
    return true;
}

}

int chMsgProcesser::TryThreadMessage(msgObject&) { return 0; }

chMsgProcesser::~chMsgProcesser()
{
    if (m_addressed)
        Threads::Get().Forget(this);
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
    if (t_thread && msg)
        static_cast<Mailbox*>(t_thread->getMsgQueue())->Remove(msg);
}

chThreadLocal::chThreadLocal(const char* name, int (*callback)(msgObject&))
    : m_name(name ? name : ""), m_callback(callback)
{
    m_mailbox = std::make_shared<Mailbox>();
    Threads::Get().Knows(m_mailbox);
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

int chThreadLocal::Run()
{
    m_mailbox->TakeQuit();
    for (int quietMs = kIdleMs;;) {
        if (!m_mailbox->HandleNext(*this, Clock::now() + std::chrono::milliseconds(quietMs))) {
            msgObject idle(TM_IDLE, 0, 0);
            Mailbox::Dispatch(*this, idle);
            quietMs = idle.lResult > 0 ? idle.lResult : kIdleMs;
        }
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
bool chThreadLocal::IsCalledByThisThread() { return t_thread == this; }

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
    if (!thread || t_thread || thread->m_taskId)
        return false;
    const unsigned taskId = NewTaskId();
    thread->m_mailbox->Open();
    Threads::Get().Add(taskId, thread, thread->m_mailbox);
    if (!Wire::Announce(taskId, thread->m_name, thread->m_mailbox)) {
        Wire::Withdraw(taskId, thread->m_name);
        Threads::Get().Remove(taskId);
        return false;
    }
    thread->m_taskId = taskId;
    t_thread = thread;
    if (gettid() != getpid())                   // the first thread's name is that of the process
        pthread_setname_np(pthread_self(), thread->m_name.substr(0, kShownName).c_str());
    return true;
}

void chProcessLocal::DestroyLocalThread(chThreadLocal* thread)
{
    if (!thread || t_thread != thread)
        return;
    const unsigned taskId = thread->m_taskId.exchange(0);
    t_thread = nullptr;
    Wire::Withdraw(taskId, thread->m_name);
    thread->m_mailbox->Close();
    Threads::Get().Remove(taskId);
}

bool chProcessLocal::LaunchLocalThread(chThreadLocal* thread)
{
    return thread && !thread->m_taskId && Start(thread, false);
}

bool chProcessLocal::ShutdownLocalThread(chThreadLocal* thread)
{
    const auto launch = thread ? Threads::Get().FindLaunch(thread) : nullptr;
    if (!launch)
        return false;
    if (t_thread == thread)
        return thread->PostThreadMsg(TM_QUIT, 0, 0);
    return EndThread(launch, nullptr);
}

chThreadLocal* chProcessLocal::GetLocalThreadByTaskID(unsigned taskId) { return Threads::Get().Find(taskId); }

chThreadTimer::chThreadTimer(int, int) {}
chThreadTimer::~chThreadTimer() { KillTimer(); }

bool chThreadTimer::Arm(long long ms, void* data, chMsgProcesser* target, std::function<int(msgObject&)> call)
{
    KillTimer();
    if (ms < 1 || !t_thread)
        return false;
    m_mailbox = static_cast<Mailbox*>(t_thread->getMsgQueue())->shared_from_this();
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

unsigned etlGetCurrentTaskId() { return t_thread ? t_thread->GetTaskId() : 0; }

unsigned msgGetThreadByName(const char* name)
{
    for (const unsigned taskId : Wire::Find(name))
        if (Threads::Get().Find(taskId) || Wire::IsAlive(taskId))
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
    if (const auto mailbox = Threads::Get().FindMailbox(thread))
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
        return Mailbox::Dispatch(*t_thread, msg);
    }
    if (const auto mailbox = Threads::Get().FindMailbox(thread)) {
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
    const std::vector<unsigned> own = Threads::Get().Ids();
    const auto until = Wire::Patience();        // for all of them together
    int posted = 0;
    for (const unsigned thread : own)
        posted |= msgPostMsgToThreadEx(thread, id, wParam, lParam, size, data);
    for (const unsigned thread : Wire::Others(own))
        posted |= Wire::Post(thread, id, wParam, lParam, size, data, until);
    return posted;
}

int msgRegistWorkThread(const char* name, int (*callback)(msgObject&))
{
    auto thread = std::make_unique<chThreadLocal>(name, callback);
    if (!uCSystemShareHelpergetGlobalObject()->CreateLocalThread(thread.get()))
        return 0;
    thread.release();                           // until msgUnregistWorkThread
    return 1;
}

void msgUnregistWorkThread()
{
    chThreadLocal* thread = t_thread;
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(thread);
    delete thread;
}

int msgDefaultThreadRun() { return t_thread ? t_thread->Run() : 0; }

chThreadLocal* msgLaunchCallbackWorkThread(const char* name, int (*callback)(msgObject&), int)
{
    auto thread = std::make_unique<chThreadLocal>(name, callback);
    return Start(thread.get(), true) ? thread.release() : nullptr;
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
    if (!t_thread)
        return 0;
    static_cast<Mailbox*>(t_thread->getMsgQueue())->SetTimer(id, ms);
    return 1;
}

int timerKillThreadTimer(uintptr_t id)
{
    return t_thread && static_cast<Mailbox*>(t_thread->getMsgQueue())->KillTimer(id, true);
}
