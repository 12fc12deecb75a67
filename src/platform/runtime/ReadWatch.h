// A descriptor as one more source of what a thread handles.
#pragma once
#include "etlMessage.h"

// Calls back on the thread that has begun it, each time there is something to read, which the call should then take.
// It ends on that thread, too.
class CReadWatch : public chMsgProcesser {
public:
    CReadWatch() = default;
    CReadWatch(const CReadWatch&) = delete;
    ~CReadWatch() override { End(); }

    bool Begin(int fd, std::function<void()> call);     // false on a thread without queue
    void End();

private:
    int TryThreadMessage(msgObject& msg) override;

    std::function<void()> m_call;
    uint64_t m_key = 0;                         // 0: none runs
};
