// What a headset changes on the phone. Any thread may call these functions. They run on the GUI thread, in order; the
// caller does not wait.
#pragma once
#include <cstdint>

void PhoneSide_ShowBluetooth(bool on);          // the status item of Bluetooth
void PhoneSide_HeadsetConnected();
void PhoneSide_HeadsetGone(bool bluetoothOn);
void PhoneSide_PressHeadsetKey();               // answers or begins a call, or ends the one on the headset
void PhoneSide_PressRedialKey();                // redials on the headset
void PhoneSide_ReportIfNoCall();                // sends BT_MSG_NO_CALL if there is no call

constexpr uint32_t BT_MSG_NO_CALL = 0xA67;      // posted to the thread "bluetooththread"
