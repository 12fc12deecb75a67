#include "absent.h"

#include "BaseHelper.h"

bool CBaseHelper::IsXsiAvailable(int line)
{
    Absent(__func__);
    return {};
}

void CBaseHelper::ProcessCallback(NS_TA::CTaskAction* action, int line)
{
    Absent(__func__);
}

void CBaseHelper::SetXSINotif(bool on)
{
    Absent(__func__);
}

std::map<int, bool> CBaseHelper::m_map{};

bool CBaseHelper::m_bNotifXSIChange{};
