// Dispatches a thread's messages by a table of ids and members of the thread's class. A member that returns void counts
// as having handled its message.
#pragma once
#include "FindRow.h"
#include "etlMessage.h"

template <class Thread>
struct MessageHandler {
    constexpr MessageHandler(uint32_t id, void (Thread::*handle)(msgObject&)) : id(id), handle(handle) {}
    constexpr MessageHandler(uint32_t id, int (Thread::*answer)(msgObject&)) : id(id), answer(answer) {}

    uint32_t id;
    void (Thread::*handle)(msgObject& msg) = nullptr;
    int (Thread::*answer)(msgObject& msg) = nullptr;
};

// The result of the row's member, 1 when it returns nothing; 0 without a row for this message.
template <class Thread, size_t Count>
int HandleByTable(Thread& thread, const MessageHandler<Thread> (&handlers)[Count], msgObject& msg)
{
    const auto* row = FindRow(handlers, msg.id);
    if (!row)
        return 0;
    if (row->answer)
        return (thread.*row->answer)(msg);
    (thread.*row->handle)(msg);
    return 1;
}
