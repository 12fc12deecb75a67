/*
 * Builds log records and passes them to the system log or a file, to the console and to a
 * callback. Write drops what is above the level of its module and formats the text before it takes
 * the mutex; then it adds the origin, truncates the record and delivers it. Levels are atomic and
 * are read without the mutex, while tag, options and output change only under it. An output that
 * fails is reopened once per record, unless OPEN_ONCE is set.
 */
#include "ModuleLog.h"
#include <fcntl.h>
#include <strings.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/un.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <ctime>

namespace {

constexpr int kFirstLevel = 4;
// The index is the level. Equal widths keep the texts aligned.
constexpr const char* kLevels[] = {"<0+emerg >", "<1+alert >", "<2+crit  >", "<3+error >", "<4+warnin>",
                                   "<5+notice>", "<6+info  >", "<7+debug >", "<8+detail>", "<9+anydbg>"};

// Pads or cuts: "NET" becomes "NET " and "testing" becomes "test".
std::string FourCharacters(std::string text)
{
    text.resize(4, ' ');
    return text;
}

// Cuts to five characters first and then at a blank: "Net work" becomes "Net w" and then "Net".
// The fifth character keeps "diskettes" from matching "DISK".
std::string NormalizedName(const char* name)
{
    const std::string text = std::string(name).substr(0, 5);
    return text.substr(0, text.find(' '));
}

std::string Formatted(const char* format, va_list arguments)
{
    // Each vsnprintf uses up its argument list, so the measuring pass gets a copy.
    va_list measured;
    va_copy(measured, arguments);
    const int length = vsnprintf(nullptr, 0, format, measured);
    va_end(measured);
    // A format error gives a negative length and thus an empty text.
    std::string text(std::max(length, 0), '\0');
    vsnprintf(text.data(), text.size() + 1, format, arguments);
    return text;
}

// Replaces line breaks, so that a peer cannot forge log records. Keeps the last one, which ends the record.
void ReplaceLineBreaks(std::string& text)
{
    const auto isLineEnd = [](char c) { return c == '\r' || c == '\n'; };
    if (!text.empty())
        std::replace_if(text.begin(), text.end() - 1, isLineEnd, ' ');
}

std::atomic<time_t (*)()> g_clock{[] { return time(nullptr); }};

std::string TimeStamp()
{
    timespec now;
    time_t seconds;
    // The seconds and the fraction come from two calls. If a second began between them, 01.999
    // could be shown for 00.999 and be followed by 01.003, a step back. So both are read again.
    do {
        clock_gettime(CLOCK_REALTIME_COARSE, &now); // the clock that time() reads
        seconds = g_clock.load()();
    } while (time(nullptr) != now.tv_sec);      // a new second has begun in between
    // The clock's value is shown without a time zone conversion.
    tm parts{};
    char stamp[32], fraction[8];
    strftime(stamp, sizeof stamp, "%F %T", gmtime_r(&seconds, &parts));
    snprintf(fraction, sizeof fraction, ".%03d ", int(now.tv_nsec / 1000000 % 1000));
    return std::string(stamp) + fraction;
}

// A truncated record keeps its line end. Otherwise the next record would continue its line.
void Truncate(std::string& record, size_t longest)
{
    // With a limit of 100, a longer record that ends in a line break becomes 99 of its bytes and
    // the line break.
    if (record.size() <= longest)
        return;
    const char last = record.back();
    record.resize(longest);
    if (last == '\n')
        record.back() = last;
}

int ConnectSystemLog(int patience)
{
    const int log = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    // Splits milliseconds into seconds and microseconds: 1500 becomes 1 s and 500000 µs. A send
    // that waits longer fails with EAGAIN.
    const timeval wait{patience / 1000, patience % 1000 * 1000};
    setsockopt(log, SOL_SOCKET, SO_SNDTIMEO, &wait, sizeof wait);
    const sockaddr_un address{AF_UNIX, "/dev/log"};
    if (connect(log, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        return log;
    close(log);
    return -1;
}

}

void CModuleLog::SetClock(time_t (*clock)()) { g_clock = clock; }

CModuleLog::CModuleLog(const Form& form) : m_form(form), m_levels(form.modules.size()), m_tag(FourCharacters(form.tag))
{
    SetAllLevels(kFirstLevel);
}

void CModuleLog::Start(const char* tag, unsigned options, Callback callback)
{
    // Start takes no file name, so LOG_FILE and OPEN_ONCE are masked out.
    Reset(options & (SYSTEM_LOG | CONSOLE | TIME), callback);
    if (options & SYSTEM_LOG)
        SetTag(tag);
    Tell("%s log :sys=%d,cons=%d,time=%d,E=%d,W=%d,N=%d,I=%d,D=%d\n", tag ? tag : m_form.tag,
         (options & SYSTEM_LOG) != 0, (options & CONSOLE) != 0, (options & TIME) != 0, 3, 4, 5, 6, 7);
}

void CModuleLog::Reset(unsigned options, Callback callback, const char* file)
{
    SetAllLevels(kFirstLevel);
    SetSinks(options, file);
    // Locks only now, because SetSinks takes the same mutex, which is not recursive.
    std::lock_guard lock(m_mutex);
    m_callback = callback;
}

void CModuleLog::SetSinks(unsigned options, const char* file)
{
    // Closing and reopening under one lock keeps a writer from meeting a closed output or options
    // that do not fit it.
    std::lock_guard lock(m_mutex);
    Close();
    m_options = options;
    m_file = file ? file : "";
    Open();
}

void CModuleLog::SetTag(const char* tag)
{
    std::lock_guard lock(m_mutex);
    m_tag = FourCharacters(tag ? tag : m_form.tag);
}

unsigned CModuleLog::Options() const
{
    std::lock_guard lock(m_mutex);
    return m_options;
}

const char* CModuleLog::Name(int module) const
{
    // The cast turns a negative number into a huge one, so one comparison refuses both ends of the
    // range.
    return size_t(module) < m_levels.size() ? m_form.modules[module] : nullptr;
}

int CModuleLog::Level(int module) const
{
    return size_t(module) < m_levels.size() ? m_levels[module].load() : -1;
}

int CModuleLog::SetLevel(int module, int level)
{
    if (!Name(module))
        return -1;
    // Logged with level 0 before the change, so a lower new level does not suppress it.
    Tell("%s=%d\n", Name(module), level);
    if (module != 0)
        return m_levels[module].exchange(level);
    SetAllLevels(level);
    return 0;
}

int CModuleLog::SetLevel(const char* name, int level)
{
    for (size_t module = 0; name && module < m_levels.size(); ++module) {
        if (strcasecmp(NormalizedName(name).c_str(), NormalizedName(m_form.modules[module]).c_str()) == 0)
            return SetLevel(int(module), level);
    }
    return -EINVAL;
}

void CModuleLog::SetAllLevels(int level)
{
    for (auto& each : m_levels)
        each = level;
}

void CModuleLog::Tell(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    Write(0, 0, format, arguments);
    va_end(arguments);
}

void CModuleLog::Write(int module, int level, const char* format, va_list arguments)
{
    // Name has to come first, since it also guards the index into m_levels.
    if (!Name(module) || level < 0 || size_t(level) >= std::size(kLevels) || level > m_levels[module])
        return;
    // Saved before anything can change it. Formatting comes next, so "%m" still shows the caller's
    // error.
    const int error = errno; // callers may still need it
    std::string text = Formatted(format, arguments);
    ReplaceLineBreaks(text);
    std::unique_lock lock(m_mutex);
    // Asks for the process number each time, so a forked child logs its own.
    const std::string origin = m_tag + "[" + std::to_string(getpid()) + "]: ";
    std::string record = origin + FourCharacters(Name(module)) + kLevels[level] + " ";
    record += (m_options & TIME ? TimeStamp() : "") + text;
    Truncate(record, m_form.longestRecord);
    if (m_options & (SYSTEM_LOG | LOG_FILE))
        Deliver(record);
    // The console omits the tag and the process number.
    if (m_options & CONSOLE)
        Print(level, record.substr(origin.size()));
    // Copied under the lock but called after it, so a callback may itself write to this log or
    // change its settings without a deadlock.
    const Callback callback = m_callback;
    lock.unlock();
    if (callback)
        callback(record.c_str(), int(record.size()));
    errno = error;
}

void CModuleLog::Print(int level, const std::string& record) const
{
    const char* colour = level < 4 ? "\33[1;31m" : level == 4 ? "\33[1;33m" : "";
    const std::string shown = m_form.isColoured ? colour + record + "\33[0m" : record;
    fflush(stdout); // earlier output comes first
    // Repeats only a write that a signal interrupted before any output.
    while (write(STDOUT_FILENO, shown.data(), shown.size()) < 0 && errno == EINTR) {
    }
}

void CModuleLog::Deliver(const std::string& record)
{
    if (Send(record))
        return;
    // The other end may have restarted, so one new connection is tried. If the second attempt
    // fails too, the record is dropped.
    Close();
    if (m_options & OPEN_ONCE)
        return;
    Open();
    Send(record);
}

// False when the output has to be opened again.
bool CModuleLog::Send(const std::string& record)
{
    if (m_options & LOG_FILE)
        return write(m_output, record.data(), record.size()) >= 0;
    // Once a send has waited in vain, later ones do not wait, so a hanging system log costs the
    // patience only once. The first success restores the waiting. A full queue does not count as a
    // broken connection.
    const bool isSent = send(m_output, record.data(), record.size(), MSG_NOSIGNAL | (m_hangs ? MSG_DONTWAIT : 0)) >= 0;
    m_hangs = !isSent && errno == EAGAIN;
    return isSent || m_hangs;
}

void CModuleLog::Open()
{
    // A failed open leaves a negative descriptor. The next delivery then fails as well and leads
    // back here, unless OPEN_ONCE is set.
    if (m_options & LOG_FILE)
        m_output = open(m_file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
    else if (m_options & SYSTEM_LOG)
        m_output = ConnectSystemLog(m_form.patience);
}

void CModuleLog::Close()
{
    if (m_output >= 0)
        close(m_output);
    // Without this, a later record could go to another file that has been given the same number.
    m_output = -1;
}

void CModuleLog::PrintState() const
{
    std::lock_guard lock(m_mutex);
    printf("log ident    : %s \n", m_tag.c_str());
    printf("log syslog   : %d log_fd:%d\n", (m_options & SYSTEM_LOG) != 0, m_output);
    printf("log console  : %d \n", (m_options & CONSOLE) != 0);
    printf("log time     : %d \n", (m_options & TIME) != 0);
    printf("log redir_cb : %p \n", reinterpret_cast<void*>(m_callback));
    for (size_t module = 0; module < m_levels.size(); ++module)
        printf("log log_level: %s=%d\n", m_form.modules[module], m_levels[module].load());
}
