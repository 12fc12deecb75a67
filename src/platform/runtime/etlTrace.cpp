#include <mutex>
#include <string>
#include <fcntl.h>
#include <unistd.h>
#include "TextFormat.h"
#include "etlBase.h"

namespace {

// Writes to the files PREFIX-1.log to PREFIX-COUNT.log in turn, or to standard error.
class Trace {
public:
    void Redirect(const char* prefix, long size, int count)
    {
        std::lock_guard lock(m_mutex);
        m_prefix = prefix ? prefix : "";
        m_size = size * 100000;
        m_count = count;
        m_file = 0;
        if (m_fd != STDERR_FILENO)
            close(m_fd);
        m_fd = STDERR_FILENO;
        if (count > 0 && !m_prefix.empty())
            OpenNext();
    }

    void Write(const std::string& line)
    {
        std::lock_guard lock(m_mutex);
        if (m_fd != STDERR_FILENO && m_written + static_cast<long>(line.size()) > m_size && m_written > 0)
            OpenNext();
        m_written += static_cast<long>(line.size());
        if (write(m_fd, line.data(), line.size()) < 0) {
            // there is nowhere left to report it
        }
    }

private:
    void OpenNext()
    {
        if (m_fd != STDERR_FILENO)
            close(m_fd);
        m_file = m_file % m_count + 1;
        m_written = 0;
        m_fd = open((m_prefix + "-" + std::to_string(m_file) + ".log").c_str(),
                    O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
        if (m_fd < 0)
            m_fd = STDERR_FILENO;
    }

    std::mutex m_mutex;
    std::string m_prefix;
    long m_size = 0, m_written = 0;
    int m_count = 0, m_file = 0, m_fd = STDERR_FILENO;
};

Trace& GetTrace()
{
    static auto* trace = new Trace;         // never destroyed: static objects log in their destructors
    return *trace;
}

void WriteLine(const std::string& begin, const char* format, va_list args)
{
    GetTrace().Write(begin + FormatText(format, args) + "\n");
}

}

void RedirectToFileTrace(const char* prefix, int size, int count) { GetTrace().Redirect(prefix, size, count); }

namespace ETL_TraceHelper {

void etlErrorMessage(bool condition, const char* file, int line, const char* text)
{
    if (!condition)
        GetTrace().Write(std::string("error ") + file + ":" + std::to_string(line) + " " + (text ? text : "") + "\n");
}

void etlWarningMessage(bool condition, const char* file, int line, const char* format, ...)
{
    if (condition)
        return;
    va_list args;
    va_start(args, format);
    WriteLine(std::string("warning ") + file + ":" + std::to_string(line) + " ", format ? format : "", args);
    va_end(args);
}

void etlTrace(int level, const char* format, ...)
{
    va_list args;
    va_start(args, format);
    WriteLine("trace " + std::to_string(level) + " ", format ? format : "", args);
    va_end(args);
}

}
