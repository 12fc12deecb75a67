#include "standin.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include "TextFormat.h"
#include "etlFile.h"
#include "etlIni.h"

static const char* const kFolder = "/tmp/standin";
static const char* const kState = "/tmp/standin/state.ini";
static const char* const kRecord = "/tmp/standin/record";

std::string standin_get(const char* section, const char* key, const char* fallback)
{
    return static_cast<const char*>(etlGetRegistryString(kState, section, key, fallback));
}

void standin_set(const char* section, const char* key, const char* value)
{
    pathCreateDirectory(kFolder);
    etlSetRegistryString(kState, section, key, value);
}

void standin_record(const char* format, ...)
{
    va_list args;
    va_start(args, format);
    const std::string line = OnOneLine(FormatText(format, args)) + "\n";
    va_end(args);

    pathCreateDirectory(kFolder);
    const int fd = open(kRecord, O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
    const bool written = fd >= 0 && flock(fd, LOCK_EX) == 0 &&
                         write(fd, line.data(), line.size()) == static_cast<ssize_t>(line.size());
    ETL_TraceHelper::etlWarningMessage(written, __FILE__, __LINE__, "not recorded: %s", line.c_str());
    if (fd >= 0)
        close(fd);
}
