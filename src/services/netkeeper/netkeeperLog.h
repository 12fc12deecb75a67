// The daemon's log: a line passes when its level is not above its module's. Any thread.
#pragma once
#include <cstdarg>

enum { LOG_MODULE_ANY, LOG_MODULE_MEM, LOG_MODULE_NKPR, LOG_MODULE_COUNT };
enum LOG_SINK { LOG_SINK_SYSLOG = 1, LOG_SINK_CONSOLE = 2, LOG_SINK_TIME = 4 };
using LogRedirect = void (*)(const char* line, int length);

int libd_log_init(const char* ident, unsigned flags, LogRedirect redirect);
int libd_log_get(int module);                        // -1: no such module
int libd_log_set(int module, int level);             // the previous level; 0 for module 0, which sets all; or -1
int libd_log_set2(const char* name, int level);      // the same by name; -22: no such module
void libd_vlog(int module, int level, const char* format, va_list arguments) __attribute__((format(printf, 3, 0)));
void libd_log(int module, int level, const char* format, ...) __attribute__((format(printf, 3, 4)));

// NKPR_INFO("The MAC is %s\n", text) writes the line with its source file and line.
void LogSourceLine(int level, const char* file, int line, const char* format, ...)
    __attribute__((format(printf, 4, 5)));
#define NKPR_ERROR(...) LogSourceLine(3, __FILE_NAME__, __LINE__, __VA_ARGS__)
#define NKPR_WARNING(...) LogSourceLine(4, __FILE_NAME__, __LINE__, __VA_ARGS__)
#define NKPR_NOTICE(...) LogSourceLine(5, __FILE_NAME__, __LINE__, __VA_ARGS__)
#define NKPR_INFO(...) LogSourceLine(6, __FILE_NAME__, __LINE__, __VA_ARGS__)
#define NKPR_DEBUG(...) LogSourceLine(7, __FILE_NAME__, __LINE__, __VA_ARGS__)

// ---- Not called in this phone

int libd_log_exit();
const char* libd_log_name(int module);               // null: no such module
void libd_log_dump();
