// The phone's backlight file: rank, starting level and time of each event.
#pragma once
#include <string>
#include <vector>
#include "screenglow.h"

struct BackLightEvent {
    BACK_LIGHT_TYPE type{};
    int initialLight = 1;                       // 1 starts at the active level, else at the inactive one
    int priority = 0;                           // the smaller one wins
    int time = -1;                              // ms until the other level; 0: the time set by the user, -1: never
};

class BackLightEventParse {
public:
    explicit BackLightEventParse(const char* file) { LoadEventData(file); }

    // The first of the type in the file; if there is none, one that keeps the active level.
    BackLightEvent GetEventDataByType(BACK_LIGHT_TYPE type) const;

private:
    bool LoadEventData(const char* file);
    static BACK_LIGHT_TYPE StringToType(const std::string& name);
    static bool CheckParseResult(const BackLightEvent& event);

    std::vector<BackLightEvent> m_events;
};
