/*
 * Keeps a sorted list of requests for each lamp number and switches the lamp to what the first one
 * asks for. Posting changes the list first and then applies its head, so removing the shown event
 * brings back the next one. The lists go by lamp number, while the output goes to whichever lamp
 * object was set last.
 */
#include "EventSlot.h"
#include <algorithm>

namespace ledlamp {

// The lists

tLightInfo& CLightInfoTreater::GetLightInfo(int lamp, std::list<tLightInfo>& lamps)
{
    for (tLightInfo& info : lamps)
        if (info.lamp == lamp)
            return info;
    // References into a std::list stay valid when it grows, so the caller may keep this one.
    return lamps.emplace_back(tLightInfo{lamp, {}});
}

void CLightInfoTreater::TreatLightEvent(LAMP_EVENTTYPE type, const tEventUnit& unit, std::list<tLightInfo>& lamps,
                                        bool remove)
{
    tLightInfo& info = GetLightInfo(unit.lamp, lamps);
    if (remove)
        PopUp(info, type);
    else
        Push(info, unit, type);
}

static auto Find(std::list<tAttrStruct>& requests, LAMP_EVENTTYPE type)
{
    return std::find_if(requests.begin(), requests.end(), [=](const tAttrStruct& r) { return r.type == type; });
}

// Among equal priorities, the newest request comes first. A repeated request keeps its place.
void CLightInfoTreater::Push(tLightInfo& info, const tEventUnit& unit, LAMP_EVENTTYPE type)
{
    const tAttrStruct request{unit.priority, unit.lightTime, unit.darkTime, type};
    const auto old = Find(info.requests, type);
    if (old == info.requests.end())
        info.requests.push_front(request);
    else
        *old = request;
    // The sort is stable and lower values come first. A new request of priority 3, put before
    // waiting ones of 3 and 5, therefore stays ahead of the old 3.
    SortList(info.requests);
}

static bool comparePri(const tAttrStruct& a, const tAttrStruct& b) { return a.priority < b.priority; }

void CLightInfoTreater::SortList(std::list<tAttrStruct>& requests) { requests.sort(comparePri); }

void CLightInfoTreater::PopUp(tLightInfo& info, LAMP_EVENTTYPE type)
{
    const auto old = Find(info.requests, type);
    if (old == info.requests.end())
        return;
    // Nothing happens for an event that is not pending, so switching off twice does no harm.
    info.requests.erase(old);
    _GetLedLamp(info.lamp)->LightOff();         // even if another lamp object shows the remaining events
}

std::pair<int, int> CLightInfoTreater::GetHighestTime(int lamp, std::list<tLightInfo>& lamps)
{
    const auto& requests = GetLightInfo(lamp, lamps).requests;
    return requests.empty() ? std::pair(-1, -1) : std::pair(requests.front().lightTime, requests.front().darkTime);
}

// The lamp

void CEventSlot::RemoveLedLamp(const CLedLamp* lamp)
{
    if (m_lamp == lamp)
        m_lamp = nullptr;
}

int CEventSlot::PostEvent(LAMP_EVENTTYPE type, const tEventUnit& unit, bool on)
{
    // The request is recorded even without a lamp object; only the display is skipped then.
    CLightInfoTreater::TreatLightEvent(type, unit, m_vLightInfo, !on);
    return DoneListHead(unit.lamp);
}

int CEventSlot::DoneListHead(int lamp)
{
    if (!m_lamp)
        return 0;
    const auto [light, dark] = CLightInfoTreater::GetHighestTime(lamp, m_vLightInfo);
    // -1 and -1 mean no request and switch off, 0 and 0 mean steady light, and 300 and 700 flash.
    // A mixed pair such as 0 and 500 switches nothing and returns 0.
    if (light < 0 && dark < 0)
        m_lamp->LightOff();
    else if (light == 0 && dark == 0)
        m_lamp->LightOn();
    else if (light > 0 && dark > 0)
        m_lamp->LightFlash(light, dark);
    else
        return 0;
    return 1;
}

}
