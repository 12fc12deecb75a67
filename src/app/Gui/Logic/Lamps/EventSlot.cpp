#include "EventSlot.h"
#include <algorithm>

namespace ledlamp {

int CEventSlot::PostEvent(LAMP_EVENTTYPE type, const tEventUnit& unit, bool on, CLedLamp& lamp)
{
    Requests& requests = m_vLightInfo[unit.lamp];
    if (on)
        Push(requests, unit, type);
    else
        PopUp(requests, unit.lamp, type);
    return DoneListHead(requests, lamp);
}

CEventSlot::Requests::iterator CEventSlot::Find(Requests& requests, LAMP_EVENTTYPE type)
{
    return std::find_if(requests.begin(), requests.end(), [=](const tAttrStruct& r) { return r.type == type; });
}

// Of equal priorities the newest comes first; a refreshed request keeps its place among them.
void CEventSlot::Push(Requests& requests, const tEventUnit& unit, LAMP_EVENTTYPE type)
{
    const tAttrStruct request{unit.priority, unit.lightTime, unit.darkTime, type};
    const auto old = Find(requests, type);
    if (old == requests.end())
        requests.push_front(request);
    else
        *old = request;
    requests.sort([](const tAttrStruct& a, const tAttrStruct& b) { return a.priority < b.priority; });
}

void CEventSlot::PopUp(Requests& requests, int lamp, LAMP_EVENTTYPE type)
{
    const auto old = Find(requests, type);
    if (old == requests.end())
        return;
    requests.erase(old);
    _GetLedLamp(lamp)->LightOff();              // also when another lamp object shows what is left
}

int CEventSlot::DoneListHead(const Requests& requests, CLedLamp& lamp)
{
    const auto [light, dark] = requests.empty() ? std::pair(-1, -1)
                                                : std::pair(requests.front().lightTime, requests.front().darkTime);
    if (light < 0 && dark < 0)
        lamp.LightOff();
    else if (light == 0 && dark == 0)
        lamp.LightOn();
    else if (light > 0 && dark > 0)
        lamp.LightFlash(light, dark);
    else
        return 0;
    return 1;
}

}
