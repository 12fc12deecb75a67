#include "absent.h"

#include "DNDData.h"

bool CDNDData::SetDNDData(bool on, const char* onCode, const char* offCode)
{
    Absent(__func__);
    return {};
}

void CDNDData::SyncToServer(int account)
{
    Absent(__func__);
}

void CDNDData::SendFeatureCode(int account)
{
    Absent(__func__);
}

void CDNDData::SendActionURL(int account)
{
    Absent(__func__);
}
