// A log file for each thread: "/tmp/usrlog_pidPID_tidTID.2.txt", and ".1.txt" with the older records.
// Nothing in this phone writes one.
#pragma once
#include <cstdio>
#include <string>

class CUserLog {
public:
    static CUserLog& OfThisThread();
    ~CUserLog();

    void Write(const char* tag, const char* format, ...) __attribute__((format(printf, 3, 4)));
    void Enable(bool on) { m_isOn = on; }
    void SetMaxSize(long bytes) { m_maxSize = bytes; }

private:
    CUserLog();
    void Open();
    void Rotate();

    const std::string m_name;
    FILE* m_file = nullptr;
    bool m_isOn = true;
    long m_maxSize = 1048576;
};
