// The PC's keyboard plays the phone's keys.
#pragma once

class QKeyEvent;

void pcKeyboard_Send(const QKeyEvent& event);   // keys without a meaning for the phone do nothing
