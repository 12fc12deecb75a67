// Message boxes over the current screen. One without a time limit closes when another screen comes up.
#pragma once
#include <QString>

enum POPUPBOX_TYPE   { POPUPBOX_NOTE = 0, POPUPBOX_WARNING = 1 };
enum POPUPBOX_RESULT { POPUPBOX_REMOVED = 0, POPUPBOX_OK = 1, POPUPBOX_CANCEL = 2, POPUPBOX_TIMEOUT = 3 };

// Runs the event loop until the box closes: other objects may have been deleted when it returns. OK and soft key 1
// press button1. Cancel and soft key 4 press button2, labelled "Cancel" if it is empty. If only button2 has a label, OK
// presses it, too. timeMs 0: no time limit.
POPUPBOX_RESULT MsgBox_PopupMessageBox(QString title, QString text, POPUPBOX_TYPE type, int timeMs,
                                       QString button1, QString button2);

bool MsgBox_Ask(const QString& title, const QString& question, const QString& yes);    // the other key is "Cancel"

// Returns at once. The box has an "OK" and closes by itself after some seconds.
void MsgBox_Tell(const QString& title, const QString& text);

// Closes all boxes. The functions that wait for their answers return `result`.
void MsgBox_RemoveAllPopupBox(int result);
void MsgBox_RemovePopupBox(const QString& title, int result);           // the uppermost with this title

// ---- Not called in this phone

void MsgBox_RemoveTopPopupBox(int result);
