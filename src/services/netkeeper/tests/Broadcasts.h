// Broadcasts of the daemon to the other programs of the phone, received by a thread of the test.
#pragma once
#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <cstring>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include "etlMessage.h"
#include "messageData.h"
#include "messages.h"

struct Broadcast {
    uint32_t id;
    int wParam, lParam;
    std::string text;
};

class Broadcasts {
public:
    Broadcasts() : m_thread(msgLaunchCallbackWorkThread("listener", Hear)) { Clear(); }
    ~Broadcasts() { uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(m_thread); }

    static void Clear()
    {
        std::lock_guard lock(s_mutex);
        s_heard.clear();
    }

    // The next one with this id; those before it are forgotten.
    static std::optional<Broadcast> WaitFor(uint32_t id, int milliseconds = 5000)
    {
        std::unique_lock lock(s_mutex);
        const auto find = [&] {
            return std::find_if(s_heard.begin(), s_heard.end(), [&](auto& b) { return b.id == id; });
        };
        if (!s_arrived.wait_for(lock, std::chrono::milliseconds(milliseconds), [&] { return find() != s_heard.end(); }))
            return std::nullopt;
        const Broadcast found = *find();
        s_heard.erase(s_heard.begin(), find() + 1);
        return found;
    }

private:
    static int Hear(msgObject& msg)
    {
        std::lock_guard lock(s_mutex);
        s_heard.push_back({msg.id, static_cast<int>(msg.wParam), static_cast<int>(msg.lParam), textOf(msg)});
        s_arrived.notify_all();
        return msg.id == TM_QUIT;
    }

    static inline std::mutex s_mutex;
    static inline std::condition_variable s_arrived;
    static inline std::deque<Broadcast> s_heard;
    chThreadLocal* const m_thread;
};
