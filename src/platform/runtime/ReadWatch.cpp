/*
 * Waits for readable descriptors on one background thread and brings each event to the thread that
 * began the watch. Begin registers the descriptor under a new key; when it is readable, Run sends
 * a proxy message to the owning thread, whose queue then calls TryThreadMessage. That runs the
 * callback and arms the descriptor again. The key links these steps, so an event or a rearm for a
 * watch that has ended finds no entry.
 */
#include "ReadWatch.h"
#include <map>
#include <mutex>
#include <sys/epoll.h>
#include <thread>
#include "Descriptor.h"

namespace {

// One thread polls for all watches of the process. It polls a descriptor again once the callback has returned.
class Watches {
public:
    static Watches& Get()
    {
        static auto* watches = new Watches;     // never destroyed: its thread runs until the process ends
        return *watches;
    }

    uint64_t Add(int fd, chThreadLocal* thread, CReadWatch* watch)
    {
        std::lock_guard lock(m_mutex);
        // Starts at 1, as 0 means failure here and "not watching" in CReadWatch. Keys are not
        // reused.
        const uint64_t key = ++m_lastKey;
        epoll_event event = OneShotEvent(key);
        // A descriptor that is already readable reports at once. Run then waits for the lock until
        // the entry exists; otherwise it would discard the only event.
        if (epoll_ctl(m_epoll, EPOLL_CTL_ADD, fd, &event) != 0)
            return 0;
        m_entries[key] = {fd, thread, watch};
        return key;
    }
    void Remove(uint64_t key)
    {
        std::lock_guard lock(m_mutex);
        const auto entry = m_entries.find(key);
        if (entry == m_entries.end())
            return;
        epoll_ctl(m_epoll, EPOLL_CTL_DEL, entry->second.fd, nullptr);
        m_entries.erase(entry);
    }
    void Rearm(uint64_t key)
    {
        std::lock_guard lock(m_mutex);
        const auto entry = m_entries.find(key);
        epoll_event event = OneShotEvent(key);
        // The callback may have ended the watch. If it left data unread, the rearmed descriptor
        // reports again immediately.
        if (entry != m_entries.end())
            epoll_ctl(m_epoll, EPOLL_CTL_MOD, entry->second.fd, &event);
    }

private:
    struct Entry {
        int fd;
        chThreadLocal* thread;
        CReadWatch* watch;
    };

    // The thread starts in the constructor's body, when the members that it uses are initialised.
    Watches() : m_epoll(epoll_create1(EPOLL_CLOEXEC)) { std::thread([this] { Run(); }).detach(); }

    static epoll_event OneShotEvent(uint64_t key)
    {
        epoll_event event{};
        // Without EPOLLONESHOT the descriptor would report again and again until the callback has
        // read the data, and fill the queue with messages.
        event.events = EPOLLIN | EPOLLONESHOT;
        event.data.u64 = key;
        return event;
    }

    [[noreturn]] void Run()
    {
        for (epoll_event event;;) {
            // An interrupted wait is simply repeated.
            if (epoll_wait(m_epoll, &event, 1, -1) != 1)
                continue;
            const uint64_t key = event.data.u64;
            // Held while sending, so once Remove has returned, no further message goes to that
            // watch.
            std::lock_guard lock(m_mutex);
            const auto entry = m_entries.find(key);
            if (entry != m_entries.end())
                entry->second.thread->SendProxyMessage(0, 0, 0, entry->second.watch);
        }
    }

    std::mutex m_mutex;
    CDescriptor m_epoll;
    std::map<uint64_t, Entry> m_entries;
    uint64_t m_lastKey = 0;
};

}

bool CReadWatch::Begin(int fd, std::function<void()> call)
{
    // A second Begin replaces the earlier watch.
    End();
    chThreadLocal* thread = uCSystemShareHelpergetGlobalObject()->GetLocalThreadByTaskID(etlGetCurrentTaskId());
    if (!thread)
        return false;
    m_call = std::move(call);
    m_key = Watches::Get().Add(fd, thread, this);
    return m_key != 0;
}

void CReadWatch::End()
{
    // The key is zeroed, so a repeated End does nothing and a message still queued is ignored by
    // TryThreadMessage.
    if (m_key)
        Watches::Get().Remove(std::exchange(m_key, 0));
}

// Calls back. The callback may end, replace or destroy this watch.
int CReadWatch::TryThreadMessage(msgObject&)
{
    const uint64_t key = m_key;
    if (!key)
        return 0;
    // Copied like the key, because the callback may destroy this object; no member is used after
    // the call.
    const auto call = m_call;
    call();
    Watches::Get().Rearm(key);
    return 1;
}
