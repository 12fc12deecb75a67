// What a headset changes on the phone. Any thread may call; all is done on the GUI thread, in this order, and nobody
// waits for it.
#pragma once
#include <cstdint>

void PhoneSide_ShowBluetooth(bool on);          // its status item
void PhoneSide_HeadsetConnected();
void PhoneSide_HeadsetGone(bool bluetoothOn);
void PhoneSide_PressHeadsetKey();               // takes a call, or the talk off the headset
void PhoneSide_PressRedialKey();                // calls on the headset
void PhoneSide_ReportIfNoCall();                // answered by BT_MSG_NO_CALL, or not at all

constexpr uint32_t BT_MSG_NO_CALL = 0xA67;      // P to "bluetooththread"
