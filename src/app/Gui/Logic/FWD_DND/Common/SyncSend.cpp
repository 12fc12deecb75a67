#include "SyncSend.h"
#include "AccountManager.h"
#include "ActionUR.h"
#include "trace.h"

// Phone-wide changes are reported for each line, but not for lines that are not set up.
static bool IsUnconfigured(int account)
{
    const CAccount* line = CAccountManager::GetInstance()->GetAccountByAccountId(account);
    return line && line->GetUserName().empty();
}

void CSyncSend::SendSyncStatus(int types, int account, bool force)
{
    app_log(MODULE_AWAY, 6, "SendSyncStatus([%d],[%d],[%d]) [%d]\n", types, account, force, m_types);
    const int due = force ? types : types & m_types;
    if (due & SYNC_SEND_SERVER)
        SyncToServer(account);
    if (due & SYNC_SEND_CODE)
        SendFeatureCode(account);
    if (due & SYNC_SEND_URL && !IsUnconfigured(account))
        SendActionURL(account);
}

// All fields are empty if there is no such account.
ActionUrlData CSyncSend::GetAccountUrlData(int account)
{
    ActionUrlData data;
    if (const CAccount* line = CAccountManager::GetInstance()->GetAccountByAccountId(account)) {
        data.activeUser = line->GetUserName();
        data.activeHost = line->GetServerName();
        data.activeUrl = "sip:" + data.activeUser + "@" + data.activeHost;
    }
    return data;
}
