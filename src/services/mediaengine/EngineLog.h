// The engine's log: eight modules with a level each and one sink. Any thread may write; one line is one write.
#pragma once
#include <cstdint>

enum LogModule { LOG_ANY, LOG_IMSC, LOG_IIPP, LOG_IAUD, LOG_IBSC, LOG_ICCU, LOG_IMIX, LOG_IMEM, LOG_MODULES };
enum LogSink { SINK_SYSLOG = 1, SINK_STDOUT = 2, SINK_FILE = 3 };
enum LogMode { LOG_TIME_STAMPS = 1, LOG_REOPEN = 2 };
using LogHook = void (*)(const char* line, int length);

void EngineLog(LogModule module, int level, const char* format, ...) __attribute__((format(printf, 3, 4)));

void EngineLogInit(const char* tag, int sink, int mode, const char* path, LogHook hook = nullptr);
int EngineLogSetLevel(int module, int level);   // LOG_ANY sets all; the previous level, or -1
int EngineLogSetLevel(const char* moduleName, int level);       // -EINVAL for an unknown name
int EngineLogLevel(int module);

// Require ends the engine unless `ok`, Panic always: a driver has failed or memory is exhausted. The start script
// restarts it. `source` names the module in the first log line; the second line has the real file and line number.
void Require(bool ok, const char* source, int line = __builtin_LINE(), const char* file = __builtin_FILE());
[[noreturn]] void Panic(const char* source, const char* text, int line = __builtin_LINE(),
                        const char* file = __builtin_FILE());

// A request to a kernel device, repeated while signals interrupt it.
int DeviceRequest(int fd, unsigned long request, uintptr_t argument);

// ---- Not called in this phone

int EngineLogSetSink(int sink, const char* path);
const char* EngineLogModuleName(int module);
