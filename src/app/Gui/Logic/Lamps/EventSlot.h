// The pending events of each lamp in the order of their priority. The first decides what the lamp shows.
#pragma once
#include <list>
#include <map>
#include "LampFile.h"
#include "LedLamp.h"

namespace ledlamp {

class CEventSlot {
public:
    // The lamp object that shows the next request.
    void SetLedLamp(CLedLamp* lamp) { m_pLamp = lamp; }

    // 1 when the lamp was switched, 0 when it was left as it is.
    int PostEvent(LAMP_EVENTTYPE type, const tEventUnit& unit, bool on);

private:
    struct tAttrStruct {
        int priority, lightTime, darkTime;
        LAMP_EVENTTYPE type;
    };
    using Requests = std::list<tAttrStruct>;

    static void Push(Requests& requests, const tEventUnit& unit, LAMP_EVENTTYPE type);
    static void PopUp(Requests& requests, int lamp, LAMP_EVENTTYPE type);
    int DoneListHead(int lamp);

    std::map<int, Requests> m_vLightInfo;       // by lamp number
    CLedLamp* m_pLamp = nullptr;
};

}
