#include "absent.h"

#include "EXPHelper.h"

void CEXPHelper::InitEXP()
{
    Absent(__func__);
}

DSSKEY_MODULE_TYPE CEXPHelper::GetCurrentEXPType()
{
    Absent(__func__);
    return {};
}

int CEXPHelper::GetEXPModuleNum() const
{
    Absent(__func__);
    return {};
}

bool CEXPHelper::IsKMX1OnLine(int module) const
{
    Absent(__func__);
    return {};
}

void CEXPHelper::OnExpInsert(int module, DSSKEY_MODULE_TYPE type)
{
    Absent(__func__);
}

void CEXPHelper::OnExpRemove(int module, DSSKEY_MODULE_TYPE type)
{
    Absent(__func__);
}

void CEXPHelper::On_EXPKeyPress(DSSKEYINFO key)
{
    Absent(__func__);
}

void CEXPHelper::On_EXPKeyRelease(DSSKEYINFO key)
{
    Absent(__func__);
}

bool CEXPHelper::OnTimer(uintptr_t timer)
{
    Absent(__func__);
    return {};
}

std::atomic<DSSKEY_MODULE_TYPE> CEXPHelper::m_eCurrentEXPType{};

CEXPHelper* GetEXPHelperInstance()
{
    static auto* const instance = new CEXPHelper;
    return instance;
}
