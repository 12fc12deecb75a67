#include "BaseDND.h"
#include "trace.h"

bool CBaseDND::IsDNDOn(int account)
{
    const CDNDData* data = GetDNDData(account);
    return data && data->IsOn();
}

bool CBaseDND::SyncDNDData(int account, bool on)
{
    CDNDData* data = GetDNDData(account);
    if (!data) {
        app_log(MODULE_AWAY, 6, "Unexpected NULL pointer ! File:[%s] Line:[%d]\n", __FILE__, __LINE__);
        return false;
    }
    if (!data->SetDNDData(on, nullptr, nullptr))
        return false;
    SaveDNDData(account);
    return true;
}
