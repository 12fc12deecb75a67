#pragma once
#include <cstdint>
#include <string>

std::string standin_get(const char* section, const char* key, const char* fallback);
void standin_set(const char* section, const char* key, const char* value);
void standin_record(const char* format, ...);                             // line end added
void standin_exp_event(int module, int kind, int row, int column);        // event of the expansion port, from any process
void standin_bt_event(uint32_t event, const char* mac);                   // event of the Bluetooth stack, inside phoneui
