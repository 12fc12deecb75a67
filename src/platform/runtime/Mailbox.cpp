/*
 * Keeps a thread's messages and timers under one mutex and hands them to the thread one at a time.
 * Posting threads put a finished list node into the queue through Append, while the owning thread
 * loops in HandleNext, which sleeps until something is due, takes it out and runs its handler
 * without the lock. m_waiting tells the others whether the thread sleeps and has to be woken,
 * either through the inlet or through the condition variable. Once GetFd has made a timer
 * descriptor, SetFd keeps it in step with the queue, so a poll loop can wait for the mailbox too.
 */
#include "Mailbox.h"
#include <algorithm>
#include <sys/timerfd.h>
#include <unistd.h>
#include "Inlet.h"
#include "messages.h"

namespace ETL_MsgQueueHelper {

msgObject::msgObject(uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data)
    : id(id), wParam(wParam), lParam(lParam)
{
    if (size > 0 && data)
        m_data.assign(static_cast<const char*>(data), static_cast<const char*>(data) + size);
}

void* msgObject::GetExtraData() { return m_data.empty() ? nullptr : m_data.data(); }
int msgObject::GetExtraSize() { return static_cast<int>(m_data.size()); }

// The first answer wins: it is kept in lResult for Dispatch and passed on to m_reply. A later call
// returns 0 and changes nothing, so dropping a message that was already answered does not answer
// it twice.
int msgObject::ReplyMessage(int value)
{
    if (m_replied)
        return 0;
    m_replied = true;
    lResult = value;
    if (m_reply)
        m_reply->Answer(value);
    return 1;
}

Mailbox::~Mailbox()
{
    if (m_fd >= 0)
        close(m_fd);
}

void Mailbox::Open()
{
    std::lock_guard lock(m_mutex);
    m_open = true;
}

void Mailbox::Close()
{
    {
        std::lock_guard lock(m_mutex);
        m_open = false;
        m_timers.clear();
        m_inlet.reset();                        // the thread gets another inlet when it starts again
    }
    // Locks the mutex itself, so the block above has to end first. As m_open is already false,
    // nothing is queued behind the dropped messages.
    DropWaiting();
}

void Mailbox::DropWaiting()
{
    Items dropped;
    {
        std::lock_guard lock(m_mutex);
        dropped.swap(m_items);
        // The swap leaves the iterator valid but pointing into `dropped`, so it must not survive.
        m_cursor.reset();
        Changed();
    }
    // Answers run code of the sender's Reply, so they are given after the unlock.
    Drop(dropped);
}

bool Mailbox::IsOpen()
{
    std::lock_guard lock(m_mutex);
    return m_open;
}

void Mailbox::Drop(Items& items)
{
    for (Item& item : items)
        item.msg.ReplyMessage(0);
    items.clear();
}

// The caller makes the node before it takes the lock. The thread is woken after the unlock, otherwise it would have to
// wait for the lock. This message may end the thread, so `self` keeps the mailbox alive.
void Mailbox::Append(Items& item, std::unique_lock<std::mutex>& lock)
{
    const auto self = shared_from_this();
    // Stamped under the lock, so the queue stays sorted by due time and its front is the earliest
    // message.
    item.front().due = Clock::now();
    m_items.splice(m_items.end(), item);
    // With more than one message the descriptor is already set to fire at once.
    if (m_items.size() == 1)
        SetFd();
    // Copied under the lock, because SetInlet or Close may replace m_inlet after the unlock.
    const auto inlet = m_inlet;
    // The exchange lets just one of several posting threads wake the sleeper.
    const bool isAsleep = m_waiting.exchange(false);
    lock.unlock();
    if (isAsleep)
        WakeUp(inlet.get());
}

void Mailbox::WakeUp(Inlet* inlet)
{
    if (inlet)
        inlet->Wake();
    else
        m_changed.notify_one();
}

void Mailbox::ReadInlet()
{
    std::unique_lock lock(m_mutex);
    const auto inlet = m_inlet;
    // Receive, which takes the inlet's messages, locks the mutex again, so it must be free during
    // ReadAll.
    lock.unlock();
    if (inlet)
        inlet->ReadAll(*this);
}

bool Mailbox::Post(msgObject&& msg, std::shared_ptr<Reply> reply)
{
    ReadInlet();
    return Receive(std::move(msg), std::move(reply));
}

bool Mailbox::Receive(msgObject&& msg, std::shared_ptr<Reply> reply)
{
    Items item;
    item.push_back({std::move(msg), {}});
    // Attached before m_open is checked, so that a closed mailbox still answers the sender, with 0
    // through Drop.
    item.front().msg.m_reply = std::move(reply);
    std::unique_lock lock(m_mutex);
    if (m_open) {
        Append(item, lock);
        return true;
    }
    lock.unlock();
    Drop(item);
    return false;
}

void Mailbox::PostProxy(msgObject&& msg, chMsgProcesser* receiver, Handler handler)
{
    MarkAddressed(receiver);
    ReadInlet();
    // Declared before the lock, so a message that a closed mailbox refuses is freed after the
    // unlock. It gets no answer.
    Items item;
    item.push_back({std::move(msg), {}, receiver, handler});
    std::unique_lock lock(m_mutex);
    if (m_open)
        Append(item, lock);
}

std::list<Mailbox::Timer>::iterator Mailbox::FindTimer(uintptr_t id, bool threadTimer)
{
    // A timer with a call and one without may share an id, for example both 5, and are told apart
    // by threadTimer. The caller holds the lock.
    return std::find_if(m_timers.begin(), m_timers.end(),
                        [=](const Timer& timer) { return timer.id == id && !timer.call == threadTimer; });
}

std::list<Mailbox::Timer>::iterator Mailbox::FirstTimer()
{
    return std::min_element(m_timers.begin(), m_timers.end(),
                            [](const Timer& a, const Timer& b) { return a.due < b.due; });
}

void Mailbox::SetTimer(uintptr_t id, long long ms, intptr_t lParam, chMsgProcesser* target, Call call)
{
    if (target)
        MarkAddressed(target);
    // At least 1 ms, since an interval of 0 would be due again at once. The upper limit of 10^12
    // ms is 10^18 ns, which still fits into 64 bits when the current time is added.
    const Clock::duration interval = std::chrono::milliseconds(std::clamp(ms, 1LL, 1000000000000LL));
    auto shared = call ? std::make_shared<Call>(std::move(call)) : nullptr;
    std::lock_guard lock(m_mutex);
    // Setting a timer that exists replaces it and starts its interval anew.
    if (auto old = FindTimer(id, !shared); old != m_timers.end())
        m_timers.erase(old);
    m_timers.push_back({id, Clock::now() + interval, interval, lParam, target, std::move(shared)});
    Changed();
}

// Ticks are not queued, so after this only a tick that Expire has already begun can still reach
// its receiver.
bool Mailbox::KillTimer(uintptr_t id, bool threadTimer)
{
    std::lock_guard lock(m_mutex);
    auto timer = FindTimer(id, threadTimer);
    if (timer == m_timers.end())
        return false;
    m_timers.erase(timer);
    Changed();
    return true;
}

bool Mailbox::HasTimer(uintptr_t id)
{
    std::lock_guard lock(m_mutex);
    return FindTimer(id, false) != m_timers.end();
}

void Mailbox::Forget(chMsgProcesser* receiver)
{
    std::lock_guard lock(m_mutex);
    m_timers.remove_if([=](const Timer& timer) { return timer.target == receiver; });
    Items dropped;
    for (auto item = m_items.begin(); item != m_items.end();) {
        // Fetched before Take, which moves the node into another list.
        const auto next = std::next(item);
        if (item->receiver == receiver)
            Take(item, dropped);
        item = next;
    }
    Changed();
}

// Moves the item out of the queue. read_message continues with the one behind it.
void Mailbox::Take(Items::iterator item, Items& taken)
{
    // The cursor steps back, so that the next read goes on behind the removed item. With A, B, C
    // and the cursor on B, taking B leaves it on A and C is read next. Taking A while the cursor
    // is on it resets the cursor, and reading starts at B.
    if (m_cursor == item) {
        if (item == m_items.begin())
            m_cursor.reset();
        else
            m_cursor = std::prev(item);
    }
    taken.splice(taken.end(), m_items, item);
}

std::optional<Clock::time_point> Mailbox::NextDue() const
{
    std::optional<Clock::time_point> next;
    // The front is enough for the messages, as they are sorted; the timers are not and need the
    // loop.
    if (!m_items.empty())
        next = m_items.front().due;
    for (const Timer& timer : m_timers)
        if (!next || timer.due < *next)
            next = timer.due;
    return next;
}

// Wakes the thread and sets the timer descriptor for the next due item.
void Mailbox::Changed()
{
    // A sleeping thread has to work out its waiting time again, as a new timer may be due sooner.
    // The caller holds the lock.
    if (m_waiting.exchange(false))
        WakeUp(m_inlet.get());
    SetFd();
}

void Mailbox::SetFd()
{
    if (m_fd < 0)
        return;
    long long armed = 0;                        // nanoseconds; 1 is long past, 0 stops the timer
    if (!m_items.empty())
        armed = 1;
    else if (const auto next = NextDue())
        armed = std::max(1LL, static_cast<long long>(next->time_since_epoch().count()));
    if (armed == m_armed)
        return;
    m_armed = armed;
    // A timer due at 2500000000 ns gives 2 s and 500000000 ns. Setting the time also clears an
    // earlier expiry, so the descriptor need not be read.
    const itimerspec time{{0, 0}, {armed / 1000000000, armed % 1000000000}};
    timerfd_settime(m_fd, TFD_TIMER_ABSTIME, &time, nullptr);
}

int Mailbox::GetFd()
{
    std::lock_guard lock(m_mutex);
    if (m_fd < 0) {
        // The monotonic clock is the one behind steady_clock on Linux, so due times can be used as
        // absolute times. Changed then sets the descriptor for what is already waiting.
        m_fd = timerfd_create(CLOCK_MONOTONIC, TFD_CLOEXEC | TFD_NONBLOCK);
        Changed();
    }
    return m_fd;
}

void Mailbox::SetInlet(std::shared_ptr<Inlet> inlet)
{
    std::lock_guard lock(m_mutex);
    m_inlet = std::move(inlet);
    m_changed.notify_one();                     // the thread sleeps in the inlet from now on
}

void Mailbox::Sleep(std::unique_lock<std::mutex>& lock, Clock::time_point until)
{
    // Set while the lock is still held, so a message that is appended after HandleNext has looked
    // at the queue finds it true. Sleep may return early; HandleNext checks again.
    m_waiting = true;
    // The local copy keeps the inlet alive while the lock is released.
    if (const auto inlet = m_inlet) {
        lock.unlock();
        inlet->Sleep(until);
        m_waiting = false;                      // messages read by OnWake need not wake the thread
        inlet->OnWake(*this);
        lock.lock();
    } else {
        m_changed.wait_until(lock, until);
        m_waiting = false;
    }
}

bool Mailbox::HandleNext(chThreadLocal& thread, Clock::time_point until)
{
    std::unique_lock lock(m_mutex);
    for (;;) {
        const auto due = NextDue();
        const auto now = Clock::now();
        // Checked before `until`, so a call with a time in the past still handles what is already
        // due.
        if (due && *due <= now)
            break;
        if (now >= until)
            return false;
        Sleep(lock, due ? std::min(*due, until) : until);
    }

    const auto timer = FirstTimer();
    // The earlier one goes first: a timer due at 100 precedes a message posted at 105. At the same
    // time the message wins.
    if (timer != m_timers.end() && (m_items.empty() || timer->due < m_items.front().due)) {
        Expire(thread, lock);
        return true;
    }

    Items taken;
    Take(m_items.begin(), taken);
    // While messages remain, the descriptor stays set to fire at once.
    if (m_items.empty())
        Changed();
    // Handlers may post or set timers, which takes the lock. The item is in `taken` by now, so
    // DropWaiting cannot reach it.
    lock.unlock();
    Handle(thread, taken.front());
    return true;
}

// Ticks missed while the thread was busy come as one. The receiver may kill or set the timer, or destroy its owner.
void Mailbox::Expire(chThreadLocal& thread, std::unique_lock<std::mutex>& lock)
{
    const auto timer = FirstTimer();
    const auto now = Clock::now();
    // With an interval of 100 and a tick due at 1000, handling it at 1030 keeps the rhythm and
    // gives 1100. At 1250, 1100 is past too, so the next tick comes at 1350.
    timer->due += timer->interval;
    if (timer->due <= now)
        timer->due = now + timer->interval;
    Changed();
    // The shared copy keeps the function alive if it kills its own timer. After the unlock `timer`
    // may no longer be used.
    const auto call = timer->call;
    msgObject msg(TM_TIMER, timer->id, timer->lParam);
    lock.unlock();
    if (call)
        (*call)(msg);
    else
        Dispatch(thread, msg);
}

void Mailbox::Handle(chThreadLocal& thread, Item& item)
{
    // Only messages without a receiver go through Dispatch and get its automatic answer. The
    // results of the other two calls are ignored.
    if (!item.receiver)
        Dispatch(thread, item.msg);
    else if (item.handler)
        (item.receiver->*item.handler)(item.msg);
    else
        item.receiver->TryThreadMessage(item.msg);
}

int Mailbox::Dispatch(chThreadLocal& thread, msgObject& msg)
{
    // Noted before the handlers run, so TakeQuit reports it whatever they return.
    if (msg.id == TM_QUIT)
        thread.m_mailbox->m_quit = msg.wParam;
    int result = thread.TryThreadMessage(msg);
    if (result == 0)
        result = thread.DefaultProcessMessage(msg);
    // Answers for a handler that did not, with a negative result turned into 0.
    if (!msg.m_replied && msg.m_reply)
        msg.ReplyMessage(std::max(result, 0));
    // An answer given by the handler counts more than its return value: after ReplyMessage(7) and
    // a return of 1, this is 7.
    return msg.m_replied ? msg.lResult : std::max(result, 0);
}

// Walks through the queue without removing anything. Null marks the end, and the next call starts
// at the front again. The pointer is valid while the item stays in the queue.
msgObject* Mailbox::read_message()
{
    std::lock_guard lock(m_mutex);
    const auto next = m_cursor ? std::next(*m_cursor) : m_items.begin();
    if (next == m_items.end()) {
        m_cursor.reset();
        return nullptr;
    }
    m_cursor = next;
    return &next->msg;
}

void Mailbox::Remove(msgObject* msg)
{
    Items removed;
    {
        std::lock_guard lock(m_mutex);
        // The message read last is found without a search. Only addresses are compared, so a
        // pointer to a message that is no longer queued is not followed.
        const auto item = m_cursor && &(*m_cursor)->msg == msg
            ? *m_cursor
            : std::find_if(m_items.begin(), m_items.end(), [=](const Item& i) { return &i.msg == msg; });
        if (item == m_items.end())
            return;
        Take(item, removed);
        Changed();
    }
    Drop(removed);
}

}
