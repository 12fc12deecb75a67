#include "lines.h"
#include "AccountManager.h"
#include "configParser.h"

static CAccountManager& Manager() { return *CAccountManager::GetInstance(); }

int acc_AccountNum() { return Manager().GetMaxAccountNum(true); }

int acc_GetAccountIDByName(const char* user, const char* server)
{
    const CAccount* account = Manager().GetAccountBySIPName(user, server);
    return account ? account->GetAccountId() : -1;
}

CAccount* acc_GetAccountByAccountID(int id) { return Manager().GetAccountByAccountId(id); }

int acc_GetState(int id)
{
    const CAccount* account = Manager().GetAccountByAccountId(id);
    return account ? account->GetAccountState() : -1;
}

int acc_GetDefaultAccountID() { return Manager().GetDefaultAccountID(); }

std::string acc_GetPickupCodeByType(int id, int type)
{
    const CAccount* account = id == -1 ? Manager().GetUsableAccount(false) : Manager().GetAccountByAccountId(id);
    const std::string own = account ? account->GetPickupCode(type) : "";
    if (!own.empty())
        return own;
    return type == DIRECTED_PICKUP ? configParser_GetConfigString("DPickupCode")
         : type == GROUP_PICKUP    ? configParser_GetConfigString("GPickupCode") : "";
}
