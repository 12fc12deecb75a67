#include "netkeeperLog.h"
#include <strings.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/un.h>
#include <unistd.h>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <iterator>
#include <mutex>
#include <string>

namespace {

constexpr size_t kLongestLine = 382;
constexpr int kDefaultLevel = 4;

// The last name is there for the empty text, which so names no module that could be set.
constexpr const char* kModules[] = {"ANY ", "MEM ", "NKPR", ""};

constexpr const char* kLevels[] = {"<0+emerg >", "<1+alert >", "<2+crit  >", "<3+error >", "<4+warnin>",
                                   "<5+notice>", "<6+info  >", "<7+debug >", "<8+detail>", "<9+anydbg>"};

class Log {
public:
    void Open(const char* ident, unsigned flags, LogRedirect redirect)
    {
        std::lock_guard lock(m_mutex);
        Reset();
        m_syslog = flags & LOG_SINK_SYSLOG;
        m_console = flags & LOG_SINK_CONSOLE;
        m_time = flags & LOG_SINK_TIME;
        m_redirect = redirect;
        if (!m_syslog)
            return;
        m_ident = ident ? ident : "slog";
        m_ident.resize(4, ' ');
        Connect();
    }

    void Close()
    {
        std::lock_guard lock(m_mutex);
        Reset();
    }

    bool Passes(int module, int level) const { return level <= m_levels[module]; }
    int Level(int module) const { return m_levels[module]; }
    int SetLevel(int module, int level) { return m_levels[module].exchange(level); }

    void Write(int module, int level, const std::string& text)
    {
        std::unique_lock lock(m_mutex);
        if (!m_syslog && !m_console)
            return;
        const std::string origin = m_ident + "[" + std::to_string(getpid()) + "]: ";
        std::string line = origin + kModules[module] + kLevels[level] + " " + (m_time ? TimeStamp() : "") + text;
        line.resize(std::min(line.size(), kLongestLine));
        if (m_syslog)
            WriteSyslog(line);
        if (m_console)
            WriteConsole(level, line.substr(origin.size()));
        const LogRedirect redirect = m_redirect;
        lock.unlock();
        if (redirect)
            redirect(line.c_str(), static_cast<int>(line.size()));
    }

    void Dump()
    {
        std::lock_guard lock(m_mutex);
        printf("log ident    : %s \n", m_ident.c_str());
        printf("log syslog   : %d log_fd:%d\n", m_syslog, m_socket);
        printf("log console  : %d \n", m_console);
        printf("log time     : %d \n", m_time);
        printf("log redir_cb : %p \n", reinterpret_cast<void*>(m_redirect));
        for (int module = 0; module < LOG_MODULE_COUNT; ++module)
            printf("log log_level: %s=%d\n", kModules[module], Level(module));
    }

private:
    void Reset()
    {
        Disconnect();
        for (auto& level : m_levels)
            level = kDefaultLevel;
        m_syslog = false;
        m_console = true;
        m_time = false;
        m_redirect = nullptr;
    }

