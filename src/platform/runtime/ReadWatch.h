// Lets a thread with a message queue also handle a readable descriptor.
#pragma once
#include "etlMessage.h"

// Calls back on the thread that called Begin, each time there is data, which the callback should then read. End it on
// the same thread.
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
    uint64_t m_key = 0;                         // 0: not watching
};
