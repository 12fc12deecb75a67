#include "absent.h"

#include "EXPHelper.h"

int CEXPHelper::EHSCtrl(int index, int command)
{
    Absent(__func__);
    return {};
}

int CEXPHelper::GetEXPTypeFromDriver(int module)
{
    Absent(__func__);
    return {};
}

int CEXPHelper::Translate(int driverKind)
{
    Absent(__func__);
    return {};
}

int CEXPHelper::MapEXPKeyCode(DSSKEY_MODULE_TYPE type, int module, int code)
{
    Absent(__func__);
    return {};
}

void* CEXPHelper::EXPKeyScan(void* helper)
{
    Absent(__func__);
    return {};
}
