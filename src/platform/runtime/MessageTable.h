// The messages of a thread of one's own, as a table: each goes to a member of the thread.
#pragma once
#include "FindRow.h"
#include "etlMessage.h"

template <class Thread>
struct MessageHandler {
    uint32_t id;
    int (Thread::*handle)(msgObject& msg);
};

// The result of the row's member; 0 without a row for this message.
template <class Thread, size_t Count>
int HandleByTable(Thread& thread, const MessageHandler<Thread> (&handlers)[Count], msgObject& msg)
{
    const auto* handler = FindRow(handlers, msg.id);
    return handler ? (thread.*handler->handle)(msg) : 0;
}
