// The active backlight events: the one with the highest priority sets the brightness. GUI thread.
#pragma once
#include <list>
#include "BackLightEventParse.h"

class BackLightManager : public chMsgProcesser {
public:
    static BackLightManager* GetInstance();
    static void ReleaseInstance();

    void AddEvent(BACK_LIGHT_TYPE type);
    void EarseEvent(BACK_LIGHT_TYPE type);
    void Reset() { AddEvent(BACKLIGHT_RESET); }
    void RefreshEvent() { DoEvent(GetTopEvent()); }

    void OpenBackLightEvent(bool open);
    void SetBacklightLevel(int level);          // 0 to 10, at once

    // The brightness of an expansion module for a level; false for a level outside 0 to 10.
    bool GetExpLightValueByLevel(int& value, int level) const;

    // ---- Not called in this phone

    bool IsOpenBackLight() const { return m_open; }

private:
    BackLightManager();

    std::list<BackLightEvent>::iterator FindItemByType(BACK_LIGHT_TYPE type);
    BackLightEvent GetTopEvent() const;         // of equal priorities the first registered
    int GetTopEventPriority() const { return GetTopEvent().priority; }
    void DoEvent(const BackLightEvent& event);
    int OnTimerOut(msgObject& msg);
    void MySetBacklightLevel(int level);
    void SetModuleLevels(int level);

    const BackLightEventParse m_file{"/phone/resource/device-res/backLight/backLight.xml"};
    std::list<BackLightEvent> m_listSaverEvent;
    chThreadTimer m_levelTimer;
    bool m_open = true;

    static BackLightManager* m_pOneSelf;
};
