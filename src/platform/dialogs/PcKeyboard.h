// Turns key events of the PC's keyboard into keys of the phone.
#pragma once

class QKeyEvent;

void pcKeyboard_Send(const QKeyEvent& event);   // keys without a meaning for the phone do nothing
