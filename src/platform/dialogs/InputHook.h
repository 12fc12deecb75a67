// Every key of the phone, from the PC's keyboard, the mouse, a message or a test, goes through inputHook_SendKey.
#pragma once
#include <string>
#include "PressGuard.h"

enum PHONE_KEY
{
    PHONE_KEY_BACKSPACE  = 0x1000003, PHONE_KEY_OK        = 0x1000004,
    PHONE_KEY_LEFT       = 0x1000012, PHONE_KEY_UP        = 0x1000013,
    PHONE_KEY_RIGHT      = 0x1000014, PHONE_KEY_DOWN      = 0x1000015,
    PHONE_KEY_HOTKEY1    = 0x1000030, PHONE_KEY_HOTKEY4   = 0x1000033,
    PHONE_KEY_CAMERA     = 0x1000034, PHONE_KEY_PHONEBOOK = 0x1000035,
    PHONE_KEY_MUTE       = 0x1000036, PHONE_KEY_TRANSFER  = 0x1000037,
    PHONE_KEY_REDIAL     = 0x1000038, PHONE_KEY_HANDFREE  = 0x1000039,
    PHONE_KEY_CANCEL     = 0x100003C, PHONE_KEY_DECREASE  = 0x100003D,
    PHONE_KEY_INCREASE   = 0x100003E, PHONE_KEY_SMS       = 0x100003F,
    PHONE_KEY_HEADSET    = 0x1000040, PHONE_KEY_HOLD      = 0x1000043,
    PHONE_KEY_CONFERENCE = 0x1000044,
    PHONE_KEY_ON_HOOK    = 0x2000080, PHONE_KEY_OFF_HOOK  = 0x2000081,
    PHONE_KEY_EHS_OPEN   = 0x2000084, PHONE_KEY_EHS_CLOSE = 0x2000085,
    PHONE_KEY_PROGRAMMABLE = 0x2000100,         // no real key: guards what all programmable keys below do to a call
    PHONE_KEY_LINE1      = 0x2000101,
    PHONE_KEY_MODULE     = 0x26000000           // and above: keys of expansion modules, by their address
};

void inputHook_EnableHook(int on);              // 0: keys are dropped until the event loop first runs

// Returns the character that a key enters, "" for other keys. A character is its own key code, even beyond ASCII.
std::string inputHook_TextOf(int key);

// The key goes to the hook procedures, an open message box, the top dialog's eventFilter, the soft keys or the edited
// text, and finally to the phone key procedure, all before this returns. A press that came too late for what it was
// meant for is dropped (PressGuard.h).
void inputHook_SendKey(int key, bool pressed);

CPressGuard& inputHook_GuardOf(int key);        // must be told what the key does next

// A hook procedure sees every press and release; the first that answers true uses the key up.
bool inputHook_RegisterKeyPadHookProc(bool (*proc)(int key, bool pressed));
bool inputHook_UnRegisterKeyPadHookProc(bool (*proc)(int key, bool pressed));

void inputHook_SetPhoneKeyProc(bool (*proc)(int key));      // for presses that no screen used
void inputHook_SetLateKeyProc(void (*proc)(int key));       // for presses that the press guard drops

int  dsskey_GetLinekeyIndex(int key);           // index of the line key shown at this key's place; -1: none
