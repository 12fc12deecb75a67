#include "absent.h"

#include "ServiceCmds.h"
#include "ServiceManagers.h"

void CAnonymousCall::Write(pugi::xml_node root) const
{
    Absent(__func__);
}

bool CAnonymousCall::Read(pugi::xml_node root)
{
    Absent(__func__);
    return {};
}

ServiceNotice CAnonymousCall::GetNotice() const
{
    Absent(__func__);
    return {};
}

CCLIDManager* CCLIDManager::GetInstance()
{
    static auto* const instance = new CCLIDManager;
    return instance;
}

CCLIDManager::CCLIDManager() : m_tBlocking(Nothing<const XSIService>()), m_tRejection(Nothing<const XSIService>())
{
    Absent(__func__);
}

bool CCLIDManager::GetAnonymousCallState(int line)
{
    Absent(__func__);
    return {};
}

bool CCLIDManager::GetAnonymousCallRejectionState(int line)
{
    Absent(__func__);
    return {};
}
