// The phone's GUI thread in a test that has no screens: it runs as long as this lives, on the thread that made it.
//
//   class Lamps : public testing::Test {
//       GuiThread m_gui;
//   };
#pragma once
#include <cstdlib>
#include <string>
#include "etlMsgHandler.h"

class GuiThread {
public:
    GuiThread() { uCSystemShareHelpergetGlobalObject()->CreateLocalThread(EtlMsgHandler_GuiThread()); }
    GuiThread(const GuiThread&) = delete;
    GuiThread& operator=(const GuiThread&) = delete;
    ~GuiThread() { uCSystemShareHelpergetGlobalObject()->DestroyLocalThread(EtlMsgHandler_GuiThread()); }

    // Handles all that waits.
    static void Drain()
    {
        while (EtlMsgHandler_GuiThread()->ProcessOne()) {
        }
    }

    // Handles what comes until the condition holds; false after some seconds.
    template <class Condition>
    static bool Until(Condition condition, int seconds = 20)
    {
        for (int i = 0; i < seconds * 100; ++i) {
            if (condition())
                return true;
            EtlMsgHandler_GuiThread()->ProcessOne(10);
        }
        return false;
    }

    // A message as if it had just come; the answer of its handlers.
    static int Hear(uint32_t id, uintptr_t wParam = 0, intptr_t lParam = 0, const std::string& data = "")
    {
        msgObject msg(id, wParam, lParam, static_cast<int>(data.size()), data.data());
        return EtlMsgHandler_GuiThread()->TryThreadMessage(msg);
    }
};

// The files that a phone is delivered with, in "/config" and "/data", for a test that needs more than "/phone".
inline bool LayFiles() { return system("/phone/scripts/lay-files.sh") == 0; }
