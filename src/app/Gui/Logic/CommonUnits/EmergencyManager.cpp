#include "absent.h"

#include "EmergencyManager.h"

namespace NS_CU {

bool CEmergencyManager::IsEmergencyNumber(const std::string& number, bool prefix)
{
    Absent(__func__);
    return {};
}

bool CEmergencyManager::IsEmergencyImcomingCall(const std::string& number)
{
    Absent(__func__);
    return {};
}

}
