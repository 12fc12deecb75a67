#include "EmergencyManager.h"
#include <algorithm>
#include <utility>
#include "CommonAPI.h"
#include "KeyGuard.h"
#include "configParser.h"

namespace NS_CU {

static bool IsInList(const std::list<std::string>& entries, const std::string& number, bool prefix)
{
    return std::any_of(entries.begin(), entries.end(), [&](const std::string& entry) {
        return !entry.empty() && (prefix ? number.compare(0, entry.size(), entry) == 0 : number == entry);
    });
}

bool CEmergencyManager::IsEmergencyNumber(const std::string& number, bool prefix) const
{
    return prefix ? IsInList(keyGuard_GetEmergencyNumbers(), number, true) : keyGuard_IsEmergencyNumber(number.c_str());
}

bool CEmergencyManager::IsEmergencyImcomingCall(const std::string& number) const
{
    std::list<std::string> callers;
    std::string entries = configParser_GetConfigString("DNDEmergencyNumberList");
    for (const auto& [written, meant] : {std::pair(" ", ""), std::pair(";", ",")})
        entries = CommonAPI_TranslateString(entries, written, meant);
    CommonAPI_ParseStringBySeparator(entries, ',', callers);
    return configParser_GetConfigInt("DNDEmergencySwitch") != 0 && IsInList(callers, number, false);
}

}
