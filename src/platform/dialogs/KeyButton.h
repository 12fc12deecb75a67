// Buttons on the screen that are keys of the phone.
#pragma once

class QAbstractButton;

// The button is a key of the phone: it acts when it is pressed, not when it is let go, since by then a call may have
// given it another meaning.
void keyButton_Connect(QAbstractButton* button, int key);
