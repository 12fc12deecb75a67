/*
 * Every method passes its name to Absent and returns false, whatever account it gets, so nothing
 * is sent or removed.
 */
#include "absent.h"

#include "AwayScope.h"

bool CAwayScope::SendSyncStatus(int types, int account, bool force)
{
    Absent(__func__);
    return {};
}

bool CAwayScope::RemoveSyncStatus(int types, int account)
{
    Absent(__func__);
    return {};
}

bool CAwayScope::SendSyncStatusEx(int types, int first, int last, bool force)
{
    Absent(__func__);
    return {};
}

bool CAwayScope::IsAccount(int account)
{
    Absent(__func__);
    return {};
}
