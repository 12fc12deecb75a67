#include "EngineLog.h"
#include <fcntl.h>
#include <strings.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/un.h>
#include <unistd.h>
#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <string>
#include "kdev.h"

namespace {
constexpr int kLineMax = 384;
constexpr const char* kModules[LOG_MODULES] = {"ANY", "IMSC", "IIPP", "IAUD", "IBSC", "ICCU", "IMIX", "IMEM"};
constexpr const char* kLevels[] = {"<0+emerg >", "<1+alert >", "<2+crit  >", "<3+error >",
                                   "<4+warnin>", "<5+notice>", "<6+info  >", "<7+debug >"};

struct LogState {
    char tag[5] = "????";
    std::string path;
    LogHook hook = nullptr;
    std::atomic<int> mode{0};
    std::atomic<int> type{SINK_STDOUT};
    std::atomic<bool> isOpen{false};
    std::atomic<uint8_t> levels[LOG_MODULES];
    std::mutex opening;
    int fd = -1;    // syslog or file; keeps its number once it has one, so that no writer meets a reused descriptor

    LogState() { std::fill(std::begin(levels), std::end(levels), 4); }
};

LogState& state()
{
    static LogState* log = new LogState;    // outlives every thread that still writes
    return *log;
}

int connectSyslog()
{
    const int fd = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);    // a stuck log must not stop a call
    const sockaddr_un address{AF_UNIX, "/dev/log"};
    if (fd >= 0 && connect(fd, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0)
        return fd;
    close(fd);
    return -1;
}

// Called with the opening lock held.
void openSink(LogState& log)
{
    if (log.type == SINK_STDOUT)
        return;
    const int fd = log.type == SINK_SYSLOG ? connectSyslog()
                                           : open(log.path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
    if (fd < 0)
        return;
    if (log.fd < 0) {
        log.fd = fd;
    } else {
        dup3(fd, log.fd, O_CLOEXEC);
        close(fd);
    }
    log.isOpen = true;
}

bool sinkIsOpen(LogState& log)
{
    if (log.isOpen)
        return true;
    if (!(log.mode & LOG_REOPEN))
        return false;
    std::lock_guard<std::mutex> guard(log.opening);
    if (!log.isOpen)
        openSink(log);
    return log.isOpen;
}

void writeToScreen(int level, const char* text, int length)
{
    const char* colour = level < 4 ? "\33[1;31m" : level == 4 ? "\33[1;33m" : "";
    char line[kLineMax + 16];
    const int size = snprintf(line, sizeof(line), "%s%.*s\33[0m", colour, length, text);
    if (write(STDOUT_FILENO, line, size) < 0)
        return;    // there is nowhere left to say so
}

void writeLine(LogState& log, int level, const char* line, int length, int prefix)
{
    if (log.type == SINK_STDOUT)
        writeToScreen(level, line + prefix, length - prefix);
    else if (sinkIsOpen(log) && write(log.fd, line, length) < 0)
        log.isOpen = false;
    if (log.hook)
        log.hook(line, length);
}

int timeStamp(char* out, size_t size)
{
    timeval now;
    gettimeofday(&now, nullptr);
    return snprintf(out, size, "%03d.%03d.%03d:", static_cast<int>(now.tv_sec % 1000),
                    static_cast<int>(now.tv_usec / 1000), static_cast<int>(now.tv_usec % 1000));
}
}

void engineLog(LogModule module, int level, const char* format, ...)
{
    const int error = errno;    // for %m
    LogState& log = state();
    if (level > log.levels[module])
        return;
    char line[kLineMax];
    const int prefix = snprintf(line, sizeof(line), "%s[%d]: ", log.tag, getpid());
    int length = prefix + snprintf(line + prefix, sizeof(line) - prefix, "%-4s%s ", kModules[module], kLevels[level]);
    if (log.mode & LOG_TIME_STAMPS)
        length += timeStamp(line + length, sizeof(line) - length);
    va_list arguments;
    va_start(arguments, format);
    errno = error;
    length += vsnprintf(line + length, sizeof(line) - length, format, arguments);
    va_end(arguments);
    if (length >= kLineMax) {
        length = kLineMax;
        line[kLineMax - 1] = '\n';
    }
    writeLine(log, level, line, length, prefix);
    errno = error;
}

void engineLogInit(const char* tag, int sink, int mode, const char* path, LogHook hook)
{
    LogState& log = state();
    snprintf(log.tag, sizeof(log.tag), "%-4s", tag ? tag : "????");
    log.hook = hook;
    log.mode = mode;
    std::fill(std::begin(log.levels), std::end(log.levels), 4);
    log.type = 0;
    engineLogSetSink(sink, path);
    engineLog(LOG_ANY, 0, "%s log :type=%d,time=%d,E=%d,W=%d,N=%d,I=%d,D=%d\n", log.tag, sink,
              mode & LOG_TIME_STAMPS, 3, 4, 5, 6, 7);
}

int engineLogSetSink(int sink, const char* path)
{
    if (sink < SINK_SYSLOG || sink > SINK_FILE)
        return -22;
    LogState& log = state();
    std::lock_guard<std::mutex> guard(log.opening);
    if (sink == log.type)
        return 0;
    log.path = path ? path : "";
    log.type = sink;
    log.isOpen = false;
    openSink(log);
    return 0;
}

int engineLogSetLevel(int module, int level)
{
    if (module < 0 || module >= LOG_MODULES)
        return -1;
    level = std::clamp(level, 0, 7);
    LogState& log = state();
    const int old = log.levels[module];
    if (module == LOG_ANY)
        std::fill(std::begin(log.levels), std::end(log.levels), level);
    else
        log.levels[module] = level;
    engineLog(LOG_ANY, 5, "%s=%d\n", kModules[module], level);
    return old;
}

int engineLogSetLevel(const char* moduleName, int level)
{
    const std::string name(moduleName, std::min<size_t>(strcspn(moduleName, " "), 5));
    for (int module = 0; module < LOG_MODULES; ++module)
        if (strcasecmp(name.c_str(), kModules[module]) == 0)
            return engineLogSetLevel(module, level);
    return -22;
}

int engineLogLevel(int module)
{
    return module >= 0 && module < LOG_MODULES ? state().levels[module].load() : -1;
}

const char* engineLogModuleName(int module)
{
    return module >= 0 && module < LOG_MODULES ? kModules[module] : nullptr;
}

void must(bool ok, const char* source, int line)
{
    if (ok)
        return;
    engineLog(LOG_ANY, 0, "Function Failed[%-16s:%-4d]\n", source, line);
    abort();
}

void panic(const char* source, const char* text, int line)
{
    engineLog(LOG_ANY, 0, "Panic[%-16s:%-4d]:%s\n", source, line, text);
    abort();
}

int deviceRequest(int fd, unsigned long request, uintptr_t argument)
{
    int result;
    do
        result = g_kdev.ioctl(fd, request, argument);
    while (result < 0 && errno == EINTR);
    return result;
}
