// Buttons on the screen that are keys of the phone.
#pragma once

class QAbstractButton;

// Makes the button a key of the phone. It acts on the press, not on the release, since by then a call may have changed
// what the key does.
void keyButton_Connect(QAbstractButton* button, int key);
