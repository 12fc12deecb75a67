#include "absent.h"

#include "ServiceCmds.h"
#include "ServiceManagers.h"

void CSimultaneousRingParse::Write(pugi::xml_node root) const
{
    Absent(__func__);
}

bool CSimultaneousRingParse::Read(pugi::xml_node root)
{
    Absent(__func__);
    return {};
}

CSimultaneousRingManager* CSimultaneousRingManager::GetInstance()
{
    static auto* const instance = new CSimultaneousRingManager;
    return instance;
}

CSimultaneousRingManager::CSimultaneousRingManager() : CServiceManager(Nothing<const XSIService>())
{
    Absent(__func__);
}
