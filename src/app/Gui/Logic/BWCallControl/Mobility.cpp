#include "absent.h"

#include "ServiceCmds.h"
#include "ServiceManagers.h"

void CMobilityParse::Write(pugi::xml_node root) const
{
    Absent(__func__);
}

bool CMobilityParse::Read(pugi::xml_node root)
{
    Absent(__func__);
    return {};
}

ServiceNotice CMobilityParse::GetNotice() const
{
    Absent(__func__);
    return {};
}

CMobilityManager* CMobilityManager::GetInstance()
{
    static auto* const instance = new CMobilityManager;
    return instance;
}

CMobilityManager::CMobilityManager() : CServiceManager(Nothing<const XSIService>())
{
    Absent(__func__);
}
