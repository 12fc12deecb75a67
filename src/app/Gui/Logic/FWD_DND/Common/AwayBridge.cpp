/*
 * Passes calls from the away features on to the key panel and the common units. A do-not-disturb
 * change names its account, while a forwarding change passes -1 instead.
 */
#include "AwayBridge.h"
#include "keypanel.h"
#include "lines.h"
#include "phonekit.h"

namespace NS_FD_EI {

int DefaultAccountID() { return acc_GetDefaultAccountID(); }

bool SyncToServer(int kind, int account, const ForwardType* forward)
{
    return CommonUnits_SyncToServer(kind, account, forward);
}

void UpdateDNDLight() { dsskey_UpdateDNDLight(); }
void UpDateDSSKeyCustomFWDLight() { dsskey_UpDataCustomFWDLight(); }
void UpdateStatusByDNDChanged(int, int account) { dsskey_UpdateStatusByDNDOrFWDChanged(account); }
void UpdateDSSKeyStatusByFWDChanged() { dsskey_UpdateStatusByDNDOrFWDChanged(-1); }

}
