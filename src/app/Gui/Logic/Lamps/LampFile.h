// The phone's lamp file: which lamp shows an event, and how.
#pragma once
#include <map>
#include <string>
#include "lamps.h"

namespace ledlamp {

struct tEventUnit {
    int priority = -1;                          // the lowest one is shown
    int lightTime = -1, darkTime = -1;          // ms
    int lamp = -1;                              // bit of the LED word
};
using tEventMap = std::map<LAMP_EVENTTYPE, tEventUnit>;

class CEventParser {
public:
    // False if the file contains no events. If an event has several entries, the first counts.
    static bool Parse(const std::string& path, tEventMap& table);
};

}
