// Pictures over the whole screen while nobody uses the phone.
#pragma once

void screenSaver_Check();                       // called every second without a call: starts it after the set time
void screenSaver_Postpone();                    // somebody uses the phone
bool screenSaver_End();                         // on a key press or a change of screen; true: it was on
