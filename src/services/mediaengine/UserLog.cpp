#include "UserLog.h"
#include <sys/stat.h>
#include <sys/time.h>
#include <unistd.h>
#include <cerrno>
#include <cstdarg>
#include <cstring>
#include "EngineLog.h"

CUserLog& CUserLog::OfThisThread()
{
    thread_local CUserLog log;
    return log;
}

CUserLog::CUserLog()
    : m_name("/tmp/usrlog_pid" + std::to_string(getpid()) + "_tid" + std::to_string(gettid()))
{
    Open();
}

CUserLog::~CUserLog()
{
    if (m_file)
        fclose(m_file);
}

void CUserLog::Open()
{
    const std::string path = m_name + ".2.txt";
    m_file = fopen(path.c_str(), "we");
    if (m_file)
        return;
    EngineLog(LOG_ANY, 3, "Cannot open %s for writing %s\n", path.c_str(), strerror(errno));
    m_isOn = false;
}

void CUserLog::Write(const char* tag, const char* format, ...)
{
    if (m_file)
        Rotate();
    if (!m_file || !m_isOn)
        return;
    char text[129];
    va_list arguments;
    va_start(arguments, format);
    vsnprintf(text, sizeof(text), format, arguments);
    va_end(arguments);
    for (size_t length = strlen(text); length && text[length - 1] == '\n';)
        text[--length] = '\0';

    timeval now;
    gettimeofday(&now, nullptr);
    fprintf(m_file, "%010lu.%06lu pid:%d tid:%ld %s: %s\n", static_cast<unsigned long>(now.tv_sec),
            static_cast<unsigned long>(now.tv_usec), getpid(), static_cast<long>(gettid()), tag, text);
    fflush(m_file);
}

void CUserLog::Rotate()
{
    struct stat status;
    if (fstat(fileno(m_file), &status) != 0) {
        EngineLog(LOG_ANY, 3, "cannof fstat usrlog file\n");
        return;
    }
    if (status.st_size <= m_maxSize)
        return;
    fclose(m_file);
    rename((m_name + ".2.txt").c_str(), (m_name + ".1.txt").c_str());
    Open();
}
