// The pending events of each lamp in the order of their priority. The first decides what the lamp shows.
#pragma once
#include <list>
#include <utility>
#include "LampFile.h"
#include "LedLamp.h"

namespace ledlamp {

struct tAttrStruct {                            // a pending event
    int priority, lightTime, darkTime;
    LAMP_EVENTTYPE type;
};

struct tLightInfo {                             // the pending events of one lamp, the shown one first
    int lamp;
    std::list<tAttrStruct> requests;
};

struct CLightInfoTreater {
    static void TreatLightEvent(LAMP_EVENTTYPE type, const tEventUnit& unit, std::list<tLightInfo>& lamps, bool remove);
    static tLightInfo& GetLightInfo(int lamp, std::list<tLightInfo>& lamps);       // made on first use
    static std::pair<int, int> GetHighestTime(int lamp, std::list<tLightInfo>& lamps);     // ms on, off; -1: no event

private:
    static void Push(tLightInfo& info, const tEventUnit& unit, LAMP_EVENTTYPE type);
    static void PopUp(tLightInfo& info, LAMP_EVENTTYPE type);
    static void SortList(std::list<tAttrStruct>& requests);
};

class CEventSlot {
public:
    // The lamp object that shows the events posted next.
    void SetLedLamp(CLedLamp* lamp) { m_lamp = lamp; }

    // Adds the event to those of its lamp number, or removes it, and shows the first one. Returns 1 if the lamp was
    // switched, else 0.
    int PostEvent(LAMP_EVENTTYPE type, const tEventUnit& unit, bool on);

    // ---- Not called in this phone

    void RemoveLedLamp(const CLedLamp* lamp);

private:
    int DoneListHead(int lamp);

    std::list<tLightInfo> m_vLightInfo;
    CLedLamp* m_lamp = nullptr;
};

}
