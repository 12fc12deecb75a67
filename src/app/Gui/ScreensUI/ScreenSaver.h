// Pictures over the whole screen while nobody uses the phone.
#pragma once

void screenSaver_Check();                       // called every second without a call: starts the screen saver if due
void screenSaver_Postpone();                    // on user activity
bool screenSaver_End();                         // on a key press or a change of screen; true: it was on
