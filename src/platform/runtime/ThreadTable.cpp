/*
 * Registers the process's threads by task id, and separately the mailboxes. Lookups copy their
 * result under the lock. The mailbox list holds weak pointers, so it keeps no mailbox alive, and
 * Forget uses it to reach mailboxes whether or not a task id leads to them.
 */
#include "ThreadTable.h"
#include <algorithm>

namespace ETL_MsgQueueHelper {

// Returns a reference, so that a thread can also set its own pointer, which is null at first.
chThreadLocal*& OwnThread()
{
    static thread_local chThreadLocal* thread = nullptr;
    return thread;
}

ThreadTable& ThreadTable::Get()
{
    static auto* table = new ThreadTable;       // never destroyed: static objects may still post
    return *table;
}

void ThreadTable::Add(unsigned taskId, chThreadLocal* thread, std::shared_ptr<Mailbox> mailbox)
{
    std::lock_guard lock(m_mutex);
    m_threads[taskId] = {thread, std::move(mailbox)};
}

void ThreadTable::Remove(unsigned taskId)
{
    std::lock_guard lock(m_mutex);
    m_threads.erase(taskId);
}

chThreadLocal* ThreadTable::Find(unsigned taskId)
{
    std::lock_guard lock(m_mutex);
    const auto found = m_threads.find(taskId);
    return found == m_threads.end() ? nullptr : found->second.thread;
}

// The shared pointer keeps the mailbox usable even if the thread is removed meanwhile; Find
// returns a plain pointer without that hold.
std::shared_ptr<Mailbox> ThreadTable::FindMailbox(unsigned taskId)
{
    std::lock_guard lock(m_mutex);
    const auto found = m_threads.find(taskId);
    return found == m_threads.end() ? nullptr : found->second.mailbox;
}

std::vector<unsigned> ThreadTable::Ids()
{
    std::lock_guard lock(m_mutex);
    std::vector<unsigned> ids;
    for (const auto& thread : m_threads)
        ids.push_back(thread.first);
    return ids;
}

void ThreadTable::TrackMailbox(const std::shared_ptr<Mailbox>& mailbox)
{
    std::lock_guard lock(m_mutex);
    // Clears out expired entries at each addition, so the list does not grow with mailboxes that
    // are gone.
    m_mailboxes.erase(std::remove_if(m_mailboxes.begin(), m_mailboxes.end(),
                                     [](const auto& each) { return each.expired(); }),
                      m_mailboxes.end());
    m_mailboxes.push_back(mailbox);
}

void ThreadTable::Forget(chMsgProcesser* receiver)
{
    std::vector<std::weak_ptr<Mailbox>> mailboxes;
    {
        std::lock_guard lock(m_mutex);
        // Works on a copy, so this lock is not held while each mailbox takes its own.
        mailboxes = m_mailboxes;
    }
    for (const auto& each : mailboxes)
        if (const auto mailbox = each.lock())
            mailbox->Forget(receiver);
}

}
