/*
 * Keeps the list of registered backlight events and sets the screen and the expansion modules from
 * the one that ranks first. DoEvent applies an event's starting level and starts its timer; when
 * that runs out, OnTimerOut switches to the other level. Both go through MySetBacklightLevel,
 * which drops the level while events are switched off, although the list and the timer carry on.
 * The constructor registers the reset event and EarseEvent refuses to remove it, so the list is
 * never empty and GetTopEvent can dereference its result.
 */
#include "BackLightManager.h"
#include <algorithm>
#include "DeviceLib.h"
#include "EXPHelper.h"
#include "configParser.h"
#include "etlBase.h"
#include "keypanel.h"
#include "messages.h"
#include "trace.h"

BackLightManager* BackLightManager::m_pOneSelf = nullptr;

static bool IsEvent(BACK_LIGHT_TYPE type) { return type >= BACKLIGHT_RESET && type <= BACKLIGHT_FORWARDCALL; }
static void Warn(const char* text) { etlWarningMessage(false, __FILE__, __LINE__, "%s", text); }

BackLightManager* BackLightManager::GetInstance()
{
    if (!m_pOneSelf)
        m_pOneSelf = new BackLightManager;
    return m_pOneSelf;
}

void BackLightManager::ReleaseInstance()
{
    delete m_pOneSelf;
    m_pOneSelf = nullptr;
}

BackLightManager::BackLightManager()
{
    // Stored directly, because AddEvent compares with the top event and so needs a list that
    // already has one.
    m_listSaverEvent.push_back(m_file.GetEventDataByType(BACKLIGHT_RESET));
    DoEvent(m_listSaverEvent.front());
}

std::list<BackLightEvent>::iterator BackLightManager::FindItemByType(BACK_LIGHT_TYPE type)
{
    return std::find_if(m_listSaverEvent.begin(), m_listSaverEvent.end(),
                        [=](const BackLightEvent& event) { return event.type == type; });
}

BackLightEvent BackLightManager::GetTopEvent() const
{
    return *std::min_element(m_listSaverEvent.begin(), m_listSaverEvent.end(),
                             [](const BackLightEvent& a, const BackLightEvent& b) { return a.priority < b.priority; });
}

void BackLightManager::DoEvent(const BackLightEvent& event)
{
    // Otherwise the timer of the event before could still change the level of one that has no time
    // of its own.
    m_levelTimer.KillTimer();
    const int level = configParser_GetConfigInt(event.initialLight == 1 ? "ActiveLevel" : "InactiveLevel");
    app_log(MODULE_BACKLIGHT, 6, "DoEvent ActiveLevel[%d]\n", level);
    MySetBacklightLevel(level);
    // BacklightTime is in seconds: 1 becomes 1000 ms. A time of -1 starts no timer, so the level
    // stays.
    const long long ms = event.time == 0 ? configParser_GetConfigInt("BacklightTime") * 1000LL : event.time;
    if (ms > 0)
        m_levelTimer.SetTimer(ms, nullptr, this, &BackLightManager::OnTimerOut);
}

// Switches to the other level until the next event.
int BackLightManager::OnTimerOut(msgObject&)
{
    m_levelTimer.KillTimer();
    const int level = configParser_GetConfigInt(GetTopEvent().initialLight == 1 ? "InactiveLevel" : "ActiveLevel");
    app_log(MODULE_BACKLIGHT, 6, "OnTimerOut InactiveLevel[%d]\n", level);
    MySetBacklightLevel(level);
    return 1;
}

void BackLightManager::AddEvent(BACK_LIGHT_TYPE type)
{
    if (!IsEvent(type))
        return Warn("BackLightManager::AddEvent type error!");
    // Registering an event again restarts its level and time if it is on top; this is how Reset
    // brightens a dimmed screen. Below the top it changes nothing.
    if (FindItemByType(type) != m_listSaverEvent.end()) {
        if (GetTopEvent().type == type)
            RefreshEvent();
        return;
    }
    const BackLightEvent event = m_file.GetEventDataByType(type);
    // An event that ranks below the top one is only stored, and gets its turn when those above it
    // are removed.
    if (GetTopEventPriority() >= event.priority)
        DoEvent(event);
    m_listSaverEvent.push_back(event);
}

void BackLightManager::EarseEvent(BACK_LIGHT_TYPE type)
{
    if (type == BACKLIGHT_RESET)
        return Warn("BackLightManager::EarseEvent can not earse default type!");
    if (!IsEvent(type))
        return Warn("BackLightManager::EarseEvent type error!");
    app_log(MODULE_BACKLIGHT, 6, "BackLight Earse Event(%d)\n", type);
    const auto event = FindItemByType(type);
    if (event == m_listSaverEvent.end())
        return;
    // Must be found out before the erase. Removing a lower event leaves the level and the running
    // timer alone.
    const bool wasTop = GetTopEvent().type == type;
    m_listSaverEvent.erase(event);
    if (wasTop)
        RefreshEvent();
}

void BackLightManager::OpenBackLightEvent(bool open)
{
    if (open == m_open)
        return;
    // Set before the refresh, since MySetBacklightLevel would otherwise still drop the level.
    // Switching off leaves the brightness as it is.
    m_open = open;
    if (open)
        RefreshEvent();
}

void BackLightManager::MySetBacklightLevel(int level)
{
    if (m_open)
        SetBacklightLevel(level);
}

void BackLightManager::SetBacklightLevel(int level)
{
    // Level 8 becomes 80 percent; 12 is limited to 10 and becomes 100.
    const int percent = std::clamp(level, 0, 10) * 10;
    app_log(MODULE_BACKLIGHT, 6, "BackLight Set light(%d)\n", percent);
    dev_set_backlight_level(percent);
    SetModuleLevels(level);
}

// KMX1 modules have no backlight to set.
void BackLightManager::SetModuleLevels(int level)
{
    const int count = dsskey_GetEXPNum();
    int value = 0;
    if (count < 1 || !GetExpLightValueByLevel(value, level))
        return;
    const DSSKEY_MODULE_TYPE model = GetEXPHelperInstance()->GetCurrentEXPType();
    if (model != KMX2 && model != KMX3)
        return;
    const unsigned thread = msgGetThreadByName("exp_draw_thead");
    for (int i = 0; i < count; ++i) {
        // The module's index from 0, then its brightness; the receiver reads them in this order.
        const int32_t data[] = {i, value};
        msgPostMsgToThreadEx(thread, MSG_EXP_CTRL, EXT_SET_BACKLIGHT, 0, sizeof data, data);
    }
}

bool BackLightManager::GetExpLightValueByLevel(int& value, int level) const
{
    if (level < 0 || level > 10)
        return false;
    // The integer division forms steps: levels 1 and 2 give 20, 3 to 5 give 40, 6 to 8 give 60, 9
    // and 10 give 80. Level 0 needs its own case, as the formula would give 20.
    value = level == 0 ? 0 : (level / 3 + 1) * 20;
    return true;
}
