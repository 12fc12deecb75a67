// Pictures over the whole screen while nobody uses the phone.
#pragma once

void screenSaver_Check();                       // every second without a call: begins when it is time
bool screenSaver_End();                         // somebody uses the phone, or it has something to show; true: it was on
