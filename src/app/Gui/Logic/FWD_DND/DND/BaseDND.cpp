#include "absent.h"

#include "BaseDND.h"

bool CBaseDND::IsDNDOn(int account)
{
    Absent(__func__);
    return {};
}

bool CBaseDND::SyncDNDData(int account, bool on)
{
    Absent(__func__);
    return {};
}
