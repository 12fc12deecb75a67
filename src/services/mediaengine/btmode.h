#pragma once

// Sound path to a Bluetooth headset, through the system's Bluetooth audio service.
void btmode_set();
void btmode_unset();
