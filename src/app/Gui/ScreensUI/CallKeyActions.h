// Tells the press guards (PressGuard.h) what the phone's call keys do next. Soft keys and rows do so themselves.
#pragma once

struct DataLogic2UI;

void callKeyActions_Update(const DataLogic2UI& front);
void callKeyActions_Refresh();                  // after a change of voice channel, typed text or covering page
