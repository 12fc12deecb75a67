// The phone's log: one line for each call, to the system log and to standard error. Any thread may call.
#pragma once
#include <cstdint>

// Levels: 3 error, 4 warning, 6 information, 7 debug. Lines above the level of the process, 4 at start, are dropped.
[[gnu::format(printf, 3, 4)]] void app_log(int module, int level, const char* format, ...);
[[gnu::format(printf, 3, 4)]] void log_log(int module, int level, const char* format, ...);     // for the web pages

struct RunCmdRecord { uintptr_t given, reserved1; const char* level; uintptr_t reserved3; };     // zeroed by the caller

int run_cmd_parse(RunCmdRecord* record, int argc, char** argv, int zero);   // takes "-l TEXT" from the command line; 0
void run_cmd_log_apply(RunCmdRecord* record);               // "ANY =7" sets the level of this process to 7
