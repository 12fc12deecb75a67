// The stand-ins simulate hardware and outside programs on a PC. Here are their settings, and the record of what they
// were asked to do. All processes of the private root share both.
//
// Screens also record what they show: "./phone soak" and benchmarks read it. Otherwise this file is for the platform
// layer, tests and start scripts only, since a device has no stand-ins ("On a device" in docs/architecture.md).
#pragma once
#include <cstdint>
#include <string>

// Settings in "/tmp/standin/state.ini" with their defaults, read at each use. To plug in a key module write "[exp0]"
// and below it "kinds = 0", and start the phone again.
//   [device] hwversion = 28.0.0.0    hardware version
//            handset = down          "up": lifted
//   [exp0] kinds =                   modules at the start, from the phone outwards: 0 KMX1, 1 KMX2, 5 KMX3,
//                                    2 wireless headset
//   [network] link = 1               0: the WAN cable is out, for netkeeper
//             real = 0               1: netkeeper really changes the network; 0: that is only recorded
//   [bt] adapter = 0                 1: a Bluetooth adapter is plugged in
//        devices =                   headsets in range: MAC,NAME,PIN MAC,NAME ...; without a PIN they pair at once
//        paired =                    MACs of the paired ones
//   [sip]                            "sipctl" lists and sets them
//   [autop] result = 1 0             of a provisioning run: 1 success, 0 failure; then 1: it reboots the phone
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
