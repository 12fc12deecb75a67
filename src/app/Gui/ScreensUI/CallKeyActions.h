// What the phone's keys for calls do next, and to whom (PressGuard.h). Those of the screen tell it themselves.
#pragma once

struct DataLogic2UI;

void callKeyActions_Update(const DataLogic2UI& front);
void callKeyActions_Refresh();                  // the voice has moved, something was typed, or a page covers the call
