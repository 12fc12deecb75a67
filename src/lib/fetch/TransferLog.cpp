#include <strings.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <array>
#include <atomic>
#include <cstdio>
#include <string>
#include "fetch.h"

static const char* const kModules[] = {"DANY", "DMEM", "DCMN", "HTTP", "TFTP", "FTP ", "DLNC"};
static const char* const kLevels[] = {"<0+emerg >", "<1+alert >", "<2+crit  >", "<3+error >", "<4+warnin>",
                                      "<5+notice>", "<6+info  >", "<7+debug >", "<8+detail>", "<9+anydbg>"};
static const unsigned kModuleCount = std::size(kModules);
static const unsigned kLevelCount = std::size(kLevels);
static const int kFirstLevel = 4;
static const size_t kLongestRecord = 384;

// Any thread logs, and without a lock: a record is one datagram and one write to the console.
static std::array<std::atomic<char>, 4> g_tag{'s', 'l', 'o', 'g'};
static std::array<std::atomic<int>, kModuleCount> g_levels{kFirstLevel, kFirstLevel, kFirstLevel, kFirstLevel,
                                                           kFirstLevel, kFirstLevel, kFirstLevel};
static std::atomic<unsigned> g_sinks{LIBD_CONSOLE};
static std::atomic<int> g_socket{-1};
static std::atomic<libd_log_callback> g_callback{nullptr};

static int OpenSystemLog()
{
    const int log = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const sockaddr_un address{AF_UNIX, "/dev/log"};
    if (log < 0 || connect(log, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        return log;
    close(log);
    return -1;
}

static void Reset(unsigned sinks, libd_log_callback callback)
{
    for (auto& level : g_levels)
        level = kFirstLevel;
    const int old = g_socket.exchange(-1);
    if (old >= 0)
        close(old);
    g_sinks = sinks;
    g_callback = callback;
}

static void SetTag(std::string tag)
{
    tag.resize(g_tag.size(), ' ');
    for (size_t i = 0; i < tag.size(); i++)
        g_tag[i] = tag[i];
}

int libd_log_init(const char* tag, unsigned flags, libd_log_callback callback)
{
    Reset(flags, callback);
    if (flags & LIBD_SYSLOG) {
        SetTag(tag ? tag : "slog");
        g_socket = OpenSystemLog();
    }
    libd_log(LIBD_ANY, 0, "%s log :sys=%d,cons=%d,time=%d,E=%d,W=%d,N=%d,I=%d,D=%d\n", tag ? tag : "slog",
             !!(flags & LIBD_SYSLOG), !!(flags & LIBD_CONSOLE), !!(flags & LIBD_TIME), LIBD_ERROR, LIBD_WARNING,
             LIBD_NOTICE, LIBD_INFO, LIBD_DEBUG);
    return 0;
}

void libd_log_exit()
{
    Reset(LIBD_CONSOLE, nullptr);
}

int libd_log_get(unsigned module)
{
    return module < kModuleCount ? g_levels[module].load() : -1;
}

const char* libd_log_name(unsigned module)
{
    return module < kModuleCount ? kModules[module] : nullptr;
}

int libd_log_set(unsigned module, int level)
{
    if (module >= kModuleCount)
        return -1;
    libd_log(LIBD_ANY, 0, "%s=%d\n", kModules[module], level);
    if (module != LIBD_ANY)
        return g_levels[module].exchange(level);
    for (auto& each : g_levels)
        each = level;
    return 0;
}

// What counts of a module's name: its first five characters, up to a blank.
static std::string ComparedName(const char* name)
{
    const std::string text = std::string(name).substr(0, 5);
    return text.substr(0, text.find(' '));
}

int libd_log_set2(const char* name, int level)
{
    for (unsigned module = 0; name && module < kModuleCount; module++) {
        if (strcasecmp(ComparedName(name).c_str(), ComparedName(kModules[module]).c_str()) == 0)
            return libd_log_set(module, level);
    }
    return -22;
}

timeval curlx_tvnow()
{
    timeval now;
    gettimeofday(&now, nullptr);
    return now;
}

static std::string TimeStamp()
{
    const timeval now = curlx_tvnow();
    char stamp[16];
    snprintf(stamp, sizeof stamp, "%03d.%03d.%03d:", int(now.tv_sec % 1000), int(now.tv_usec / 1000),
             int(now.tv_usec % 1000));
    return stamp;
}

static void WriteRecord(const std::string& record, size_t moduleAt)
{
    const unsigned sinks = g_sinks;
    const int log = g_socket;
    if ((sinks & LIBD_SYSLOG) && log >= 0)
        send(log, record.data(), record.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    if (sinks & LIBD_CONSOLE) {
        fwrite(record.data() + moduleAt, 1, record.size() - moduleAt, stdout);
        fflush(stdout);
    }
    if (const libd_log_callback callback = g_callback)
        callback(record.c_str(), int(record.size()));
}

void libd_vlog(int module, int level, const char* format, va_list arguments)
{
    if (unsigned(module) >= kModuleCount || unsigned(level) >= kLevelCount || level > g_levels[module])
        return;
    std::string record(g_tag.begin(), g_tag.end());
    record += "[" + std::to_string(getpid()) + "]: ";
    const size_t moduleAt = record.size();
    record.append(kModules[module]).append(kLevels[level]).append(" ");
    if (g_sinks & LIBD_TIME)
        record += TimeStamp();

    char message[kLongestRecord];
    vsnprintf(message, sizeof message, format, arguments);
    record += message;
    record.resize(std::min(record.size(), kLongestRecord));
    WriteRecord(record, moduleAt);
}

void libd_log(int module, int level, const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    libd_vlog(module, level, format, arguments);
    va_end(arguments);
}

int dl_log_init(unsigned flags, libd_log_callback callback)
{
    return libd_log_init("LIBD", flags, callback);
}

int dl_set_log_module_level(unsigned module, int level)
{
    return libd_log_set(module, level);
}

void dl_set_log_level(unsigned level)
{
    static const int levels[] = {7, 6, 4, 3};
    libd_log_set(LIBD_ANY, level < std::size(levels) ? levels[level] : 5);
}

// Callers still set these two; records go to the sinks of dl_log_init only.
void dl_set_log_callback(libd_log_callback) {}
void dl_set_log_cb_printf(int (*)(const char* format, ...)) {}
