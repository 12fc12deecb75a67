// A job that runs on a worker thread and comes back with its result to the thread that waits for it.
//
// An action is deleted with its last reference. References are held by its creator, its worker and its queued result.
// Once the action runs, its creator may release it at any time.
#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <utility>
#include "etlMessage.h"

namespace NS_TA {

class chObject {
public:
    virtual ~chObject();
    int AddRef();
    int Release();                              // the last release deletes the object, if CreateObject has made it
    void SetCreatFlag(bool made) { m_created = made; }

    // ---- Not called in this phone

    int DestroyObject() { return Release(); }

private:
    std::atomic<int> m_nReferCount{0};
    std::atomic<bool> m_created{false};
};

// Makes an action of any kind. It has one reference, which the caller must release.
template <class Object, class... Arguments>
Object* CreateObject(Arguments&&... arguments)
{
    auto* object = new Object(std::forward<Arguments>(arguments)...);
    object->SetCreatFlag(true);
    object->AddRef();
    return object;
}

class chReferObject {
public:
    explicit chReferObject(chObject* object) : m_object(object)
    {
        if (m_object)
            m_object->AddRef();
    }
    chReferObject(const chReferObject& other) : chReferObject(other.m_object) {}
    chReferObject& operator=(const chReferObject&) = delete;
    ~chReferObject()
    {
        if (m_object)
            m_object->Release();
    }
    chObject* data() const { return m_object; }

private:
    chObject* m_object;
};

enum TaskActionErrorType : int {                // or the server's status, such as HTTP 404: 1 to 501
    TA_SUCCESS = 0, TA_PROTOCOL_NOT_SUPPORTED = 22, TA_SERVER_NOT_TRUSTED = 23, TA_TOO_LARGE = 24,
    TA_NOT_CONNECTED = 25,                      // nothing has reached the server
    TA_NO_MEMORY = 40, TA_EMPTY_PATH = 42, TA_OPEN_FILE = 43, TA_NOTHING_TO_WRITE = 44, TA_EMPTY_FILE = 45,
    TA_NO_UPLOAD = 46, TA_LDAP_NOT_BOUND = 55, TA_LDAP_EMPTY_NUMBER = 56, TA_LDAP_SEARCH = 57, TA_LDAP_NO_RESULT = 59,
    TA_LDAP_NO_WRITE = 60, TA_NOTHING_TO_SEARCH = 70, TA_URL_NO_ANSWER = 73, TA_URL_NOT_OK = 74,
    TA_URL_OTHER_ANSWER = 75, TA_URL_TIMEOUT = 76,
    TA_NOT_RUN = 80                             // also for failures without a code of their own
};

enum TaskActionRequestType : int {              // chooses the worker
    TA_LOCAL_FILE = 1, TA_NETWORK_FILE = 2, TA_LDAP = 3, TA_RING_FILE = 4, TA_CONTACT_SEARCH = 5,
    TA_CONTACT_SEARCH2 = 6, TA_REMOTE_CONTACT_SEARCH = 8, TA_XML_BROWSER = 9, TA_CONTACT_SAVE = 10,
    TA_CALL_PICTURE = 11, TA_REMOTE_PHONEBOOK = 12
};

class CTaskActionCallbackBase;
class Delivery;

class CTaskAction : public chObject {
public:
    explicit CTaskAction(int requestType = 0) : m_requestType(requestType) {}
    virtual bool Exec() = 0;

    int GetRequestType() const { return m_requestType; }
    TaskActionErrorType GetTaskActionErrorType() const { return m_errorType; }
    void SetTaskActionErrorType(TaskActionErrorType type) { m_errorType = type; }
    bool IsOperationSucceed() const { return m_errorType == TA_SUCCESS; }
    bool IsRead() const { return m_read; }
    void SetRead(bool read) { m_read = read; }
    bool IsSync() const { return m_sync; }      // runs inside TaskAction_ExecAction, and sends no result
    void SetSync(bool sync) { m_sync = sync; }

    // The receiver of the result; null once it is destroyed. Setting null cancels even a result that is on its way.
    CTaskActionCallbackBase* GetCallback() const;
    void SetCallback(CTaskActionCallbackBase* callback);
    void SendResult();

    // Cancels the action for good: no result arrives, a queued action does not run, a running download is aborted.
    void Cancel();
    bool IsCancelled() const { return m_cancelled; }

protected:
    bool Fail(TaskActionErrorType type)
    {
        m_errorType = type;
        return false;
    }

private:
    const int m_requestType;
    // An action may be prepared for its next run while a worker is still busy with the last one.
    std::atomic<TaskActionErrorType> m_errorType{TA_NOT_RUN};
    std::atomic<bool> m_read{true};
    std::atomic<bool> m_sync{true};
    std::atomic<bool> m_cancelled{false};
    mutable std::mutex m_deliveryMutex;                 // locked before the mutex in Delivery
    std::shared_ptr<Delivery> m_delivery;               // queue of the receiver; null: no receiver
};

// Receives results on the thread that created it, and must be destroyed there.
class CTaskActionCallbackBase : public chMsgProcesser, public chObject {
public:
    CTaskActionCallbackBase();
    ~CTaskActionCallbackBase() override;

    virtual void OnTaskActionCallback(CTaskAction* action) = 0;

    int TryThreadMessage(msgObject& msg) override;

    // ---- Not called in this phone

    chThreadLocal* GetCallBackThread() const { return m_thread; }
    void SetCallBackThread(chThreadLocal* thread) { m_thread = thread; }
    void SendMessageToCallingThread(CTaskAction* action);

private:
    friend class CTaskAction;
    friend class Delivery;
    std::atomic<chThreadLocal*> m_thread;       // null on a thread that gets no messages
    const std::shared_ptr<Delivery> m_delivery;
};

}
