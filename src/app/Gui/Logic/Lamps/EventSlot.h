// The pending events of each lamp in the order of their priority. The first decides what the lamp shows.
#pragma once
#include <list>
#include <map>
#include "LampFile.h"
#include "LedLamp.h"

namespace ledlamp {

class CEventSlot {
public:
    // Raises or clears the event among those of its lamp number, and lets the lamp object show the first that is left.
    // 1 when the lamp was switched, 0 when it was left as it is.
    int PostEvent(LAMP_EVENTTYPE type, const tEventUnit& unit, bool on, CLedLamp& lamp);

private:
    struct tAttrStruct {
        int priority, lightTime, darkTime;
        LAMP_EVENTTYPE type;
    };
    using Requests = std::list<tAttrStruct>;

    static Requests::iterator Find(Requests& requests, LAMP_EVENTTYPE type);
    static void Push(Requests& requests, const tEventUnit& unit, LAMP_EVENTTYPE type);
    static void PopUp(Requests& requests, int lamp, LAMP_EVENTTYPE type);
    static int DoneListHead(const Requests& requests, CLedLamp& lamp);

    std::map<int, Requests> m_vLightInfo;       // by lamp number
};

}
