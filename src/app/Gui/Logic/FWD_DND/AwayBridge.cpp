/*
 * Defines the bridge functions without any effect on keys or server: each passes its name to
 * Absent, and those with a result return zero or false.
 */
#include "absent.h"

#include "AwayBridge.h"

namespace NS_FD_EI {

int DefaultAccountID()
{
    Absent(__func__);
    return {};
}

bool SyncToServer(int kind, int account, const ForwardType* forward)
{
    Absent(__func__);
    return {};
}

void UpdateDNDLight()
{
    Absent(__func__);
}

void UpDateDSSKeyCustomFWDLight()
{
    Absent(__func__);
}

void UpdateStatusByDNDChanged(int unused, int account)
{
    Absent(__func__);
}

void UpdateDSSKeyStatusByFWDChanged()
{
    Absent(__func__);
}

}
