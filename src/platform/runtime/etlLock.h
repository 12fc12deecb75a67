#pragma once
#include <mutex>

namespace ETL_BaseHelper {
class chCriticalSection {
public:
    void Lock() { m_vMutex.lock(); }
    void Unlock() { m_vMutex.unlock(); }
private:
    std::recursive_mutex m_vMutex;
};
class chMutex {
public:
    bool Create(const char* name);
    void Lock();
    void Unlock();
    void Close();
};
class chMapFile {};
template <class Object, class Map, class Mutex> class ipcObjectFrame {
public:
    static Object* getObject() { static Object object; return &object; }
};
}
namespace ETL_MsgQueueHelper {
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
