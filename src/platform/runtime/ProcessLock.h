#pragma once
#include "etlLock.h"

// Holds a lock that all processes share, by its name.
class ProcessLock {
public:
    explicit ProcessLock(const char* name)
    {
        m_vMutex.Create(name);
        m_vMutex.Lock();
    }
    ~ProcessLock() { m_vMutex.Unlock(); }
    ProcessLock(const ProcessLock&) = delete;
    ProcessLock& operator=(const ProcessLock&) = delete;

private:
    chMutex m_vMutex;
};
