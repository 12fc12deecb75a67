// Events of the streams on their way to the thread that reads them.
#pragma once
#include <condition_variable>
#include <deque>
#include <mutex>
#include "ept.h"

class CEptEventQueue {
public:
    void SetCallback(EptCallback callback);
    void Post(int event, int stream, int index);
    bool Wait(uintptr_t* record);       // the next event, as request 15 returns it; false once closed
    void Open();
    void Close();

private:
    struct Event { int event, stream, index; };

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<Event> m_events;
    EptCallback m_callback = nullptr;
    bool m_closed = false;
};
