// The threads of this process that can be found by task id, and their queues.
#pragma once
#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>
#include "Mailbox.h"

namespace ETL_MsgQueueHelper {

chThreadLocal*& OwnThread();                    // the calling thread's object, null for one without queue

class ThreadTable {
public:
    static ThreadTable& Get();

    void Add(unsigned taskId, chThreadLocal* thread, std::shared_ptr<Mailbox> mailbox);
    void Remove(unsigned taskId);
    chThreadLocal* Find(unsigned taskId);       // null without such a thread
    std::shared_ptr<Mailbox> FindMailbox(unsigned taskId);      // null without such a thread
    std::vector<unsigned> Ids();

    // Tracks a queue even before its thread runs, since it may already hold messages.
    void TrackMailbox(const std::shared_ptr<Mailbox>& mailbox);
    void Forget(chMsgProcesser* receiver);      // drops its timers and messages from all queues

private:
    struct Entry {
        chThreadLocal* thread;
        std::shared_ptr<Mailbox> mailbox;
    };
    std::mutex m_mutex;
    std::unordered_map<unsigned, Entry> m_threads;
    std::vector<std::weak_ptr<Mailbox>> m_mailboxes;
};

}
