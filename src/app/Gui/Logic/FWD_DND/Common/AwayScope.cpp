/*
 * Spreads an operation on one account or on ALL_ACCOUNTS over the sync data of the lines
 * concerned. Sending goes through SendSyncStatusEx, which reports first and clears the pending
 * types afterwards. Account numbers are checked by IsAccount, which logs the invalid ones.
 */
#include "AwayScope.h"
#include <numeric>
#include "Account.h"
#include "AwaySettings.h"
#include "SyncSend.h"
#include "trace.h"

bool CAwayScope::SendSyncStatus(int types, int account, bool force)
{
    if (account == ALL_ACCOUNTS)
        return SendSyncStatusEx(types, 0, SIP_LINES - 1, force);
    return IsAccount(account) && SendSyncStatusEx(types, account, account, force);
}

bool CAwayScope::SendSyncStatusEx(int types, int first, int last, bool force)
{
    // An account without data makes the result false, but the remaining accounts are still served.
    bool all = true;
    for (int account = first; account <= last; ++account) {
        if (CSyncSend* data = GetSyncSend(account))
            data->SendSyncStatus(types, account, force);
        else
            all = false;
    }
    // A separate loop, because several accounts may share one rule. If the types were cleared
    // straight after the first account, an unforced send would find nothing due for the second.
    for (int account = first; account <= last; ++account)
        if (CSyncSend* data = GetSyncSend(account))
            data->RemoveSyncSendTypes(types);
    return all;
}

bool CAwayScope::RemoveSyncStatus(int types, int account)
{
    const std::vector<int> accounts = AccountsOf(account);
    for (const int each : accounts)
        if (CSyncSend* data = GetSyncSend(each)) {
            data->RemoveSyncSendTypes(types);
            if (types & SYNC_SEND_CODE)
                data->ForgetCodes();
        }
    return !accounts.empty();
}

void CAwayScope::DiscardServerReport(int account)
{
    // Pending reports are dropped only if applying the phone's rules returned true.
    if (ApplyPhoneRules(account, FORWARD_ALL))
        RemoveSyncStatus(SYNC_SEND_ALL, account);
}

std::vector<int> CAwayScope::AccountsOf(int account)
{
    // An invalid account gives an empty list, so loops over the result do nothing.
    if (account != ALL_ACCOUNTS)
        return IsAccount(account) ? std::vector<int>{account} : std::vector<int>{};
    std::vector<int> all(SIP_LINES);
    std::iota(all.begin(), all.end(), 0);
    return all;
}

std::vector<int> CAwayScope::AccountsInUse()
{
    std::vector<int> used;
    for (const int account : AccountsOf(ALL_ACCOUNTS)) {
        const CAccount* line = acc_GetAccountByAccountID(account);
        if (line && line->IsAccountEnable() && !line->GetUserName().empty())
            used.push_back(account);
    }
    // Never empty: if no line is enabled with a user name, all lines are returned.
    return used.empty() ? AccountsOf(ALL_ACCOUNTS) : used;
}

bool CAwayScope::IsAccount(int account)
{
    if (account >= 0 && account < SIP_LINES)
        return true;
    app_log(MODULE_AWAY, 6, "Invalid LineId [%d], NUM[%d]! File:[%s] Line:[%d]\n", account, SIP_LINES, __FILE__,
            __LINE__);
    return false;
}
