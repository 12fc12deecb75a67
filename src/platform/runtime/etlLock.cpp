/*
 * Builds locks and shared memory between processes from files in the runtime folder. A NamedLock
 * joins a recursive mutex for threads with a file lock for processes, and chMutex only points to
 * one. Named objects are mapped files; a shared lock on each file shows other processes that it is
 * in use. The table of mapped objects is used under one NamedLock of its own.
 */
#include "etlLock.h"
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <map>
#include <string>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include "Wire.h"
#include "etlBase.h"

namespace {

int OpenShared(const char* kind, const char* name, bool make = true)
{
    // Slashes are replaced so that the name stays a single file in the folder; "a/b" and "a_b"
    // therefore mean the same file.
    std::string entry(name);
    for (char& c : entry)
        if (c == '/')
            c = '_';
    const std::string path = ETL_MsgQueueHelper::RuntimeFolder() + "/" + kind + "." + entry;
    return open(path.c_str(), O_RDWR | O_CLOEXEC | (make ? O_CREAT : 0), 0600);
}

void FileLock(int fd, int operation)
{
    // A signal can interrupt the wait. Without the retry the caller would go on without the lock.
    while (flock(fd, operation) != 0 && errno == EINTR) {
    }
}

}

namespace ETL_BaseHelper {

// File locks do not exclude threads of the same process, so these take the mutex first.
struct NamedLock {
    explicit NamedLock(int fd) : fd(fd) {}

    // Gives one object per name, since a second descriptor of the same file would have a lock of
    // its own and a thread could block itself. A failed open leaves the entry null, so the next
    // call tries again.
    static NamedLock* Get(const char* name)
    {
        static std::mutex mutex;
        static auto* locks = new std::map<std::string, NamedLock*>;
        std::lock_guard lock(mutex);
        NamedLock*& entry = (*locks)[name];
        if (!entry) {
            const int fd = OpenShared("lock", name);
            if (fd < 0)
                return nullptr;
            entry = new NamedLock(fd);
        }
        return entry;
    }

    void Lock()
    {
        mutex.lock();
        // File locks do not count: an inner unlock would already free the file. So only the
        // outermost level touches it, and after Lock, Lock, Unlock the depth is 1 and the file
        // still locked.
        if (depth++ == 0)
            FileLock(fd, LOCK_EX);
    }
    void Unlock()
    {
        // The mutex goes last, as it protects depth.
        if (--depth == 0)
            FileLock(fd, LOCK_UN);
        mutex.unlock();
    }

    const int fd;
    std::recursive_mutex mutex;
    int depth = 0;
};

bool chMutex::Create(const char* name)
{
    m_lock = name && *name ? NamedLock::Get(name) : nullptr;
    return m_lock != nullptr;
}

void chMutex::Lock()
{
    etlErrorMessage(m_lock != nullptr, __FILE__, __LINE__, "m_lock != NULL");
    if (m_lock)
        m_lock->Lock();
}

void chMutex::Unlock()
{
    if (m_lock)
        m_lock->Unlock();
}

void chMutex::Close() { m_lock = nullptr; }

}

namespace ETL_MsgQueueHelper {
namespace {

struct Object {
    void* memory;
    int fd;                                     // holds a shared lock as long as this process has the object
};

ETL_BaseHelper::NamedLock& ObjectsLock()
{
    static auto* lock = ETL_BaseHelper::NamedLock::Get("SystemNamedObjects");
    if (!lock) {
        fprintf(stderr, "%s: cannot lock shared objects: %s\n", RuntimeFolder().c_str(), strerror(errno));
        _exit(1);
    }
    return *lock;
}

std::map<std::string, Object>& Objects()
{
    static auto* objects = new std::map<std::string, Object>;
    return *objects;
}

// Call it with ObjectsLock() held. If the file can be locked exclusively, no process uses the object.
void* Map(const char* name, int size, bool make, bool* created)
{
    const auto known = Objects().find(name);
    if (known != Objects().end())
        return known->second.memory;
    const int fd = OpenShared("object", name, make);
    if (fd < 0)
        return nullptr;
    // An unused file holds only remains of ended processes. With make it is cut to nothing and
    // extended again, which zeroes it; otherwise it counts as not found.
    const bool unused = flock(fd, LOCK_EX | LOCK_NB) == 0;
    // Allocates the disk space now: a later write into the mapped memory could not report a full disk.
    if (unused && (!make || ftruncate(fd, 0) != 0 || posix_fallocate(fd, 0, size) != 0)) {
        close(fd);
        return nullptr;
    }
    // Changing an exclusive lock to a shared one is not atomic, but ObjectsLock() keeps other
    // processes out of this function meanwhile.
    FileLock(fd, LOCK_SH);
    struct stat info {};
    fstat(fd, &info);
    // Maps the size of the file, not the requested one, so FindNamedObject can pass 0. If another
    // process made 100 bytes, a request for 60 succeeds here and one for 200 fails.
    void* memory = mmap(nullptr, info.st_size, PROT_READ | PROT_WRITE, MAP_SHARED, fd, 0);
    if (memory == MAP_FAILED || info.st_size < size) {
        if (memory != MAP_FAILED)
            munmap(memory, info.st_size);
        close(fd);
        return nullptr;
    }
    Objects()[name] = {memory, fd};
    if (created)
        *created = unused;
    return memory;
}

}

void* chSystemNamedObject::GetNamedObject(const char* name, int size, bool* created)
{
    if (created)
        *created = false;
    if (!name || !*name || size < 1)
        return nullptr;
    // The lock is recursive, so a caller may hold Lock() around this call and the filling of a new
    // block.
    Lock();
    void* memory = Map(name, size, true, created);
    Unlock();
    return memory;
}

void* chSystemNamedObject::FindNamedObject(const char* name)
{
    if (!name || !*name)
        return nullptr;
    Lock();
    void* memory = Map(name, 0, false, nullptr);
    Unlock();
    return memory;
}

void chSystemNamedObject::Lock() { ObjectsLock().Lock(); }
void chSystemNamedObject::Unlock() { ObjectsLock().Unlock(); }

}
