/*
 * Takes lamp events from the rest of the program and hands them to the one CEventCenter, which
 * ledlamp_Init must first give the lamp file. The power lamp also follows a setting:
 * ledlamp_callback compares it with the state last applied and posts an event on a difference. Key
 * lamps of expansion modules bypass the event center and are switched by a message to another
 * thread.
 */
#include "lamps.h"
#include "EventCenter.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "trace.h"

namespace ledlamp {

constexpr char kLampFile[] = "/phone/resource/device-res/ledLamp/LedLamp.xml";

static bool g_bPowerLit = false;

// The setting is inverted: 0 means lit, and every other value means dark.
static bool IsPowerLampWanted() { return configParser_GetConfigInt("ClosePowerLight") == 0; }

int ledlamp_Init()
{
    CEventCenter::Instance().Init(kLampFile);
    g_bPowerLit = IsPowerLampWanted();
    if (g_bPowerLit)
        ledlamp_PostEvent(LAMP_POWERON, true);
    // Static, so that the handlers outlive this call and are made just once.
    static const CMessageHandlers messages{{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, ledlamp_callback}};
    return 1;
}

int ledlamp_PostEvent(LAMP_EVENTTYPE type, bool on) { return CEventCenter::Instance().PostEvent(type, on); }

int ledlamp_PostCustomEvent(int lamp, int lightTime, int darkTime)
{
    const bool dark = lightTime < 0 && darkTime < 0;
    const bool steady = lightTime == 0 && darkTime == 0;
    const bool flashing = lightTime > 0 && darkTime > 0;
    // For example 0 and 500 fit none of the three and are refused.
    if (!dark && !steady && !flashing)
        return 0;
    // Dark clears the custom event instead of raising it.
    return CEventCenter::Instance().PostEvent(LAMP_CUSTOM, !dark, lamp, lightTime, darkTime);
}

int ledlamp_PostTurnOnDsskeyEvent(int key, int lightTime, int darkTime, bool green, bool red)
{
    return CEventCenter::Instance().PostDsskeyEvent(key, lightTime, darkTime, green, red);
}

int ledlamp_PostTurnOffDsskeyEvent(int key) { return ledlamp_PostTurnOnDsskeyEvent(key, -1, -1, true, true); }

int ledlamp_EXPLedContrl(int expIndex, int keyPosition, LIGHT_Type type)
{
    const int32_t data[] = {expIndex, keyPosition};
    msgPostMsgToThreadEx(msgGetThreadByName("exp_draw_thead"), MSG_EXP_CTRL, EXT_LED_CTRL, type, sizeof data, data);
    return 1;
}

// Applies the setting of the power light, whose changes may be announced for either of these areas.
int ledlamp_callback(msgObject& msg)
{
    if (msg.id != BROAD_MSG_CONFIG_CHANGE || (msg.wParam != ST_CALLWAITING && msg.wParam != ST_POWER_LIGHT))
        return 0;
    const bool wanted = IsPowerLampWanted();
    // The message can arrive with the setting unchanged; it then counts as handled, but no event
    // is posted.
    if (wanted == g_bPowerLit)
        return 1;
    app_log(MODULE_LAMPS, 6, "Change power light status to [%s].\n", wanted ? "On" : "Off");
    ledlamp_PostEvent(LAMP_POWERON, wanted);
    g_bPowerLit = wanted;
    return 1;
}

}
