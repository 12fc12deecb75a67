#pragma once
#include <cstdio>
#include <string>

// A log file of the calling thread's own: "/tmp/usrlog_pidPID_tidTID.2.txt", and ".1.txt" with what came before.
class CUserLog {
public:
    static CUserLog& OfThisThread();
    ~CUserLog();

    void Write(const char* tag, const char* format, ...) __attribute__((format(printf, 3, 4)));
    void Enable(bool on) { m_vIsOn = on; }
    void SetMaxSize(long bytes) { m_vMaxSize = bytes; }

private:
    CUserLog();
    void Open();
    void Rotate();

    const std::string m_vName;
    FILE* m_vFile = nullptr;
    bool m_vIsOn = true;
    long m_vMaxSize = 1048576;
};
