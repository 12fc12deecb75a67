// Holds a lock that all processes share, by its name.
#pragma once
#include "etlLock.h"

class ProcessLock {
public:
    explicit ProcessLock(const char* name)
    {
        m_mutex.Create(name);
        m_mutex.Lock();
    }
    ~ProcessLock() { m_mutex.Unlock(); }
    ProcessLock(const ProcessLock&) = delete;
    ProcessLock& operator=(const ProcessLock&) = delete;

private:
    chMutex m_mutex;
};
