// The brightness of the screen follows backlight events; the phone's backlight file ranks them. GUI thread.
#pragma once
#include "etlMessage.h"

enum BACK_LIGHT_TYPE : int {
    BACKLIGHT_RESET = 1,                        // user activity; always registered
    BACKLIGHT_ACCOUNT, BACKLIGHT_TALK, BACKLIGHT_NETWORK, BACKLIGHT_LIGHTEN, BACKLIGHT_MISSCALL, BACKLIGHT_FORWARDCALL
};

void backlight_Init();
void backlight_UnInit();

void backlight_RegisterEvent(BACK_LIGHT_TYPE type, bool on);
void backlight_Reset();                         // on user activity
void backlight_RefreshEvent();

// open = false: events are still stored, but do not change the brightness. It may then be set directly (0 to 10).
void backlight_OpenBacklightEvent(bool open);

int OnBacklightMessage(msgObject& msg);

// ---- Not called in this phone

void backlight_SetBacklightLevel(int level);
