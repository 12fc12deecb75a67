#include "ThreadLifecycle.h"
#include <algorithm>
#include <condition_variable>
#include <ctime>
#include <mutex>
#include <pthread.h>
#include "ThreadTable.h"
#include "messages.h"

namespace ETL_MsgQueueHelper {
namespace {

// A started thread. End() joins it; if it ends by itself, it is detached.
struct Launch {
    enum State { STARTING, FAILED, RUNNING, JOINED, ENDED };

    chThreadLocal* thread;
    bool owned;
    pthread_t handle{};
    std::mutex mutex;
    std::condition_variable changed;
    State state = STARTING;
};

// exit() ends the threads in `toEnd` one by one, the latest first, so that each ends before the static objects that
// existed when it was started. Never destroyed, since exit() may need them until its end.
struct Launches {
    std::mutex mutex;
    std::vector<std::shared_ptr<Launch>> running;
    std::vector<std::weak_ptr<Launch>> toEnd;
};
Launches& All()
{
    static auto* launches = new Launches;
    return *launches;
}

// Posts TM_QUIT and waits for the end; false when the time was up.
bool End(const std::shared_ptr<Launch>& launch, const timespec* until)
{
    pthread_t handle;
    {
        std::lock_guard lock(launch->mutex);
        if (launch->state != Launch::RUNNING)
            return launch->state == Launch::ENDED;
        launch->state = Launch::JOINED;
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

void EndNewestThread()
{
    std::shared_ptr<Launch> launch;
    {
        std::lock_guard lock(All().mutex);
        launch = All().toEnd.back().lock();
        All().toEnd.pop_back();
    }
    if (!launch || pthread_equal(launch->handle, pthread_self()))
        return;
    timespec until{};
    clock_gettime(CLOCK_REALTIME, &until);
    until.tv_sec += 2;
    End(launch, &until);
}

// TM_INIT is the first message, so it is queued before anyone can find the thread.
bool Begin(const std::shared_ptr<Launch>& launch)
{
    static_cast<Mailbox*>(launch->thread->getMsgQueue())->Open();
    launch->thread->PostThreadMsg(TM_INIT, 0, 0);
    const bool isRunning = uCSystemShareHelpergetGlobalObject()->CreateLocalThread(launch->thread);
    if (isRunning) {
        std::lock_guard lock(All().mutex);
        All().running.push_back(launch);
    }
    std::lock_guard lock(launch->mutex);
    launch->state = isRunning ? Launch::RUNNING : Launch::FAILED;
    launch->changed.notify_all();
    return isRunning;
}

void* ThreadMain(void* given)
{
    const std::unique_ptr<std::shared_ptr<Launch>> holder(static_cast<std::shared_ptr<Launch>*>(given));
    const std::shared_ptr<Launch>& launch = *holder;
    if (!Begin(launch))
        return nullptr;
    chThreadLocal* thread = launch->thread;
    thread->AfterThreadLaunched();
    thread->Run();
    thread->BeforeThreadShutdown();
    uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(thread);
    {
        std::lock_guard lock(All().mutex);
        auto& running = All().running;
        running.erase(std::remove(running.begin(), running.end(), launch), running.end());
    }
    std::lock_guard lock(launch->mutex);
    if (launch->owned)
        delete thread;
    if (launch->state != Launch::JOINED)
        pthread_detach(pthread_self());
    launch->state = Launch::ENDED;
    return nullptr;
}

}

bool StartThread(chThreadLocal* thread, bool owned)
{
    std::shared_ptr<Launch> launch(new Launch);         // freed with its thread; `toEnd` has a weak pointer
    launch->thread = thread;
    launch->owned = owned;
    std::unique_lock lock(launch->mutex);
    auto holder = std::make_unique<std::shared_ptr<Launch>>(launch);
    if (pthread_create(&launch->handle, nullptr, ThreadMain, holder.get()) != 0)
        return false;
    holder.release();                           // now owned by the thread
    launch->changed.wait(lock, [&] { return launch->state != Launch::STARTING; });
    if (launch->state == Launch::FAILED) {
        lock.unlock();
        pthread_join(launch->handle, nullptr);
        return false;
    }
    std::lock_guard exitLock(All().mutex);
    All().toEnd.push_back(launch);
    atexit(EndNewestThread);
    return true;
}

// A thread that ends itself runs on until it handles this TM_QUIT.
bool EndThread(const chThreadLocal* thread)
{
    std::shared_ptr<Launch> launch;
    {
        std::lock_guard lock(All().mutex);
        const auto& running = All().running;
        const auto found = std::find_if(running.begin(), running.end(),
                                        [=](const auto& each) { return each->thread == thread; });
        if (found == running.end())
            return false;
        launch = *found;
    }
    return OwnThread() == thread ? launch->thread->PostThreadMsg(TM_QUIT, 0, 0) : End(launch, nullptr);
}

}
