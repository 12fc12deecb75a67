#include "ServiceManagers.h"
#include "XSIDocument.h"
#include "messages.h"

static constexpr XSIService kNightForward = {
    "GroupNightForward", "GroupNightForwarding", "GroupNightForwarding", "GroupNightForwarding", "UTF-8",
    XSI_NIGHT_FORWARD_SET, XSI_NIGHT_FORWARD_GOT, XSI_NIGHT_FORWARD_FAILED};

static void ReadSchedule(pugi::xml_node schedule, std::string& name, std::string& level)
{
    if (!schedule)
        return;
    name = schedule.child_value("name");
    level = schedule.child_value("level");
}

bool CGroupNightForwardParse::Read(pugi::xml_node root)
{
    m_tRecord.userNightForwardingMode = root.child_value("userNightForwardingMode");
    ReadSchedule(root.child("holidaySchedule"), m_tRecord.holidayScheduleName, m_tRecord.holidayScheduleLevel);
    ReadSchedule(root.child("businessHours"), m_tRecord.businessHoursName, m_tRecord.businessHoursLevel);
    return true;
}

CGroupNightForwardManager* CGroupNightForwardManager::GetInstance()
{
    static auto* const instance = new CGroupNightForwardManager;
    return instance;
}

CGroupNightForwardManager::CGroupNightForwardManager() : CServiceManager(kNightForward) {}
