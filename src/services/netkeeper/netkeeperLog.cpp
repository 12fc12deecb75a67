#include "netkeeperLog.h"
#include <algorithm>
#include <cstring>
#include <string>
#include "DeviceLib.h"
#include "ModuleLog.h"

namespace {

CModuleLog& TheLog()
{
    static auto& log = *new CModuleLog({"slog", {"ANY ", "MEM ", "NKPR"}, 382, true});
    return log;
}

std::string Padded(std::string text, size_t width)
{
    text.resize(std::max(text.size(), width), ' ');
    return text;
}

}

int libd_log_init(const char* ident, unsigned flags, LogRedirect redirect)
{
    const bool hasSink = flags & (LOG_SINK_SYSLOG | LOG_SINK_CONSOLE);    // a callback alone gets nothing
    CModuleLog::SetClock(netGetLocalTime);
    TheLog().Start(ident, flags, hasSink ? redirect : nullptr);
    return 0;
}

int libd_log_exit()
{
    TheLog().Reset(LOG_SINK_CONSOLE, nullptr);
    return 0;
}

int libd_log_get(int module) { return TheLog().Level(module); }

const char* libd_log_name(int module) { return TheLog().Name(module); }

int libd_log_set(int module, int level) { return TheLog().SetLevel(module, level); }

int libd_log_set2(const char* name, int level)
{
    const bool isEmpty = strcspn(name, " ") == 0;    // returns -1, unlike an unknown name
    return isEmpty ? -1 : TheLog().SetLevel(name, level);
}

void libd_vlog(int module, int level, const char* format, va_list arguments)
{
    TheLog().Write(module, level, format, arguments);
}

void libd_log(int module, int level, const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    libd_vlog(module, level, format, arguments);
    va_end(arguments);
}

void libd_log_dump() { TheLog().PrintState(); }

void LogSourceLine(int level, const char* file, int line, const char* format, ...)
{
    if (level > libd_log_get(LOG_MODULE_NKPR))
        return;
    const std::string origin = "[" + Padded(file, 16) + ":" + Padded(std::to_string(line), 4) + "]";
    va_list arguments;
    va_start(arguments, format);
    libd_vlog(LOG_MODULE_NKPR, level, (origin + format).c_str(), arguments);
    va_end(arguments);
}
