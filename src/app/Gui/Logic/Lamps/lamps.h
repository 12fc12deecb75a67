// Callers never name a lamp: they raise or clear an event. The phone's lamp file says which lamp shows it, how, and
// with which priority. GUI thread.
#pragma once
#include "etlMessage.h"

namespace ledlamp {

// A new event needs its name in LampFile.cpp and an entry in the phone's LedLamp.xml. Some events are never raised: a
// lamp file may name them, but their lamps stay dark.
enum LAMP_EVENTTYPE : int {
    LAMP_INCALL = 1, LAMP_TALKING, LAMP_MUTE, LAMP_VOICEMAIL, LAMP_TEXTMESSAGE, LAMP_FAILUPGRADE, LAMP_ABNORMALNETWORK,
    LAMP_UPGRADING,
    LAMP_DSSKEYRED1 = 9,                        // to 18, the red lamps of keys 1 to 10
    LAMP_DSSKEYGREEN1 = 19,                     // to 28, the green ones
    LAMP_SPEAKER = 29, LAMP_POWERON, LAMP_POWEROFF, LAMP_HEADSET, LAMP_CUSTOM, LAMP_POWERDOWN, LAMP_ACDALERT,
    LAMP_SETUPAUTOPFINISH
};

enum LIGHT_Type : int;                          // how a module's key lamp is lit; the key panel's values

int ledlamp_Init();

// Returns 1 if a lamp was switched, 0 if nothing has changed.
int ledlamp_PostEvent(LAMP_EVENTTYPE type, bool on);

// keyPosition: row << 8 | column of a key on an expansion module.
int ledlamp_EXPLedContrl(int expIndex, int keyPosition, LIGHT_Type type);

int ledlamp_callback(msgObject& msg);

// ---- Not called in this phone

// Times in ms: both negative dark, both 0 steady, both above 0 flashing. Any other pair is refused with 0.
int ledlamp_PostCustomEvent(int lamp, int lightTime, int darkTime);

// The green and red lamps of programmable key 0 to 9. Times as above.
int ledlamp_PostTurnOnDsskeyEvent(int key, int lightTime, int darkTime, bool green, bool red);
int ledlamp_PostTurnOffDsskeyEvent(int key);

}
