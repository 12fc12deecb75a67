// The phone's log: one line for each call, to the system log and, with the time, to standard error. Any thread may
// call.
#pragma once
#include <cstdint>

// The module that logs, the first argument of app_log
enum LOG_MODULE : int {
    MODULE_WEB = 2, MODULE_TALK = 3, MODULE_CONTACTS = 6, MODULE_SETTINGS = 8, MODULE_LINES = 11,
    MODULE_ACTION_URL = 12, MODULE_ANYWHERE = 14, MODULE_FEATURES = 16, MODULE_CALL_CENTER = 17,
    MODULE_PARKING = 19, MODULE_PHONEKIT = 22, MODULE_KEYS = 27, MODULE_AWAY = 29, MODULE_VOICE = 38,
    MODULE_XML_BROWSER = 39, MODULE_XML_SCREENS = 40, MODULE_XSI = 41, MODULE_WIZARD = 42,
    MODULE_WIZARD_SCREENS = 43, MODULE_BACKLIGHT = 52, MODULE_SHARED_LINES = 53, MODULE_LAMPS = 56,
    MODULE_TASKS = 58
};

// Levels: 3 error, 4 warning, 6 information, 7 debug. Lines above the level of the process, 4 at start, are dropped.
[[gnu::format(printf, 3, 4)]] void app_log(int module, int level, const char* format, ...);
[[gnu::format(printf, 3, 4)]] void log_log(int module, int level, const char* format, ...);     // for the web pages

struct RunCmdRecord { uintptr_t given, reserved1; const char* level; uintptr_t reserved3; };     // zeroed by the caller

int run_cmd_parse(RunCmdRecord* record, int argc, char** argv, int zero);   // takes "-l TEXT" from the command line; 0
void run_cmd_log_apply(RunCmdRecord* record);               // "ANY =7" sets the level of this process to 7
