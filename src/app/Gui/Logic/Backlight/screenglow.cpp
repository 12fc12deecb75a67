/*
 * Offers the backlight to the rest of the phone as plain functions that pass their calls on to the
 * one BackLightManager. backlight_Init creates the manager, which lights the screen at once, and
 * then listens for configuration changes.
 */
#include "screenglow.h"
#include <optional>
#include "BackLightManager.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "trace.h"

static std::optional<CMessageHandlers> g_messages;

void backlight_Init()
{
    BackLightManager::GetInstance();
    g_messages.emplace({MessageRow{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnBacklightMessage}});
}

void backlight_UnInit()
{
    BackLightManager::ReleaseInstance();
    g_messages.reset();
}

void backlight_RegisterEvent(BACK_LIGHT_TYPE type, bool on)
{
    app_log(MODULE_BACKLIGHT, 6, "backlight_RegisterEvent(%d, %d)\n", type, on);
    if (on)
        BackLightManager::GetInstance()->AddEvent(type);
    else
        BackLightManager::GetInstance()->EarseEvent(type);
}

void backlight_Reset() { BackLightManager::GetInstance()->Reset(); }
void backlight_RefreshEvent() { BackLightManager::GetInstance()->RefreshEvent(); }
void backlight_OpenBacklightEvent(bool open) { BackLightManager::GetInstance()->OpenBackLightEvent(open); }

void backlight_SetBacklightLevel(int level)
{
    // While events are on, the next event or timer would replace a level set directly, so it is
    // ignored.
    if (!BackLightManager::GetInstance()->IsOpenBackLight())
        BackLightManager::GetInstance()->SetBacklightLevel(level);
}

int OnBacklightMessage(msgObject& msg)
{
    // The refresh reads the levels and the time from the configuration again, and restarts the top
    // event's time.
    if (msg.id == BROAD_MSG_CONFIG_CHANGE && msg.wParam == ST_BACKLIGHT)
        backlight_RefreshEvent();
    return 0;
}
