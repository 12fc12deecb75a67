/*
 * Each method passes its name to Absent and leaves the feature's state alone; the two reload
 * methods return false, which callers read as no change.
 */
#include "absent.h"

#include "AwayFeature.h"

void CAwayFeature::Init()
{
    Absent(__func__);
}

bool CAwayFeature::ReloadConfig()
{
    Absent(__func__);
    return {};
}

bool CAwayFeature::ReloadAdvConfig()
{
    Absent(__func__);
    return {};
}

void CAwayFeature::SendSyncStatus(int types, int account, bool force)
{
    Absent(__func__);
}

void CAwayFeature::OnAccountMessage(const msgObject& msg)
{
    Absent(__func__);
}

void CAwayFeature::SetEnabled(bool enabled)
{
    Absent(__func__);
}
