// Turns an event into a request for its lamp.
#pragma once
#include "EventSlot.h"
#include "LampFile.h"

namespace ledlamp {

class CEventCenter {
public:
    static CEventCenter& Instance();

    void Init(const std::string& lampFile);

    // Lamp and times come from the lamp file. Only the event "Custom" uses the parameters.
    int PostEvent(LAMP_EVENTTYPE type, bool on, int lamp = 0, int lightTime = 0, int darkTime = 0);

    // ---- Not called in this phone

    int PostDsskeyEvent(int key, int lightTime, int darkTime, bool green, bool red);

private:
    int Post(LAMP_EVENTTYPE type, const tEventUnit& unit, bool on);
    int ClearDsskey(int key);

    tEventMap m_events;                         // an event without an entry has no lamp
    CEventSlot m_slot;
};

}
