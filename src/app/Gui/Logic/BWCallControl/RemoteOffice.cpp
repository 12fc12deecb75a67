#include "absent.h"

#include "ServiceCmds.h"
#include "ServiceManagers.h"

void CRemoteOfficeParse::Write(pugi::xml_node root) const
{
    Absent(__func__);
}

bool CRemoteOfficeParse::Read(pugi::xml_node root)
{
    Absent(__func__);
    return {};
}

ServiceNotice CRemoteOfficeParse::GetNotice() const
{
    Absent(__func__);
    return {};
}

CRemoteOfficeManager* CRemoteOfficeManager::GetInstance()
{
    static auto* const instance = new CRemoteOfficeManager;
    return instance;
}

CRemoteOfficeManager::CRemoteOfficeManager() : CServiceManager(Nothing<const XSIService>())
{
    Absent(__func__);
}
