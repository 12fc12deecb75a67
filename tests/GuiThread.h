// The phone's GUI thread in a test without screens: it is the thread that creates this object, for as long as that
// exists.
//
//   class Lamps : public testing::Test {
//       GuiThread m_gui;
//   };
#pragma once
#include <chrono>
#include <cstdlib>
#include <string>
#include "etlMsgHandler.h"

class GuiThread {
public:
    GuiThread() { uCSystemShareHelpergetGlobalObject()->CreateLocalThread(EtlMsgHandler_GuiThread()); }
    GuiThread(const GuiThread&) = delete;
    GuiThread& operator=(const GuiThread&) = delete;
    ~GuiThread() { uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(EtlMsgHandler_GuiThread()); }

    // Handles all waiting messages.
    static void Drain()
    {
        while (EtlMsgHandler_GuiThread()->ProcessOne()) {
        }
    }

    // Handles messages until the condition holds; false after some seconds.
    template <class Condition>
    static bool Until(Condition condition, int seconds = 20)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end)
                return false;
            EtlMsgHandler_GuiThread()->ProcessOne(10);
        }
        return true;
    }

    // Handles a message as if it had just arrived, and returns the answer of its handlers.
    static int Hear(uint32_t id, uintptr_t wParam = 0, intptr_t lParam = 0, const std::string& data = "")
    {
        msgObject msg(id, wParam, lParam, static_cast<int>(data.size()), data.data());
        return EtlMsgHandler_GuiThread()->TryThreadMessage(msg);
    }
};

// Puts the files of a new phone into "/config" and "/data", for tests that need more than "/phone".
inline bool LayFiles() { return system("/phone/scripts/lay-files.sh") == 0; }
