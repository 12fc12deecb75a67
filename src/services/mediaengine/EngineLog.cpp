#include "EngineLog.h"
#include <algorithm>
#include <cerrno>
#include <cstdarg>
#include <cstdlib>
#include "DeviceLib.h"
#include "ModuleLog.h"
#include "kdev.h"

namespace {
CModuleLog& TheLog()
{
    static auto& log =
        *new CModuleLog({"????", {"ANY", "IMSC", "IIPP", "IAUD", "IBSC", "ICCU", "IMIX", "IMEM"}, 384, true});
    return log;
}

unsigned OptionOf(int sink)
{
    switch (sink) {
        case SINK_SYSLOG: return CModuleLog::SYSTEM_LOG;
        case SINK_STDOUT: return CModuleLog::CONSOLE;
        case SINK_FILE: return CModuleLog::LOG_FILE;
        default: return 0;
    }
}
}

void EngineLog(LogModule module, int level, const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    TheLog().Write(module, level, format, arguments);
    va_end(arguments);
}

void EngineLogInit(const char* tag, int sink, int mode, const char* path, LogHook hook)
{
    const unsigned time = mode & LOG_TIME_STAMPS ? CModuleLog::TIME : 0;
    const unsigned reopen = mode & LOG_REOPEN ? 0 : CModuleLog::OPEN_ONCE;
    CModuleLog::SetClock(netGetLocalTime);
    TheLog().SetTag(tag);
    TheLog().Reset(OptionOf(sink) | time | reopen, hook, path);
    EngineLog(LOG_ANY, 0, "%-4.4s log :type=%d,time=%d,E=%d,W=%d,N=%d,I=%d,D=%d\n", tag ? tag : "????", sink,
              mode & LOG_TIME_STAMPS, 3, 4, 5, 6, 7);
}

int EngineLogSetSink(int sink, const char* path)
{
    if (!OptionOf(sink))
        return -EINVAL;
    const unsigned options = TheLog().Options();
    if (!(options & OptionOf(sink)))
        TheLog().SetSinks((options & ~CModuleLog::ALL_SINKS) | OptionOf(sink), path);
    return 0;
}

int EngineLogSetLevel(int module, int level)
{
    const int before = EngineLogLevel(module);
    TheLog().SetLevel(module, std::clamp(level, 0, 7));
    return before;
}

int EngineLogSetLevel(const char* moduleName, int level)
{
    return TheLog().SetLevel(moduleName, std::clamp(level, 0, 7));
}

int EngineLogLevel(int module) { return TheLog().Level(module); }
const char* EngineLogModuleName(int module) { return TheLog().Name(module); }

[[noreturn]] static void End(const char* file, int line)
{
    EngineLog(LOG_ANY, 0, "at %s:%d\n", file, line);
    abort();
}

void Require(bool ok, const char* source, int line, const char* file)
{
    if (ok)
        return;
    EngineLog(LOG_ANY, 0, "Function Failed[%-16s:%-4d]\n", source, line);
    End(file, line);
}

void Panic(const char* source, const char* text, int line, const char* file)
{
    EngineLog(LOG_ANY, 0, "Panic[%-16s:%-4d]:%s\n", source, line, text);
    End(file, line);
}

int DeviceRequest(int fd, unsigned long request, uintptr_t argument)
{
    int result;
    do
        result = g_kdev.ioctl(fd, request, argument);
    while (result < 0 && errno == EINTR);
    return result;
}