    void Connect()
    {
        sockaddr_un address{};
        address.sun_family = AF_UNIX;
        strcpy(address.sun_path, "/dev/log");
        m_socket = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        if (m_socket >= 0 && connect(m_socket, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
            Disconnect();
    }

    void Disconnect()
    {
        if (m_socket >= 0)
            close(m_socket);
        m_socket = -1;
    }

    void WriteSyslog(const std::string& line)
    {
        if (m_socket < 0)
            Connect();
        if (m_socket >= 0 && send(m_socket, line.data(), line.size(), MSG_NOSIGNAL) < 0)
            Disconnect();
    }

    static void WriteConsole(int level, const std::string& line)
    {
        const char* colour = level <= 3 ? "\33[1;31m" : level == 4 ? "\33[1;33m" : "";
        const std::string coloured = colour + line + "\33[0m";
        fwrite(coloured.data(), 1, coloured.size(), stdout);
        fflush(stdout);
    }

    static std::string TimeStamp()
    {
        timeval now;
        gettimeofday(&now, nullptr);
        char text[32];
        snprintf(text, sizeof text, "%03d.%03d.%03d:", static_cast<int>(now.tv_sec % 1000),
                 static_cast<int>(now.tv_usec / 1000), static_cast<int>(now.tv_usec % 1000));
        return text;
    }

    std::mutex m_mutex;
    std::atomic<int> m_levels[LOG_MODULE_COUNT] = {kDefaultLevel, kDefaultLevel, kDefaultLevel};
    std::string m_ident = "slog";
    int m_socket = -1;
    bool m_syslog = false, m_console = true, m_time = false;
    LogRedirect m_redirect = nullptr;
};

// Never destroyed: other threads may log until the very end.
Log& TheLog()
{
    static Log& log = *new Log;
    return log;
}

bool IsModule(int module) { return module >= 0 && module < LOG_MODULE_COUNT; }

std::string Formatted(const char* format, va_list arguments)
{
    char text[kLongestLine + 1];
    const int length = vsnprintf(text, sizeof text, format, arguments);
    return length < 0 ? "" : text;
}

// What counts of a module's name: five characters at most, up to a blank.
std::string ModuleKey(const char* name)
{
    const std::string key(name, strnlen(name, 5));
    return key.substr(0, key.find(' '));
}

}

int libd_log_init(const char* ident, unsigned flags, LogRedirect redirect)
{
    TheLog().Open(ident, flags, redirect);
    libd_log(LOG_MODULE_ANY, 0, "%s log :sys=%d,cons=%d,time=%d,E=%d,W=%d,N=%d,I=%d,D=%d\n", ident ? ident : "slog",
             (flags & LOG_SINK_SYSLOG) != 0, (flags & LOG_SINK_CONSOLE) != 0, (flags & LOG_SINK_TIME) != 0, 3, 4, 5, 6,
             7);
    return 0;
}

int libd_log_exit()
{
    TheLog().Close();
    return 0;
}

int libd_log_get(int module) { return IsModule(module) ? TheLog().Level(module) : -1; }

const char* libd_log_name(int module) { return IsModule(module) ? kModules[module] : nullptr; }

int libd_log_set(int module, int level)
{
    if (!IsModule(module))
        return -1;
    libd_log(LOG_MODULE_ANY, 0, "%s=%d\n", kModules[module], level);
    if (module != LOG_MODULE_ANY)
        return TheLog().SetLevel(module, level);
    for (int each = 0; each < LOG_MODULE_COUNT; ++each)
        TheLog().SetLevel(each, level);
    return 0;
}

int libd_log_set2(const char* name, int level)
{
    const std::string key = ModuleKey(name);
    for (size_t module = 0; module < std::size(kModules); ++module)
        if (strcasecmp(key.c_str(), ModuleKey(kModules[module]).c_str()) == 0)
            return libd_log_set(static_cast<int>(module), level);
    return -22;
}

void libd_vlog(int module, int level, const char* format, va_list arguments)
{
    if (!IsModule(module) || level < 0 || level > 9 || !TheLog().Passes(module, level))
        return;
    TheLog().Write(module, level, Formatted(format, arguments));
}

void libd_log(int module, int level, const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    libd_vlog(module, level, format, arguments);
    va_end(arguments);
}

void libd_log_dump() { TheLog().Dump(); }

void LogSourceLine(int level, const char* file, int line, const char* format, ...)
{
    if (!TheLog().Passes(LOG_MODULE_NKPR, level))
        return;
    va_list arguments;
    va_start(arguments, format);
    const std::string text = Formatted(format, arguments);
    va_end(arguments);
    const char* folder = strrchr(file, '/');
    libd_log(LOG_MODULE_NKPR, level, "[%-16s:%-4d]%s", folder ? folder + 1 : file, line, text.c_str());
}
