// Turns an event into a request for its lamp.
#pragma once
#include "EventSlot.h"
#include "LampFile.h"

namespace ledlamp {

class CEventCenter {
public:
    static CEventCenter& Instance();

    void Init();
    int PostEvent(LAMP_EVENTTYPE type, bool on);
    int PostCustomEvent(int lamp, int lightTime, int darkTime, bool on);
    int PostDsskeyEvent(int key, int lightTime, int darkTime, bool green, bool red);

private:
    int Post(LAMP_EVENTTYPE type, const tEventUnit& unit, bool on);
    int ClearDsskey(int key);

    tEventMap m_vEvents;                        // an event without an entry has no lamp
    CEventSlot m_vSlot;
};

}
