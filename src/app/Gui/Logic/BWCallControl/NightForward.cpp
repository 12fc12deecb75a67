#include "absent.h"

#include "ServiceCmds.h"
#include "ServiceManagers.h"

bool CGroupNightForwardParse::Read(pugi::xml_node root)
{
    Absent(__func__);
    return {};
}

CGroupNightForwardManager* CGroupNightForwardManager::GetInstance()
{
    static auto* const instance = new CGroupNightForwardManager;
    return instance;
}

CGroupNightForwardManager::CGroupNightForwardManager() : CServiceManager(Nothing<const XSIService>())
{
    Absent(__func__);
}
