/*
 * Looks up an event's lamp, times and priority in the table read from the lamp file, then hands
 * them to the slot, which ranks the event among others of that lamp. Init must run first to fill
 * the table. The slot shows its result on the lamp object set last, so each request sets that
 * object just before posting.
 */
#include "EventCenter.h"
#include "trace.h"

namespace ledlamp {

constexpr int kKeys = 10;

static LAMP_EVENTTYPE GreenOf(int key) { return LAMP_EVENTTYPE(LAMP_DSSKEYGREEN1 + key); }
static LAMP_EVENTTYPE RedOf(int key) { return LAMP_EVENTTYPE(LAMP_DSSKEYRED1 + key); }

CEventCenter& CEventCenter::Instance()
{
    static CEventCenter center;
    return center;
}

void CEventCenter::Init(const std::string& lampFile)
{
    _AllLightOff();
    m_events.clear();                           // Parse would keep the empty entries of events raised before
    if (!CEventParser::Parse(lampFile, m_events))
        app_log(MODULE_LAMPS, 4, "%s has no lamp events\n", lampFile.c_str());
}

int CEventCenter::PostEvent(LAMP_EVENTTYPE type, bool on, int lamp, int lightTime, int darkTime)
{
    app_log(MODULE_LAMPS, 6, "Ledlamp: post event(%d, %d, %d, %d, %d)\n", type, on, lamp, lightTime, darkTime);
    if (type < 0)
        return 0;
    tEventUnit unit = m_events[type];
    // Custom events still take their priority from the lamp file.
    if (type == LAMP_CUSTOM)
        unit = {unit.priority, lightTime, darkTime, lamp};
    return Post(type, unit, on);
}

int CEventCenter::Post(LAMP_EVENTTYPE type, const tEventUnit& unit, bool on)
{
    m_slot.SetLedLamp(_GetLedLamp(unit.lamp));
    return m_slot.PostEvent(type, unit, on);
}

// A key in both colours drives both LEDs through one lamp object, so that they flash together.
int CEventCenter::PostDsskeyEvent(int key, int lightTime, int darkTime, bool green, bool red)
{
    if (key < 0 || key >= kKeys)
        return 0;
    // Two negative times mean that the key goes dark.
    if (lightTime < 0 && darkTime < 0)
        return ClearDsskey(key);

    // With both colours, the request is filed under the red event and its lamp number, but shown
    // by the green lamp's object, which then drives both bits.
    const LAMP_EVENTTYPE type = red ? RedOf(key) : GreenOf(key);
    tEventUnit unit = m_events[type];
    unit.lightTime = lightTime;
    unit.darkTime = darkTime;
    const int greenLamp = green ? m_events[GreenOf(key)].lamp : -1;
    const int lamp = greenLamp >= 0 ? greenLamp : unit.lamp;
    if ((!green && !red) || lamp < 0)
        return 0;
    CLedLamp* shown = _GetLedLamp(lamp);
    shown->SetStatus(CLedLamp::BitOf(greenLamp) | CLedLamp::BitOf(unit.lamp), true);
    m_slot.SetLedLamp(shown);
    return m_slot.PostEvent(type, unit, true);
}

int CEventCenter::ClearDsskey(int key)
{
    const tEventUnit green = m_events[GreenOf(key)], red = m_events[RedOf(key)];
    // Separates the red LED from the green lamp object again. The single "|" below makes sure that
    // both events are removed, even if the first call returns 1.
    _GetLedLamp(green.lamp)->SetStatus(CLedLamp::BitOf(red.lamp), false);
    return Post(GreenOf(key), green, false) | Post(RedOf(key), red, false);
}

}
