// Phone resources and services. GUI thread.
#pragma once
#include <string>

enum PHFileType : int { PH_FILE_RING = 3 };

// Turns "Resource:Ring1.wav" into the path of the file, and returns it; a path without such a beginning stays as it is.
std::string CommonUnits_Hide2Real(std::string& path, PHFileType type);

// An item of the status bar.
void CommonUnits_AddStatus(int id, const std::string& text);
void CommonUnits_RemoveStatus(int id);

// The ring in a Bluetooth headset.
void Bluetooth_HSPlayRing();
void Bluetooth_HSStopRing();
