// What the phone's keys for calls do next, and to whom (Hand.h). Those of the screen tell it themselves.
#pragma once

struct DataLogic2UI;

void keyDeeds_Note(const DataLogic2UI& front);
void keyDeeds_NoteAgain();                      // the voice has moved, something was typed, or a page covers the call
