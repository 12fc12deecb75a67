#include "jobrunner.h"
#include "TaskActionThreadManager.h"

using namespace NS_TA;

std::string TaskAction_WholeUrl(const std::string& address, const std::string& base)
{
    const bool isWhole = address.find("://") < address.find_first_of("/?");     // else the "://" is part of a parameter
    return isWhole ? address : base + address;
}

static int Destroy(chObject* action) { return action ? action->Release() : 0; }

CLocalFileAction* TaskAction_CreateLocalFileAction(const char* path)
{
    return path ? CreateObject<CLocalFileAction>(path) : nullptr;
}

CNetworkFileAction* TaskAction_CreateNetworkFileAction(const char* path, const char* url)
{
    return path && url ? CreateObject<CNetworkFileAction>(path, url) : nullptr;
}

CRingFileAction* TaskAction_CreateRingFileAction(const char* url)
{
    return url ? CreateObject<CRingFileAction>(url) : nullptr;
}

CLdapAction* TaskAction_CreateLdapAction() { return CreateObject<CLdapAction>(); }

int TaskAction_DestroyLocalFileAction(CLocalFileAction* action) { return Destroy(action); }
int TaskAction_DestroyNetworkFileAction(CNetworkFileAction* action) { return Destroy(action); }
int TaskAction_DestroyRingFileAction(CRingFileAction* action) { return Destroy(action); }
int TaskAction_DestroyLdapAction(CLdapAction* action) { return Destroy(action); }

bool TaskAction_ExecAction(CTaskAction* action)
{
    return action && CTaskActionThreadManager::GetInstance()->ExecAction(action);
}
