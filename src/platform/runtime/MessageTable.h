// The messages of a thread of one's own, as a table: each goes to a member of the thread.
#pragma once
#include "etlMessage.h"

template <class Thread>
struct MessageHandler {
    uint32_t id;
    int (Thread::*handle)(msgObject& msg);
};

// Null without a row for this message. Rows may tell more than an id and a handler.
template <class Row, size_t Count>
const Row* FindRow(const Row (&rows)[Count], uint32_t id)
{
    for (const Row& row : rows)
        if (row.id == id)
            return &row;
    return nullptr;
}

// The result of the row's member; 0 without a row for this message.
template <class Thread, size_t Count>
int HandleByTable(Thread& thread, const MessageHandler<Thread> (&handlers)[Count], msgObject& msg)
{
    const auto* handler = FindRow(handlers, msg.id);
    return handler ? (thread.*handler->handle)(msg) : 0;
}
