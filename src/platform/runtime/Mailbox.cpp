#include "Mailbox.h"
#include <algorithm>
#include <sys/timerfd.h>
#include <unistd.h>
#include "messages.h"

namespace ETL_MsgQueueHelper {

msgObject::msgObject(uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data)
    : id(id), wParam(wParam), lParam(lParam)
{
    if (size > 0 && data)
        m_vData.assign(static_cast<const char*>(data), static_cast<const char*>(data) + size);
}

void* msgObject::GetExtraData() { return m_vData.empty() ? nullptr : m_vData.data(); }
int msgObject::GetExtraSize() { return static_cast<int>(m_vData.size()); }

int msgObject::ReplyMessage(int value)
{
    if (m_bReplied)
        return 0;
    m_bReplied = true;
    lResult = value;
    if (m_pReply)
        m_pReply->Answer(value);
    return 1;
}

Mailbox::~Mailbox()
{
    if (m_fd >= 0)
        close(m_fd);
}

void Mailbox::Open()
{
    std::lock_guard lock(m_vMutex);
    m_bOpen = true;
}

void Mailbox::Close()
{
    {
        std::lock_guard lock(m_vMutex);
        m_bOpen = false;
        m_vTimers.clear();
    }
    DropWaiting();
}

void Mailbox::DropWaiting()
{
    Items dropped;
    {
        std::lock_guard lock(m_vMutex);
        dropped.swap(m_vItems);
        m_vCursor.reset();
        Changed();
    }
    Drop(dropped);
}

bool Mailbox::IsOpen()
{
    std::lock_guard lock(m_vMutex);
    return m_bOpen;
}

void Mailbox::Drop(Items& items)
{
    for (Item& item : items)
        item.msg.ReplyMessage(0);
    items.clear();
}

// The node is made before the lock is taken.
void Mailbox::Append(Items& item)
{
    item.front().due = Clock::now();
    m_vItems.splice(m_vItems.end(), item);
    if (m_vItems.size() == 1)
        Changed();
}

bool Mailbox::Post(msgObject&& msg, std::shared_ptr<Reply> reply)
{
    Items item;
    item.push_back({std::move(msg), {}});
    item.front().msg.m_pReply = std::move(reply);
    {
        std::lock_guard lock(m_vMutex);
        if (m_bOpen) {
            Append(item);
            return true;
        }
    }
    Drop(item);
    return false;
}

void Mailbox::PostProxy(msgObject&& msg, chMsgProcesser* receiver, Handler handler)
{
    MarkAddressed(receiver);
    Items item;
    item.push_back({std::move(msg), {}, receiver, handler});
    std::lock_guard lock(m_vMutex);
    if (m_bOpen)
        Append(item);
}

std::list<Mailbox::Timer>::iterator Mailbox::FindTimer(uintptr_t id, bool threadTimer)
{
    return std::find_if(m_vTimers.begin(), m_vTimers.end(),
                        [=](const Timer& timer) { return timer.id == id && !timer.call == threadTimer; });
}

std::list<Mailbox::Timer>::iterator Mailbox::FirstTimer()
{
    return std::min_element(m_vTimers.begin(), m_vTimers.end(),
                            [](const Timer& a, const Timer& b) { return a.due < b.due; });
}

void Mailbox::SetTimer(uintptr_t id, long long ms, intptr_t lParam, chMsgProcesser* target, Call call)
{
    if (target)
        MarkAddressed(target);
    const Clock::duration interval = std::chrono::milliseconds(std::clamp(ms, 1LL, 1000000000000LL));
    auto shared = call ? std::make_shared<Call>(std::move(call)) : nullptr;
    std::lock_guard lock(m_vMutex);
    if (auto old = FindTimer(id, !shared); old != m_vTimers.end())
        m_vTimers.erase(old);
    m_vTimers.push_back({id, Clock::now() + interval, interval, lParam, target, std::move(shared)});
    Changed();
}

bool Mailbox::KillTimer(uintptr_t id, bool threadTimer)
{
    std::lock_guard lock(m_vMutex);
    auto timer = FindTimer(id, threadTimer);
    if (timer == m_vTimers.end())
        return false;
    m_vTimers.erase(timer);
    Changed();
    return true;
}

bool Mailbox::HasTimer(uintptr_t id)
{
    std::lock_guard lock(m_vMutex);
    return FindTimer(id, false) != m_vTimers.end();
}

void Mailbox::Forget(chMsgProcesser* receiver)
{
    std::lock_guard lock(m_vMutex);
    m_vTimers.remove_if([=](const Timer& timer) { return timer.target == receiver; });
    Items dropped;
    for (auto item = m_vItems.begin(); item != m_vItems.end();) {
        const auto next = std::next(item);
        if (item->receiver == receiver)
            Take(item, dropped);
        item = next;
    }
    Changed();
}

// Out of the queue; read_message goes on behind it.
void Mailbox::Take(Items::iterator item, Items& taken)
{
    if (m_vCursor == item) {
        if (item == m_vItems.begin())
            m_vCursor.reset();
        else
            m_vCursor = std::prev(item);
    }
    taken.splice(taken.end(), m_vItems, item);
}

std::optional<Clock::time_point> Mailbox::NextDue() const
{
    std::optional<Clock::time_point> next;
    if (!m_vItems.empty())
        next = m_vItems.front().due;
    for (const Timer& timer : m_vTimers)
        if (!next || timer.due < *next)
            next = timer.due;
    return next;
}

// Wakes the thread and sets the descriptor to the time of what is due next.
void Mailbox::Changed()
{
    if (m_bWaiting)
        m_vChanged.notify_one();
    if (m_fd < 0)
        return;
    long long armed = 0;                        // nanoseconds; 1 is long past, 0 stops the timer
    if (!m_vItems.empty())
        armed = 1;
    else if (const auto next = NextDue())
        armed = std::max(1LL, static_cast<long long>(next->time_since_epoch().count()));
    if (armed == m_nArmed)
        return;
    m_nArmed = armed;
    const itimerspec time{{0, 0}, {armed / 1000000000, armed % 1000000000}};
    timerfd_settime(m_fd, TFD_TIMER_ABSTIME, &time, nullptr);
}

int Mailbox::GetFd()
{
    std::lock_guard lock(m_vMutex);
    if (m_fd < 0) {
        m_fd = timerfd_create(CLOCK_MONOTONIC, TFD_CLOEXEC | TFD_NONBLOCK);
        Changed();
    }
    return m_fd;
}

bool Mailbox::HandleNext(chThreadLocal& thread, Clock::time_point until)
{
    std::unique_lock lock(m_vMutex);
    for (;;) {
        const auto due = NextDue();
        const auto now = Clock::now();
        if (due && *due <= now)
            break;
        if (now >= until)
            return false;
        m_bWaiting = true;
        m_vChanged.wait_until(lock, due ? std::min(*due, until) : until);
        m_bWaiting = false;
    }

    const auto timer = FirstTimer();
    if (timer != m_vTimers.end() && (m_vItems.empty() || timer->due < m_vItems.front().due)) {
        Expire(thread, lock);
        return true;
    }

    Items taken;
    Take(m_vItems.begin(), taken);
    if (m_vItems.empty())
        Changed();
    lock.unlock();
    Handle(thread, taken.front());
    return true;
}

// What was missed while the thread was busy comes once. The receiver may kill or set the timer, or end its owner.
void Mailbox::Expire(chThreadLocal& thread, std::unique_lock<std::mutex>& lock)
{
    const auto timer = FirstTimer();
    const auto now = Clock::now();
    timer->due += timer->interval;
    if (timer->due <= now)
        timer->due = now + timer->interval;
    Changed();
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
    if (!item.receiver)
        Dispatch(thread, item.msg);
    else if (item.handler)
        (item.receiver->*item.handler)(item.msg);
    else
        item.receiver->TryThreadMessage(item.msg);
}

int Mailbox::Dispatch(chThreadLocal& thread, msgObject& msg)
{
    if (msg.id == TM_QUIT)
        thread.m_pMailbox->m_vQuit = msg.wParam;
    int result = thread.TryThreadMessage(msg);
    if (result == 0)
        result = thread.DefaultProcessMessage(msg);
    if (!msg.m_bReplied && msg.m_pReply)
        msg.ReplyMessage(std::max(result, 0));
    return msg.m_bReplied ? msg.lResult : std::max(result, 0);
}

msgObject* Mailbox::read_message()
{
    std::lock_guard lock(m_vMutex);
    const auto next = m_vCursor ? std::next(*m_vCursor) : m_vItems.begin();
    if (next == m_vItems.end()) {
        m_vCursor.reset();
        return nullptr;
    }
    m_vCursor = next;
    return &next->msg;
}

void Mailbox::Remove(msgObject* msg)
{
    Items removed;
    {
        std::lock_guard lock(m_vMutex);
        const auto item = m_vCursor && &(*m_vCursor)->msg == msg
            ? *m_vCursor
            : std::find_if(m_vItems.begin(), m_vItems.end(), [=](const Item& i) { return &i.msg == msg; });
        if (item == m_vItems.end())
            return;
        Take(item, removed);
        Changed();
    }
    Drop(removed);
}

}
