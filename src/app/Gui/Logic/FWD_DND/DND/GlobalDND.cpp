#include "absent.h"

#include "GlobalDND.h"

bool CGlobalDND::ReloadConfig()
{
    Absent(__func__);
    return {};
}

bool CGlobalDND::Switch(int account, bool on, bool save)
{
    Absent(__func__);
    return {};
}

int CGlobalDND::ProcessDNDKeyPress()
{
    Absent(__func__);
    return {};
}

bool CGlobalDND::SaveDNDData(int account)
{
    Absent(__func__);
    return {};
}
