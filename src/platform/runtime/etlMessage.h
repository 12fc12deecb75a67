// Threads with message queues, messages inside and between processes, timers.
#pragma once
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace ETL_MsgQueueHelper {

class Mailbox;
class Reply;

// A received message, valid until its handlers have returned.
class msgObject {
public:
    uint32_t id;
    uintptr_t wParam;
    intptr_t lParam;
    int lResult = 0;

    msgObject(uint32_t id, uintptr_t wParam, intptr_t lParam, int size = 0, const void* data = nullptr);
    void* GetExtraData();           // null without data; ends in a NUL only if the sender included one
    int GetExtraSize();
    int ReplyMessage(int value);    // only the first call counts; it returns 1

private:
    friend class Mailbox;
    std::vector<char> m_data;
    std::shared_ptr<Reply> m_reply;
    bool m_replied = false;
};

// Base of all receivers of proxy messages or timers. Its destructor stops the timers that call it and drops the proxy
// messages still queued for it, so destroy it on the thread that receives them.
class chMsgProcesser {
public:
    virtual int TryThreadMessage(msgObject& msg);
    virtual ~chMsgProcesser();

private:
    friend class Mailbox;
    struct Flag : std::atomic<bool> {
        Flag() : std::atomic<bool>(false) {}
        Flag(const Flag&) : Flag() {}
        Flag& operator=(const Flag&) { return *this; }
    } m_addressed;                  // it has been the target of a timer or proxy message
};

class chMsgQueue {
public:
    virtual ~chMsgQueue() = default;
    virtual msgObject* read_message() = 0;      // the next message, which stays queued; only call it on the thread
};

// Posting queues a message and returns at once; it works from any thread, for threads of all processes.
class chThreadBase : public chMsgProcesser {
public:
    bool PostThreadMsg(uint32_t id, uintptr_t wParam, intptr_t lParam);
    bool PostThreadMsgEx(uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data);
    chMsgQueue* getMsgQueue();
    unsigned GetTaskId() const;     // 0 while the thread does not run

protected:
    friend class chProcessLocal;
    std::shared_ptr<Mailbox> m_mailbox;         // none for a thread of another process
    std::atomic<unsigned> m_taskId{0};
};

// A thread of this process. LaunchLocalThread starts a new one, which runs its own loop. CreateLocalThread turns the
// calling thread into one, which then handles its messages by Run or ProcessOne.
class chThreadLocal : public chThreadBase {
public:
    explicit chThreadLocal(const char* name, int (*callback)(msgObject&) = nullptr);
    int TryThreadMessage(msgObject& msg) override;      // each message, on this thread
    ~chThreadLocal() override;
    virtual int AfterThreadLaunched();          // these two run on the new thread, around its loop
    virtual int BeforeThreadShutdown();
    virtual int DefaultProcessMessage(msgObject& msg);

    int Run();                      // until TM_QUIT, whose wParam is the result; drops the messages behind it
    bool ProcessOne(int waitMs = 0);            // false when no message has come
    int GetQueueFd();               // readable while there is something to do
    bool IsCalledByThisThread();
    bool SendProxyMessage(uint32_t id, uintptr_t wParam, intptr_t lParam, chMsgProcesser* receiver,
                          int (chMsgProcesser::*handler)(msgObject&) = nullptr);

private:
    friend class Mailbox;
    friend class chProcessLocal;
    const std::string m_name;
    int (*const m_callback)(msgObject&);
};

class chThreadRemote : public chThreadBase {
public:
    bool CreateRemoteThread(const char* name);
    void DestroyRemoteThread();
};

class chProcessLocal {
public:
    bool CreateLocalThread(chThreadLocal* thread);
    void DestroyLocalThread(chThreadLocal* thread);
    bool LaunchLocalThread(chThreadLocal* thread);
    bool ShutdownLocalThread(chThreadLocal* thread);
    chThreadLocal* GetLocalThreadByTaskID(unsigned taskId);
};

// Calls the member every `ms` until it is killed, set again or deleted, on the thread that has set it, which needs a
// message loop. `data` arrives as lParam. Destroying the target kills the timer, too.
class chThreadTimer {
public:
    explicit chThreadTimer(int id = 0, int interval = 0);
    ~chThreadTimer();
    template <class T, class U>
    bool SetTimer(long long ms, void* data, T* target, int (U::*member)(msgObject&))
    { return Arm(ms, data, target, [=](msgObject& msg) { return (target->*member)(msg); }); }
    template <class T, class U>
    bool SetTimer(long long ms, void* data, T* target, int (U::*member)(int))
    { return Arm(ms, data, target, [=](msgObject&) { return (target->*member)(0); }); }
    void KillTimer();
    bool IsTimerRuning();
private:
    bool Arm(long long ms, void* data, chMsgProcesser* target, std::function<int(msgObject&)> call);
    std::shared_ptr<Mailbox> m_mailbox;         // of the thread that armed it
};

// ---- Not called in this phone

void FreeMessage(msgObject* msg);               // removes a message that read_message has returned

}
using ETL_MsgQueueHelper::msgObject, ETL_MsgQueueHelper::chMsgProcesser, ETL_MsgQueueHelper::chMsgQueue,
    ETL_MsgQueueHelper::FreeMessage, ETL_MsgQueueHelper::chThreadBase, ETL_MsgQueueHelper::chThreadLocal,
    ETL_MsgQueueHelper::chThreadRemote, ETL_MsgQueueHelper::chProcessLocal, ETL_MsgQueueHelper::chThreadTimer;

chProcessLocal* uCSystemShareHelpergetGlobalObject();
unsigned etlGetCurrentTaskId();

// All of these give 0 when the thread does not exist. Sending waits for the reply.
unsigned msgGetThreadByName(const char* name);
int msgPostMsgToThread(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam);
int msgPostMsgToThreadEx(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data);
int msgSendMsgToThreadTimeoutEx(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam, int size,
                                const void* data, int milliseconds);
int msgBroadpostThreadMsg(uint32_t id, uintptr_t wParam, intptr_t lParam);
int msgBroadpostThreadMsgEx(uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data);

// Gives the calling thread a message queue. msgDefaultThreadRun calls back for each message until TM_QUIT.
int msgRegistWorkThread(const char* name, int (*callback)(msgObject&));
void msgUnregistWorkThread();
int msgDefaultThreadRun();
// Starts a thread, whose object is deleted when it ends. Null if it could not start.
chThreadLocal* msgLaunchCallbackWorkThread(const char* name, int (*callback)(msgObject&), int flag = -1);
int chCreateThread(void* (*body)(void*), void* argument);      // without messages

// TM_TIMER with this id comes to the calling thread every `ms` until it is killed. threadTimer.h is easier.
int timerSetThreadTimer(uintptr_t id, int ms);
int timerKillThreadTimer(uintptr_t id);
int msgSendMsgToThread(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam);
