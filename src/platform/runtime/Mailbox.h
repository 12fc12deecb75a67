// A thread's queue: messages, proxy messages and timers in the order in which they come due.
#pragma once
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include "etlMessage.h"

namespace ETL_MsgQueueHelper {

using Clock = std::chrono::steady_clock;

// Where the answer to a sent message goes. A message that is dropped is answered with 0.
class Reply {
public:
    virtual ~Reply() = default;
    virtual void Answer(int value) = 0;
};

class Inlet;

class Mailbox : public chMsgQueue, public std::enable_shared_from_this<Mailbox> {
public:
    using Handler = int (chMsgProcesser::*)(msgObject&);
    using Call = std::function<int(msgObject&)>;

    ~Mailbox() override;

    // Closed at first and once its thread has ended: nothing can be posted then.
    void Open();
    void Close();
    void DropWaiting();

    // Queues the message behind those that other processes have sent before.
    bool Post(msgObject&& msg, std::shared_ptr<Reply> reply = nullptr);
    void PostProxy(msgObject&& msg, chMsgProcesser* receiver, Handler handler);

    // Timers are identified by their id; for a chThreadTimer this is its address.
    void SetTimer(uintptr_t id, long long ms, intptr_t lParam = 0, chMsgProcesser* target = nullptr,
                  Call call = nullptr);
    bool KillTimer(uintptr_t id, bool threadTimer);
    bool HasTimer(uintptr_t id);

    void Forget(chMsgProcesser* receiver);
    static void MarkAddressed(chMsgProcesser* receiver) { receiver->m_addressed.store(true); }

    // Handles the next due message or timer on its thread. Waits for one until `until`; false if none came.
    bool HandleNext(chThreadLocal& thread, Clock::time_point until);
    static int Dispatch(chThreadLocal& thread, msgObject& msg);

    // The wParam of a TM_QUIT that the thread has handled since the last call. On the thread itself.
    std::optional<uintptr_t> TakeQuit() { return std::exchange(m_quit, std::nullopt); }

    void SetInlet(std::shared_ptr<Inlet> inlet);        // receives the messages of other processes
    bool Receive(msgObject&& msg, std::shared_ptr<Reply> reply);        // a message from the inlet
    int GetFd();
    msgObject* read_message() override;

    // ---- Not called in this phone

    bool IsOpen();
    void Remove(msgObject* msg);

private:
    struct Item {
        msgObject msg;
        Clock::time_point due;
        chMsgProcesser* receiver = nullptr;
        Handler handler = nullptr;
    };
    struct Timer {
        uintptr_t id;
        Clock::time_point due;
        Clock::duration interval;
        intptr_t lParam;
        chMsgProcesser* target;
        std::shared_ptr<Call> call;             // empty: a message to the thread
    };
    using Items = std::list<Item>;

    void ReadInlet();
    void Append(Items& item, std::unique_lock<std::mutex>& lock);
    void WakeUp(Inlet* inlet);
    void Sleep(std::unique_lock<std::mutex>& lock, Clock::time_point until);
    void Take(Items::iterator item, Items& taken);
    std::optional<Clock::time_point> NextDue() const;
    std::list<Timer>::iterator FirstTimer();
    std::list<Timer>::iterator FindTimer(uintptr_t id, bool threadTimer);
    void Changed();
    void SetFd();
    static void Drop(Items& items);
    static void Handle(chThreadLocal& thread, Item& item);
    void Expire(chThreadLocal& thread, std::unique_lock<std::mutex>& lock);

    std::mutex m_mutex;
    std::condition_variable m_changed;
    Items m_items;
    std::list<Timer> m_timers;
    std::optional<Items::iterator> m_cursor;    // the last item that read_message returned
    std::optional<uintptr_t> m_quit;
    bool m_open = false;
    std::atomic<bool> m_waiting{false};
    std::shared_ptr<Inlet> m_inlet;             // null until another process writes to the thread
    int m_fd = -1;                              // timerfd, readable while something is due
    long long m_armed = 0;
};

}
