// Pictures over the whole screen while nobody uses the phone.
#pragma once

void screenSaver_Check();                       // every second without a call: begins when it is time
void screenSaver_Postpone();                    // somebody uses the phone
bool screenSaver_End();                         // by a key, or there is something to show; true: it was on
