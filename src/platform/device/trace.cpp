/*
 * Turns each message whose level is not above g_level into one line for syslog and standard error.
 * The level is set in two steps: run_cmd_parse keeps the text of the option, and run_cmd_log_apply
 * reads the number from it.
 */
#include "trace.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <syslog.h>
#include <unistd.h>
#include "DeviceLib.h"
#include "TextFormat.h"

static std::atomic<int> g_level{LOG_WARNING};

// The time as the phone's screen shows it.
static std::string LocalTime()
{
    const time_t now = netGetLocalTime();
    tm parts = {};
    char text[32];
    // The time is already local, so gmtime_r splits it without shifting it again.
    strftime(text, sizeof text, "%F %T ", gmtime_r(&now, &parts));
    return text;
}

static void Log(int module, int level, const char* format, va_list args)
{
    if (level > g_level)
        return;
    const int error = errno;                // callers may still need it
    std::string line =
        std::to_string(level) + " " + std::to_string(module) + " " + OnOneLine(FormatText(format, args)) + "\n";
    // Higher bits of a syslog priority select the facility, so the level is clamped to 0 to 7. The
    // "%s" keeps percent signs in the message from being read as formats.
    syslog(std::clamp(level, LOG_EMERG, LOG_DEBUG), "%s", line.c_str());
    line.insert(0, LocalTime());            // the system log adds its own time
    if (write(STDERR_FILENO, line.data(), line.size()) < 0) {
        // there is nowhere left to report it
    }
    errno = error;
}

void app_log(int module, int level, const char* format, ...)
{
    va_list args;
    va_start(args, format);
    Log(module, level, format, args);
    va_end(args);
}

void log_log(int module, int level, const char* format, ...)
{
    va_list args;
    va_start(args, format);
    Log(module, level, format, args);
    va_end(args);
}

int run_cmd_parse(RunCmdRecord* record, int argc, char** argv, int)
{
    for (int i = 1; i + 1 < argc; ++i) {
        if (strcmp(argv[i], "-l") != 0)
            continue;
        record->given = 1;
        // Points into argv, without a copy. The last "-l" wins.
        record->level = argv[++i];
    }
    return 0;
}

void run_cmd_log_apply(RunCmdRecord* record)
{
    const char* equals = record->level ? strrchr(record->level, '=') : nullptr;
    if (!equals)
        return;
    char* end;
    const long level = strtol(equals + 1, &end, 10);
    // Without digits, as in "ANY=", the level stays.
    if (end != equals + 1)
        g_level = static_cast<int>(level);
}
