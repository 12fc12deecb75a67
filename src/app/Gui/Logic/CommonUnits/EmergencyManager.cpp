#include "EmergencyManager.h"
#include <algorithm>
#include "CommonAPI.h"
#include "configParser.h"

namespace NS_CU {

static bool IsInList(const std::string& list, const std::string& number, bool prefix)
{
    std::list<std::string> entries;
    CommonAPI_ParseStringBySeparator(list, ',', entries);
    return std::any_of(entries.begin(), entries.end(), [&](const std::string& entry) {
        return !entry.empty() && (prefix ? number.compare(0, entry.size(), entry) == 0 : number == entry);
    });
}

bool CEmergencyManager::IsEmergencyNumber(const std::string& number, bool prefix) const
{
    const std::string list = configParser_GetConfigString("EmergencyNumberList");
    return IsInList(list.empty() ? "110,119,120,999" : list, number, prefix);
}

bool CEmergencyManager::IsEmergencyImcomingCall(const std::string& number) const
{
    return configParser_GetConfigInt("DNDEmergencySwitch") != 0 &&
           IsInList(configParser_GetConfigString("DNDEmergencyNumberList"), number, false);
}

}
