// State and record of the stand-ins for hardware and outside programs, shared by all processes of the private root.
// For the platform layer, tests and start scripts; never for the phone's own code.
#pragma once
#include <cstdint>
#include <string>

// Settings in "/tmp/standin/state.ini", read from the file at each use.
std::string standin_get(const char* section, const char* key, const char* fallback);
void standin_set(const char* section, const char* key, const char* value);

// Appends one line to "/tmp/standin/record"; the line end is added, others in the text become blanks.
[[gnu::format(printf, 1, 2)]] void standin_record(const char* format, ...);

// Event of the expansion port, from any process; kinds as in ExpEvent. Lost when no process has the port open.
void standin_exp_event(int module, int kind, int row, int column);

// Event of the Bluetooth stack, a BT_EVENT, inside the process that called bt_init.
void standin_bt_event(uint32_t event, const char* mac);
