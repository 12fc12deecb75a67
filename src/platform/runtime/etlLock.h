// Locks between threads and between processes, and memory that processes share by name.
#pragma once
#include <memory>
#include <mutex>

namespace ETL_BaseHelper {
class chCriticalSection {
public:
    // ---- Not called in this phone

    void Lock() { m_vMutex.lock(); }
    void Unlock() { m_vMutex.unlock(); }

private:
    std::recursive_mutex m_vMutex;
};
struct NamedLock;

// A lock between processes. The same thread may take it again, also through another chMutex of that name; a holder
// that dies releases it.
class chMutex {
public:
    bool Create(const char* name);
    void Lock();
    void Unlock();
    void Close();

private:
    NamedLock* m_lock = nullptr;
};
class chMapFile {};
template <class Object, class Map, class Mutex> class ipcObjectFrame {
public:
    static Object* getObject() { static Object object; return &object; }
};
}
namespace ETL_MsgQueueHelper {
// Memory that all processes share under a name until the last of them ends. A new block is filled with zeros.
class chSystemNamedObject {
public:
    static void* GetNamedObject(const char* name, int size, bool* created = nullptr);
    static void* FindNamedObject(const char* name);
    static void Lock();
    static void Unlock();
};
}
using ETL_BaseHelper::chCriticalSection, ETL_BaseHelper::chMutex;
using chNamedObjectManager = ETL_MsgQueueHelper::chSystemNamedObject;
