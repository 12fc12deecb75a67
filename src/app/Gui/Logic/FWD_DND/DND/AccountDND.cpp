#include "absent.h"

#include "AccountDND.h"

bool CAccountDND::ReloadConfig()
{
    Absent(__func__);
    return {};
}

bool CAccountDND::Switch(int account, bool on, bool save)
{
    Absent(__func__);
    return {};
}

int CAccountDND::ProcessDNDKeyPress()
{
    Absent(__func__);
    return {};
}

CDNDData* CAccountDND::GetDNDData(int account)
{
    Absent(__func__);
    return {};
}

bool CAccountDND::SaveDNDData(int account)
{
    Absent(__func__);
    return {};
}
