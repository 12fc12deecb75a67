// Pictures over the whole screen while nobody uses the phone.
#pragma once

void screenSaver_Check();                       // every second while the idle screen is on top: begins when it is time
void screenSaver_End();                         // somebody uses the phone, or it has something to show
