#include "absent.h"

#include "GlobalFWD.h"

bool CGlobalFWD::ReloadConfig()
{
    Absent(__func__);
    return {};
}

bool CGlobalFWD::On()
{
    Absent(__func__);
    return {};
}

bool CGlobalFWD::Off(int account, bool save)
{
    Absent(__func__);
    return {};
}

int CGlobalFWD::ProcessFWDKeyPress()
{
    Absent(__func__);
    return {};
}

bool CGlobalFWD::SaveForwardData(int account)
{
    Absent(__func__);
    return {};
}

void CGlobalFWD::LoadForwardElem(ForwardType type, CFWDData& data)
{
    Absent(__func__);
}

void CGlobalFWD::SaveForwardElem(ForwardType type, const CFWDData& data)
{
    Absent(__func__);
}
