#pragma once
#include <cstdint>
#include <functional>

namespace ETL_MsgQueueHelper {

class msgObject {
public:
    uint32_t id;
    uintptr_t wParam;
    intptr_t lParam;
    int lResult = 0;

    msgObject(uint32_t id, uintptr_t wParam, intptr_t lParam, int size = 0, const void* data = nullptr);
    void* GetExtraData();
    int GetExtraSize();
    int ReplyMessage(int value);
};

class chMsgProcesser {
public:
    virtual int TryThreadMessage(msgObject& msg);
    virtual ~chMsgProcesser();
};

class chMsgQueue {
public:
    msgObject* read_message();
};
void FreeMessage(msgObject* msg);

class chThreadBase : public chMsgProcesser {
public:
    bool PostThreadMsg(uint32_t id, uintptr_t wParam, intptr_t lParam);
    bool PostThreadMsgEx(uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data);
    chMsgQueue* getMsgQueue();
    unsigned GetTaskId() const;
};

class chThreadLocal : public chThreadBase {
public:
    explicit chThreadLocal(const char* name, int (*callback)(msgObject&) = nullptr);
    int TryThreadMessage(msgObject& msg) override;
    ~chThreadLocal() override;
    virtual int AfterThreadLaunched();
    virtual int BeforeThreadShutdown();
    virtual int DefaultProcessMessage(msgObject& msg);

    int Run();
    bool ProcessOne(int waitMs = 0);
    int GetQueueFd();
    bool IsCalledByThisThread();
    bool SendProxyMessage(uint32_t id, uintptr_t wParam, intptr_t lParam, chMsgProcesser* receiver,
                          int (chMsgProcesser::*handler)(msgObject&) = nullptr);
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
};
}
using ETL_MsgQueueHelper::msgObject, ETL_MsgQueueHelper::chMsgProcesser, ETL_MsgQueueHelper::chMsgQueue,
    ETL_MsgQueueHelper::FreeMessage, ETL_MsgQueueHelper::chThreadBase, ETL_MsgQueueHelper::chThreadLocal,
    ETL_MsgQueueHelper::chThreadRemote, ETL_MsgQueueHelper::chProcessLocal, ETL_MsgQueueHelper::chThreadTimer;

chProcessLocal* uCSystemShareHelpergetGlobalObject();
unsigned etlGetCurrentTaskId();

unsigned msgGetThreadByName(const char* name);
int msgPostMsgToThread(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam);
int msgPostMsgToThreadEx(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data);
int msgSendMsgToThread(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam);
int msgSendMsgToThreadTimeoutEx(unsigned thread, uint32_t id, uintptr_t wParam, intptr_t lParam, int size,
                                const void* data, int milliseconds);
int msgBroadpostThreadMsg(uint32_t id, uintptr_t wParam, intptr_t lParam);
int msgBroadpostThreadMsgEx(uint32_t id, uintptr_t wParam, intptr_t lParam, int size, const void* data);

int msgRegistWorkThread(const char* name, int (*callback)(msgObject&));
void msgUnregistWorkThread();
int msgDefaultThreadRun();
chThreadLocal* msgLaunchCallbackWorkThread(const char* name, int (*callback)(msgObject&), int flag = -1);
int chCreateThread(void* (*body)(void*), void* argument);

int timerSetThreadTimer(uintptr_t id, int ms);
int timerKillThreadTimer(uintptr_t id);
