#pragma once
#include <cstdint>
struct RunCmdRecord { uintptr_t given, reserved1; const char* level; uintptr_t reserved3; };     // zeroed by the caller

void app_log(int module, int level, const char* format, ...);
void log_log(int module, int level, const char* format, ...);
int run_cmd_parse(RunCmdRecord* record, int argc, char** argv, int zero);
void run_cmd_log_apply(RunCmdRecord* record);
