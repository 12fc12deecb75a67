// State and record of the stand-ins for hardware and outside programs, shared by all processes of the private root.
// For the platform layer, tests and start scripts; never for the phone's own code.
#pragma once
#include <cstdint>
#include <string>

// Settings in "/tmp/standin/state.ini", read from the file at each use:
//   [device] hwversion = 28.0.0.0    hardware version
//            handset = down          "up": lifted
//   [exp0] kinds =                   modules at the start, from the phone outwards: 0 KMX1, 1 KMX2, 5 KMX3,
//                                    2 wireless headset
//   [network] link = 1               0: the WAN cable is out, for netkeeper
//             real = 0               1: what netkeeper does to the network is done, not only recorded
//   [bt] adapter = 0                 1: plugged in
//        devices =                   headsets in range: MAC,NAME,PIN MAC,NAME ...; without a PIN they pair at once
//        paired =                    their MACs
//   [sip]                            "sipctl" lists them
//   [autop] result = 1 0             of a provisioning run: 1 success, then 1 when it reboots the phone
// Sound comes from "/tmp/standin/mic" and goes to "/tmp/standin/speaker", files or pipes of 16-bit samples at 8000 Hz.
std::string standin_get(const char* section, const char* key, const char* fallback);
void standin_set(const char* section, const char* key, const char* value);

// Appends one line to "/tmp/standin/record"; the line end is added, others in the text become blanks.
[[gnu::format(printf, 1, 2)]] void standin_record(const char* format, ...);

// ---- Not called in this phone

// Event of the expansion port, from any process; kinds as in ExpEvent. Lost when no process has the port open.
void standin_exp_event(int module, int kind, int row, int column);

// Event of the Bluetooth stack, a BT_EVENT, inside the process that called bt_init.
void standin_bt_event(uint32_t event, const char* mac);
