#include "absent.h"

#include "ActionUR.h"
#include "SyncSend.h"

void CSyncSend::SendSyncStatus(int types, int account, bool force)
{
    Absent(__func__);
}

ActionUrlData CSyncSend::GetAccountUrlData(int account)
{
    Absent(__func__);
    return {};
}
