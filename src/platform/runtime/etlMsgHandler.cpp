/*
 * Hands messages for the GUI thread to functions registered for ranges of ids.
 * EtlMsgHandler_NotifyApp queues a message in the single GuiThread object, whose TryThreadMessage
 * later calls the matching handlers. A mutex guards the list but is free while a handler runs, so
 * handlers may register and unregister others. CMessageHandlers keeps a table of rows registered
 * for its own lifetime.
 */
#include "etlMsgHandler.h"
#include <algorithm>
#include <mutex>
#include <utility>
#include <vector>
#include "Mailbox.h"

namespace {

// The GUI thread's handlers, in the order of their registration. Only the GUI thread calls them.
class GuiThread : public chThreadLocal {
public:
    using Handler = int (*)(msgObject&);

    GuiThread() : chThreadLocal("app_phoneui") { m_mailbox->Open(); }

    bool Register(uint32_t first, uint32_t last, Handler handler)
    {
        std::lock_guard lock(m_mutex);
        // Only an identical range and handler is a duplicate. One handler with the ranges 10 to 20
        // and 15 to 30 has two entries and is called twice for id 17.
        if (Find(first, last, handler) != m_entries.end())
            return false;
        m_entries.push_back({first, last, handler});
        return true;
    }

    // During a delivery the entry is only emptied, since the delivery walks through the list by index.
    bool Unregister(uint32_t first, uint32_t last, Handler handler)
    {
        std::lock_guard lock(m_mutex);
        const auto entry = Find(first, last, handler);
        if (entry == m_entries.end())
            return false;
        entry->handler = nullptr;
        Tidy();
        return true;
    }

    int TryThreadMessage(msgObject& msg) override
    {
        int result = 0;
        size_t count;
        {
            std::lock_guard lock(m_mutex);
            ++m_delivering;
            // Entries added during this delivery lie behind count and do not get this message. The
            // list cannot shrink while m_delivering is above 0, so the indexes stay valid.
            count = m_entries.size();
        }
        for (size_t i = 0; i < count; ++i) {
            const Handler handler = At(i, msg.id);
            const int answer = handler ? handler(msg) : 0;
            // The first positive answer wins, but the remaining handlers still run: 0, 5, 7 gives
            // 5. Negative answers end up as 0.
            if (result <= 0 && answer > 0)
                result = answer;
        }
        std::lock_guard lock(m_mutex);
        --m_delivering;
        Tidy();
        return result;
    }

private:
    struct Entry {
        uint32_t first, last;
        Handler handler;
    };

    std::vector<Entry>::iterator Find(uint32_t first, uint32_t last, Handler handler)
    {
        return std::find_if(m_entries.begin(), m_entries.end(), [=](const Entry& entry) {
            return entry.first == first && entry.last == last && entry.handler == handler;
        });
    }
    Handler At(size_t i, uint32_t id)
    {
        // Locks for each entry and returns a copy, since a registration on another thread may move
        // the vector's storage. An emptied entry gives null and is skipped.
        std::lock_guard lock(m_mutex);
        const Entry& entry = m_entries[i];
        return entry.first <= id && id <= entry.last ? entry.handler : nullptr;
    }
    void Tidy()
    {
        // Call it with m_mutex held. In nested deliveries only the end of the outermost one
        // erases, because the outer loops still use their indexes.
        if (m_delivering == 0)
            m_entries.erase(std::remove_if(m_entries.begin(), m_entries.end(),
                                           [](const Entry& entry) { return !entry.handler; }),
                            m_entries.end());
    }

    std::mutex m_mutex;
    std::vector<Entry> m_entries;
    int m_delivering = 0;                       // nested: a handler may run an event loop of its own
};

GuiThread& Gui()
{
    // Never deleted, so static CMessageHandlers objects can still unregister at exit, in whatever
    // order they are destroyed.
    static auto* thread = new GuiThread;
    return *thread;
}

}

int EtlMsgHandler_RegisterMsgHandle(uint32_t first, uint32_t last, int (*handler)(msgObject&))
{
    return handler && Gui().Register(first, last, handler);
}

int EtlMsgHandler_UnregisterMsgHandle(uint32_t first, uint32_t last, int (*handler)(msgObject&))
{
    return handler && Gui().Unregister(first, last, handler);
}

CMessageHandlers::CMessageHandlers(std::vector<MessageRow> rows) : m_rows(std::move(rows))
{
    for (const MessageRow& row : m_rows)
        EtlMsgHandler_RegisterMsgHandle(row.first, row.last, row.handle);
}

CMessageHandlers::~CMessageHandlers()
{
    for (const MessageRow& row : m_rows)
        EtlMsgHandler_UnregisterMsgHandle(row.first, row.last, row.handle);
}

int EtlMsgHandler_NotifyApp(bool flag, uint32_t id, uintptr_t wParam, intptr_t lParam)
{
    return EtlMsgHandler_NotifyAppEx(flag, id, wParam, lParam, 0, nullptr);
}

int EtlMsgHandler_NotifyAppEx(bool, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data)
{
    // The flag has no influence. The result tells whether the message was queued, not what a
    // handler answered.
    return Gui().PostThreadMsgEx(id, wParam, lParam, size, data);
}

chThreadLocal* EtlMsgHandler_GuiThread() { return &Gui(); }
