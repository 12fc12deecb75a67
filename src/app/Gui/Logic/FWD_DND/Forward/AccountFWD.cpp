#include "absent.h"

#include "AccountFWD.h"

bool CAccountFWD::ReloadConfig()
{
    Absent(__func__);
    return {};
}

bool CAccountFWD::Off(int account, bool save)
{
    Absent(__func__);
    return {};
}

int CAccountFWD::ProcessFWDKeyPress()
{
    Absent(__func__);
    return {};
}

CFWDData* CAccountFWD::GetFwdData(int account)
{
    Absent(__func__);
    return {};
}

bool CAccountFWD::SaveForwardData(int account)
{
    Absent(__func__);
    return {};
}

std::string CAccountFWD::GetFWDKeyName(ForwardType type, FWD_KEY_TYPE word)
{
    Absent(__func__);
    return {};
}

std::string CAccountFWD::GetFWDComKeyName(FWD_KEY_TYPE word)
{
    Absent(__func__);
    return {};
}

void CAccountFWD::LoadForwardElem(ForwardType type, CFWDData& data, _HREGISTRY_* section)
{
    Absent(__func__);
}

void CAccountFWD::SaveForwardElem(ForwardType type, const CFWDData& data, _HREGISTRY_* section)
{
    Absent(__func__);
}
