#include <sys/time.h>
#include <iterator>
#include "ModuleLog.h"
#include "fetch.h"

static CModuleLog& TheLog()
{
    static auto& log = *new CModuleLog({"slog", {"DANY", "DMEM", "DCMN", "HTTP", "TFTP", "FTP ", "DLNC"}, 384, false});
    return log;
}

int libd_log_init(const char* tag, unsigned flags, libd_log_callback callback)
{
    TheLog().Start(tag, flags & (LIBD_SYSLOG | LIBD_CONSOLE | LIBD_TIME), callback);
    return 0;
}

void libd_log_exit()
{
    TheLog().Reset(LIBD_CONSOLE, nullptr);
}

int libd_log_get(unsigned module)
{
    return TheLog().Level(int(module));
}

const char* libd_log_name(unsigned module)
{
    return TheLog().Name(int(module));
}

int libd_log_set(unsigned module, int level)
{
    return TheLog().SetLevel(int(module), level);
}

int libd_log_set2(const char* name, int level)
{
    return TheLog().SetLevel(name, level);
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

timeval curlx_tvnow()
{
    timeval now;
    gettimeofday(&now, nullptr);
    return now;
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
    static const int kLevels[] = {7, 6, 4, 3};
    libd_log_set(LIBD_ANY, level < std::size(kLevels) ? kLevels[level] : 5);
}

// Callers still set these callbacks, but records only go to the sinks chosen by dl_log_init.
void dl_set_log_callback(libd_log_callback) {}
void dl_set_log_cb_printf(int (*)(const char* format, ...)) {}
